/*
 * Lets the weapon of the model on the turntable be exchanged, moved, made to glow and saved. Each
 * change of model ends in heroSelect, which makes a new item for it and builds the list and dials
 * anew. These read and change that one item, and clickSave hands it to the workshop.
 */
namespace Fablemarch.Lobby;

// What lies in the hand of whoever stands on the turntable, and how.
public sealed partial class SceneShowRoom
{
    /// <summary>
    /// Null when the model has no weapon to work on. The list and the dials are hidden then, and
    /// their callbacks rely on that when they use it unchecked.
    /// </summary>
    SceneShowRoomItem? item;

    public required ScrollList ItemSelect { get; set; }
    public required DialPanel ItemDials { get; set; }
    public required SceneObject notHero { get; set; }

    /// <summary>Keeps how the weapon lies, and how it glows.</summary>
    public void clickSave()
    {
        // Comparing with true covers both a missing item and a save that failed: neither shows the
        // message.
        if (item?.Save(Workshop.Of(Loop)) == true)
            PopupMessage.MSG(null, Lang.MSG("MAKING"), Lang.FILLED("MAKING_SAVED", Models.Script.name), modal: true, null);
    }

    void heroSelect()
    {
        item = SceneShowRoomItem.Of(Models);
        notHero.Active = item == null;
        (ItemSelect.Object.Active, ItemDials.Object.Active) = (item != null, item != null);
        if (item == null) return;
        ItemDials.Show(Dials());
        ShowItems();
    }

    /// <summary>
    /// A choice draws the list again to move the mark to the new weapon; keepPlace is there so that
    /// the list does not jump under the finger.
    /// </summary>
    void ShowItems() => ItemSelect.Show(item!.Items, (cell, weapon) =>
    {
        cell.Name = $"Item{weapon.ID}";
        cell.Part<Image>("Picture").Sprite = weapon.GetImage();
        cell.Part("Select").Active = weapon == item!.Chosen;
        cell.Get<Button>()!.Tapped = () =>
        {
            item!.changeItem(weapon);
            ShowItems();
        };
    }, keepPlace: true);

    List<Dial> Dials()
    {
        // The dial goes through the field at each call, so it reads and changes the item of that
        // moment.
        Dial Axis(string key, int axis) => new(key, () => item!.Values[axis], now => item!.changeValue(axis, now)) { Step = 0.05f, From = -360, To = 360 };
        var movable = item!.Movable;
        var dials = new List<Dial>
        {
            Axis("MAKING_X", 0), Axis("MAKING_Y", 1), Axis("MAKING_Z", 2),
            new("MAKING_GLOW", () => item!.Glow, now => item!.SetGlow((int)now)) { To = 3 },
        };
        // These go to the front, and the hand then goes before them. With a movable weapon the
        // order is hand, thing, how, X, Y, Z, glow; with nothing movable only the last four
        // remain.
        if (movable.Count > 0)
            dials.InsertRange(0, [
                Dial.Choice("MAKING_THING", [.. movable.Select(part => $"MAKING_THING_{part}")], () => movable.ToList().IndexOf(item!.Moves),
                    chosen => item!.Moves = movable[chosen]),
                Dial.Choice("MAKING_HOW", ["MAKING_HOW_MOVE", "MAKING_HOW_TURN", "MAKING_HOW_SIZE"], () => (int)item!.How,
                    chosen => item!.How = (SceneShowRoomItem.Way)chosen),
            ]);
        // Choices count from 0 but the hands from 1, hence the shift both ways: choice 2, the
        // bone, is equipped as part 3.
        if (movable.Contains(SceneShowRoomItem.Part.Weapon))
            dials.Insert(0,
                Dial.Choice("MAKING_HAND", ["MAKING_HAND_LEFT", "MAKING_HAND_RIGHT", "MAKING_HAND_BONE"], () => (int)item!.Hand - 1,
                    chosen => item!.equipHand((ItemTransfromScript.Part)(chosen + 1))));
        return dials;
    }
}
