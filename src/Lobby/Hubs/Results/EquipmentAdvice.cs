namespace Fablemarch.Lobby;

/// <summary>Finds equipment of the player that would suit a hero better than his current one.</summary>
static class EquipmentAdvice
{
    /// <summary>
    /// The best item that the player has for a hero. Null if there is none of a higher rank, or if his item is already
    /// legendary or super.
    /// </summary>
    public static ItemScript? Item(HeroData hero)
    {
        if (hero.Item?.Rank > UIDefine.RANK.RARE) return null;
        var owned = UserData.Instance.GetAllItems().Where(stack => stack.Value > 0);
        return owned.Select(stack => ItemScript.GET(stack.Key)!).Where(IsBetter)
            .MaxBy(item => (item.Rank, item.Rank == UIDefine.RANK.LEGENDARY ? item.Grade : 0, -item.ID));

        bool IsBetter(ItemScript item) =>
            item.Suits(hero.ID) && (hero.Item == null || item.Rank > hero.Item.Rank);
    }

    /// <summary>
    /// Returns mods that would improve a hero, with their slots. Super mods are left out, because they are too valuable
    /// to be moved without a question.
    /// </summary>
    public static List<(int Place, ModScript Mod)> Mods(HeroData hero) =>
        [.. ModAdvice.Get(hero, canPay: false).Changes.Where(static row => row.Better!.Rank != UIDefine.RANK.SUPER)
            .Select(static row => (row.Place, row.Better!))];

    public static bool WouldImprove(HeroData hero) => Item(hero) != null || Mods(hero).Count > 0;

    /// <summary>Whether an item is of higher rank than the hero's. False if he has none.</summary>
    public static bool WouldImprove(HeroData hero, ItemScript item) =>
        item.Suits(hero.ID) && hero.Item != null && hero.Item.Rank < item.Rank;

    /// <summary>
    /// One of the player's heroes for whom a better item is available: in the lineup for the world map if possible, and
    /// the strongest of them. Null if there is none.
    /// </summary>
    public static HeroData? FindBadlyArmed() => FindFirst(static hero => Item(hero) != null);

    /// <summary>
    /// One of the player's heroes for whom a mod would be an improvement, chosen like <see cref="FindBadlyArmed"/>.
    /// </summary>
    public static HeroData? FindForMod() => FindFirst(static hero => Mods(hero).Count > 0);

    /// <summary>
    /// The hero for whom an item is most useful. Heroes whom it would improve come first, then those in the lineup for
    /// the world map, then the strongest. Null if it suits none.
    /// </summary>
    public static HeroData? BestHeroFor(ItemScript item) =>
        HeroData.HEROES_LIST.Where(hero => hero.IsOwn && item.Suits(hero.ID))
            .MaxBy(hero => (WouldImprove(hero, item), IsInLineup(hero), hero.Power));

    /// <summary>
    /// Returns the hero whom a mod improves, and the slot for it. Heroes in the lineup for the world map come first,
    /// then the strongest. If the mod improves no hero, returns the first one with an open slot. Null if there is none.
    /// </summary>
    public static (HeroData Hero, int Place)? BestHeroFor(ModScript mod)
    {
        var heroes = HeroData.HEROES_LIST.Where(hero => hero.IsOwn && EquipmentRules.IsOpen(0, hero.Tech))
            .OrderByDescending(IsInLineup).ThenByDescending(static hero => hero.Power).ToList();
        foreach (var hero in heroes)
            if (PlaceFor(hero, mod) is >= 0 and var place) return (hero, place);
        return heroes.Count > 0 ? (heroes[0], 0) : null;
    }

    /// <summary>
    /// Returns the slot in which a mod would improve a hero, or -1 if there is none or the player has a better mod for
    /// him.
    /// </summary>
    public static int PlaceFor(HeroData hero, ModScript mod) =>
        ModAdvice.Get(hero, canPay: mod.Rank == UIDefine.RANK.SUPER).Changes.FirstOrDefault(row =>
            row.Better == mod)?.Place ?? -1;

    static HeroData? FindFirst(Func<HeroData, bool> isWanted) =>
        HeroData.HEROES_LIST.Where(hero => hero.IsOwn && isWanted(hero))
            .MaxBy(static hero => (IsInLineup(hero), hero.Power));

    static bool IsInLineup(HeroData hero) =>
        LineupManager.Instance.GetLineupIndex(LineupManager.KIND.WORLD, hero.ID) >= 0;
}
