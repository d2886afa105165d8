using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>List of the player's items. If it was opened for a hero, it shows only what he can use.</summary>
public sealed class ItemView() : EquipmentView(RecordManager.Kind.Item)
{
    public required ItemDetail ItemDetail { get; set; }
    public required ItemEquipPanel EquipPanel { get; set; }

    protected override int Divisions => ItemScript.DIVISION_MAX;

    protected override IReadOnlyList<InventoryTab> Tabs =>
        Hero is { } hero
            ? [new("", () => 0, () => SuitableFor(hero))]
            : [News, .. Enumerable.Range(0, Divisions).Select(TabOf)];

    /// <summary>Returns the items that a hero can use: first the player's own, the best of them at the top.</summary>
    IEnumerable<int> SuitableFor(HeroData hero) =>
        from id in Enumerable.Range(0, Divisions).SelectMany(Listed)
            let item = ItemScript.GET(id)!
            where item.Suits(hero.ID)
            orderby (IsOwn(id), item.Rank, item.Grade) descending
            select id;

    InventoryTab TabOf(int division) =>
        new($"ITEM_DIVISION_{division}", () => UserData.Instance.GetItemDivisionCount(division),
            () => Listed(division));

    public override void OnClickEquip()
    {
        var hero = Hero!;
        if (ItemScript.GET(Chosen) is not { } item || hero.Item == item || !IsOwn(item.ID)) return;
        bool isFirst = hero.Item?.ID == hero.UNIT_SCRIPT.default_item;
        string warning = hero.Item is { Grade: < EquipmentRules.ReturnedGrade }
            ? Lang.MSG(isFirst ? "ITEM_EQUIP_FIRST_LOST" : "ITEM_EQUIP_DESC2")
            : "";
        Give("ITEM_EQUIP_TITLE", Lang.Format("ITEM_EQUIP_DESC1", item.GetNameWithColor()), warning,
            answered => hero.RequestEquipItem(item.ID, WhileAlive(answered)), () =>
        {
            SoundManager.instance.PlayUISound(SoundManager.UISound.item_mount);
            if (Hero != hero) return; // The player has gone back meanwhile.
            // The hero cheers with the new weapon: here, or on his page if the player has come from there.
            if (IsFromShelf) ShowGiven();
            else UIViewManager.Instance.PopView();
        });
    }

    protected override HeroData? Read(string data) => HeroData.GET(int.Parse(data, CultureInfo.InvariantCulture));

    protected override string? FindReceiver(int thing) =>
        EquipmentAdvice.BestHeroFor(ItemScript.GET(thing)!) is { } hero ? $"{hero.ID}" : null;

    protected override bool HelpsSomebody(int thing) =>
        ItemScript.GET(thing) is { } item && EquipmentAdvice.BestHeroFor(item) is { } hero
        && EquipmentAdvice.WouldImprove(hero, item);

    protected override List<int> Sort(List<int> things) => ItemScript.Sort(things);

    protected override void Fill(SceneObject cell, int thing) =>
        // The player can't lock what he has not found yet.
        cell.Part<ItemPanel>("Thing")
            .SetData(ItemPanel.TYPE.WITH_COUNT, thing, isForEquip: Hero != null || !IsOwn(thing));

    protected override bool IsOwn(int thing) => UserData.Instance.GetItemCount(thing, out _);

    protected override void ShowUsers() => ItemDetail.OnClickHero();

    protected override void Tell()
    {
        if (Hero != null) EquipPanel.SetData(Hero, ItemScript.GET(Chosen));
        else ItemDetail.SetData(Chosen);
    }

    /// <summary>
    /// Returns the items of a division (kind of weapon), those of the player first. Items up to the rank RARE are
    /// listed even if he owns none, so that he sees what he can look for.
    /// </summary>
    IEnumerable<int> Listed(int division) =>
        ItemScript.GET_DIVISIONS(division, sort: true)
            .Where(id => ItemScript.GET(id)!.Rank <= UIDefine.RANK.RARE || IsOwn(id)).OrderByDescending(IsOwn);
}
