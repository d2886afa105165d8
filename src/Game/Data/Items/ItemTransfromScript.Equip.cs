/*
 * Puts an item's model on a hero in one of three ways, chosen by EQUIP_ITEM. A skin with its own
 * weapon only gets another glow. An item whose kind is at most PUBLIC_ITEM_KIND_ID_MAX is copied
 * into a hand by PutInHand, and for higher kinds ShowOwn switches between parts of the hero's
 * model. PutInHand alone yields a node, so null doesn't mean that nothing changed.
 */
namespace Fablemarch.Game;

public sealed partial class ItemTransfromScript
{
    const string GripBone = "w001";

    /// <summary>
    /// Attaches an item's model to a hero's hand and returns its node. Returns null if nothing was attached.
    /// </summary>
    /// <param name="IsChangeItem">False for a skin that has a weapon of its own: only the glow changes.</param>
    public static SceneObject? EQUIP_ITEM(SceneObject? hero, int heroId, ItemScript itemScript, Part part,
        bool IsChangeItem)
    {
        if (hero == null) return null;
        if (!IsChangeItem)
        {
            ItemEffectTransfromScript.SET_EFFECT_PUBLIC(hero, itemScript.GetItemEffectIndex());
            return null;
        }
        if (itemScript.KindID <= ItemKindScript.PUBLIC_ITEM_KIND_ID_MAX)
            return PutInHand(hero, heroId, itemScript, part == Part.Auto ? GET_PART(heroId) : part);
        // This model isn't attached: ShowOwn only takes a material from it. If it can't be loaded,
        // the hero stays as it is.
        if (LoadWeapon(itemScript) is not { } weapon) return null;
        ShowOwn(hero, itemScript, weapon);
        ItemEffectTransfromScript.SET_EFFECT_ITEM(hero, itemScript.ID);
        return null;
    }

    static SceneObject? LoadWeapon(ItemScript item) => Resources.Load<SceneObject>($"item_{item.ImageID}");

    static SceneObject? PutInHand(SceneObject hero, int heroId, ItemScript item, Part part)
    {
        // Names in order of preference: the second is looked up only if the first isn't found.
        string[] hands = part switch
        {
            Part.Bone => [BONE],
            Part.Right => [RIGHT_HAND_BONE2, RIGHT_HAND_BONE],
            Part.Left => [LEFT_HAND_BONE2, LEFT_HAND_BONE],
            _ => [],
        };
        if (hands.Select(name => ItemEffectTransfromScript.FIND_BONE(hero, name))
            .FirstOrDefault(found => found != null) is not { } hand)
        {
            return null;
        }
        // Checked before the hand is emptied, so a missing model or grip leaves the old weapon in
        // place.
        if (LoadWeapon(item) is not { } template || template.FindBelow(GripBone) == null) return null;

        var weapon = template.Copy();
        var grip = weapon.FindBelow(GripBone)!;
        // Only the grip moves to the hand, so a part named like the weapon must hang below it to
        // outlast the copy.
        ChildOf(weapon, weapon.Name)?.SetParent(grip);
        // Must run before the new grip is attached, or it would be destroyed too. Counting down
        // skips no child when the list shrinks.
        for (int i = hand.Children.Count - 1; i >= 0; i--)
            if (!hand.Children[i].Name.Contains("Finger")) hand.Children[i].DestroyNow();
        grip.SetParent(hand);
        var place = grip.Transform;
        place.LocalPosition = GET_POSITION(heroId);
        place.LocalScale = GET_SCALE(heroId);
        place.LocalEuler = GET_ROTATION(heroId);
        grip.SetLayerBelow(grip.Loop.Layers.Add("light_set"));
        ItemEffectTransfromScript.SET_EFFECT_PUBLIC(hero, item.GetItemEffectIndex());
        // Take adapts the glows that it finds below the grip, so it comes after the effect is set.
        HandAttachments.Take(hero, hand, grip);
        weapon.Destroy();
        return grip;
    }

    /// <summary>Shows the carried item, if the hero's own model contains several items as hidden parts.</summary>
    static void ShowOwn(SceneObject hero, ItemScript item, SceneObject weapon)
    {
        HandAttachments.RestoreDefault(hero);
        // For example, "knight_ui(Clone)" becomes "knight", whose part for image 12 is
        // "knight_weapon_12".
        string name = hero.Name.Replace("(Clone)", "").Replace("_ui", "");
        foreach (int image in GET_ITEM_ID_BY_KIND(item.KindID))
        {
            if (ChildOf(hero, $"{name}_weapon_{image}") is not { } own) continue;
            // The loop goes on after a match, because the other parts of this kind must be hidden.
            own.Active = image == item.ImageID;
            if (!own.Active) continue;
            ItemEffectTransfromScript.SET_EFFECT_PUBLIC(own, item.GetItemEffectIndex());
            if (own.Get<Figure>() is { } worn && weapon.FindInChildren<Figure>() is { } painted)
                worn.Material = painted.Material;
        }
    }

    static SceneObject? ChildOf(SceneObject parent, string name)
    {
        foreach (var child in parent.Children)
            if (child.Name == name) return child;
        return null;
    }
}
