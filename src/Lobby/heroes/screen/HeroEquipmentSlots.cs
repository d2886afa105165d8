/*
 * Draws a hero's weapon and his bookmark places, and decides which of them answer a tap. Open sets
 * the buttons and the bookmark callback, while SetData fills in pictures, rank and markers, so
 * neither call depends on the other. Both go through the same MOD_MAX places, found by name
 * through Place.
 */
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>What a hero carries: his weapon, and a cord of bookmarks that grows with his craft.</summary>
public sealed class HeroEquipmentSlots : Screen
{
    public required Button ItemSlot { get; set; }
    public required Image ItemSlotRank { get; set; }
    public required Label ItemSlotRankText { get; set; }
    public required SceneObject ItemSlotNew { get; set; }
    public required SceneObject Mods { get; set; }

    /// <summary>The gem of a rarity.</summary>
    public static Color GemOf(int rank) => Interface.Get(Loop.Current).Palette[((UIDefine.RANK)rank) switch
    {
        UIDefine.RANK.RARE => "rare",
        UIDefine.RANK.LEGENDARY => "legendary",
        UIDefine.RANK.SUPER => "super",
        _ => "normal"
    }];

    /// <summary>What can be changed here; the rest is only to be seen.</summary>
    public void Open(bool weapon, Action<int>? bookmark)
    {
        ItemSlot.Enabled = weapon;
        for (int i = 0; i < HeroData.MOD_MAX; i++)
        {
            // The lambda needs its own copy, because a for loop shares one i: without it, every
            // tap would report MOD_MAX.
            int slot = i;
            var button = Place(i).Get<Button>()!;
            (button.Enabled, button.Tapped) = (bookmark != null, () => bookmark?.Invoke(slot));
        }
    }

    public void SetData(HeroData hero, int tech)
    {
        var item = hero.Item;
        ItemSlot.Object.Part<Image>("Icon").Sprite = item?.GetImage();
        ItemSlotRank.Color = GemOf((int)(item?.Rank ?? 0));
        ItemSlotRankText.Text = item is { Rank: >= UIDefine.RANK.LEGENDARY } ? $"+{item.Grade}" : "";
        ItemSlotNew.Active = item != null && IsBetterNew(hero.ID, item);
        for (int i = 0; i < HeroData.MOD_MAX; i++)
        {
            var place = Place(i);
            bool isOpen = EquipmentRules.IsOpen(i, tech);
            var mod = ModScript.GET(hero.ModID[i]);
            // Lock and bookmark are judged apart: a bookmark in a place that tech does not open
            // shows together with the lock, and only an open, empty place shows as free.
            place.Part("ModLock").Active = !isOpen;
            place.Part("Free").Active = isOpen && mod == null;
            place.Part("Mod").Active = mod != null;
            if (mod != null) place.Part<Image>("Mod").Sprite = mod.GetImage();
        }
    }

    SceneObject Place(int slot) => Mods.Part($"ModSlot{slot}");

    /// <summary>
    /// Looks for an owned item that is still marked new, suits this hero and has a strictly higher
    /// rank than the worn one; an equal rank does not count.
    /// </summary>
    static bool IsBetterNew(int hero, ItemScript worn) => UserData.Instance.GetAllItems().Keys.Any(id =>
        RecordManager.Instance.IsNewItem(RecordManager.Kind.Item, id) && ItemScript.GET(id) is { } item && item.Rank > worn.Rank && item.Suits(hero));
}
