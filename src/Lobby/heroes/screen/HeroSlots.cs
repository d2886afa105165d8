/*
 * Shows a hero's weapon and his bookmark places, and passes taps on those places to whoever
 * listens. OnCreate collects the places once and wires their buttons; SetData then redraws them
 * from that list for each hero. Until OnCreate has run the list is empty, so SetData would draw
 * the weapon alone.
 */
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>What a hero carries: his weapon, and a cord of bookmarks that grows with his craft.</summary>
public sealed class HeroSlots : Screen
{
    readonly List<SceneObject> places = [];

    public required Button ItemSlot { get; set; }
    public required Image ItemSlotRank { get; set; }
    public required Label ItemSlotRankText { get; set; }
    public required SceneObject ItemSlotNew { get; set; }
    public required SceneObject Mods { get; set; }

    /// <summary>A place was touched that is open.</summary>
    public Action<int>? ModTapped { get; set; }

    /// <summary>The gem of a rarity.</summary>
    public static Color GemOf(int rank) => Interface.Of(Loop.Current).Palette[((UIDefine.RANK)rank) switch { UIDefine.RANK.RARE => "rare", UIDefine.RANK.LEGENDARY => "legendary", UIDefine.RANK.SUPER => "super", _ => "normal" }];

    public void SetData(HeroData hero, int tech)
    {
        var item = hero.Item;
        ItemSlot.Object.Get<Image>("Icon")!.Sprite = item?.GetImage();
        ItemSlotRank.Color = GemOf((int)(item?.Rank ?? 0));
        ItemSlotRankText.Text = item is { Rank: >= UIDefine.RANK.LEGENDARY } ? $"+{item.Grade}" : "";
        ItemSlotNew.Active = item != null && IsBetterNew(item);
        for (int i = 0; i < places.Count; i++)
        {
            // Depends on the tech passed in, not on the hero's own, so a caller can show the
            // places for another level.
            bool isOpen = Equipping.IsOpen(i, tech);
            var mod = ModScript.GET(hero.ModID[i]);
            places[i].Find("ModLock")!.Active = !isOpen;
            places[i].Find("Free")!.Active = isOpen && mod == null;
            places[i].Find("Mod")!.Active = mod != null;
            if (mod != null) places[i].Get<Image>("Mod")!.Sprite = mod.GetImage();
        }
    }

    protected override void OnCreate()
    {
        for (int i = 0; i < HeroData.MOD_MAX; i++)
        {
            int slot = i;
            places.Add(Mods.Find($"ModSlot{i}")!);
            // ModTapped is read at the time of the tap, so it may be set or replaced after
            // creation; while it is null, a tap does nothing.
            places[i].Get<Button>()!.Tapped += () => ModTapped?.Invoke(slot);
        }
    }

    /// <summary>
    /// Searches only the worn weapon's division, and there only the same KindID, for an item marked
    /// new with a strictly higher rank. Sorting is left out because one match is enough, whatever
    /// the order.
    /// </summary>
    static bool IsBetterNew(ItemScript worn) => ItemScript.GET_DIVISIONS(worn.GetDivision(), sort: false)
        .Exists(id => RecordManager.Instance.IsNewItem(RecordManager.Kind.Item, id) && ItemScript.GET(id) is { } item && item.KindID == worn.KindID && item.Rank > worn.Rank);
}
