using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Shows a hero's item and his mod slots. The number of open slots depends on his tech.</summary>
public sealed class HeroEquipmentSlots : Screen
{
    public required Button ItemSlot { get; set; }
    public required Image ItemSlotRank { get; set; }
    public required Label ItemSlotRankText { get; set; }
    public required SceneObject ItemSlotNew { get; set; }
    public required SceneObject Mods { get; set; }

    /// <summary>Returns the display colour of an equipment rank.</summary>
    public static Color GemOf(int rank) => Interface.Get(Loop.Current).Palette[((UIDefine.RANK)rank) switch
    {
        UIDefine.RANK.RARE => "rare",
        UIDefine.RANK.LEGENDARY => "legendary",
        UIDefine.RANK.SUPER => "super",
        _ => "normal"
    }];

    /// <summary>
    /// Sets whether the item slot and the mod slots react to taps. Otherwise they only show their contents.
    /// </summary>
    public void Open(bool canChangeItem, Action<int>? openMod)
    {
        ItemSlot.Enabled = canChangeItem;
        for (int i = 0; i < HeroData.MOD_MAX; i++)
        {
            int slot = i;
            var button = Place(i).Get<Button>()!;
            (button.Enabled, button.Tapped) = (openMod != null, () => openMod?.Invoke(slot));
        }
    }

    public void SetData(HeroData hero, int tech)
    {
        var item = hero.Item;
        ItemSlot.Object.Part<Image>("Icon").Sprite = item?.GetImage();
        ItemSlotRank.Color = GemOf((int)(item?.Rank ?? 0));
        ItemSlotRankText.Text = item is { Rank: >= UIDefine.RANK.LEGENDARY } ? $"+{item.Grade}" : "";
        ItemSlotNew.Active = item != null && IsBetterNew(hero.ID, item);
        Explain(ItemSlot.Object, item == null ? null : $"{item.GetNameWithColor()}\n\n{item.GetAbilityText(false)}");
        for (int i = 0; i < HeroData.MOD_MAX; i++)
        {
            var place = Place(i);
            bool isOpen = EquipmentRules.IsOpen(i, tech);
            var mod = ModScript.GET(hero.ModID[i]);
            place.Part("ModLock").Active = !isOpen;
            place.Part("Free").Active = isOpen && mod == null;
            place.Part("Mod").Active = mod != null;
            if (mod != null) place.Part<Image>("Mod").Sprite = mod.GetImage();
            Explain(place, mod == null ? null : $"{mod.GetNameWithColor()}\n\n{mod.GetBuffStrings()}");
        }
    }

    /// <summary>Sets the tooltip of a slot, if it has one. Null disables the tooltip.</summary>
    static void Explain(SceneObject slot, string? words)
    {
        if (slot.Get<ToolTipGenerator>() is not { } tip) return;
        tip.Enabled = words != null;
        tip.SetContent(words == null ? null : UIColor.OnDark(words));
    }

    SceneObject Place(int slot) => Mods.Part($"ModSlot{slot}");

    /// <summary>Whether the player has got a better item that he hasn't looked at yet.</summary>
    static bool IsBetterNew(int hero, ItemScript worn)
    {
        var newIds = UserData.Instance.GetAllItems().Keys.Where(id =>
            RecordManager.Instance.IsNewItem(RecordManager.Kind.Item, id));
        return newIds.Select(ItemScript.GET).Any(item => item?.Rank > worn.Rank && item.Suits(hero));
    }
}
