namespace Fablemarch.Lobby;

/// <summary>What of the player's own things would suit a hero better than what he carries.</summary>
static class EquipmentAdvice
{
    /// <summary>The best weapon that the player owns for him; none for who carries a legendary one already.</summary>
    public static ItemScript? Item(HeroData hero) => hero.Item?.Rank > UIDefine.RANK.RARE ? null : UserData.Instance.GetAllItems()
        .Where(owned => owned.Value > 0).Select(owned => ItemScript.GET(owned.Key)!)
            .Where(item => item.Suits(hero.ID) && (hero.Item == null || item.Rank > hero.Item.Rank))
        .OrderByDescending(item => item.Rank).ThenByDescending(item => item.Rank == UIDefine.RANK.LEGENDARY ? item.Grade : 0).ThenBy(item => item.ID)
            .FirstOrDefault();

    /// <summary>
    /// Bookmarks with the places into which they go. The kinds that suit him best meet the places that need one most, one by one;
    /// super ones are too dear to be moved without being asked.
    /// </summary>
    public static List<(int Place, ModScript Mod)> Mods(HeroData hero)
    {
        var places = Places(hero).Where(place => RankAt(hero, place) <= UIDefine.RANK.RARE);
        var owned = new ModSuitability(hero.UNIT_SCRIPT).Suiting(UserData.Instance.GetAllMods()).Where(mod => mod.Rank != UIDefine.RANK.SUPER);
        return [.. places.Zip(owned).Where(pair => pair.Second.Rank > RankAt(hero, pair.First))];
    }

    public static bool WouldImprove(HeroData hero) => Item(hero) != null || Mods(hero).Count > 0;

    /// <summary>Whether this weapon is better than his.</summary>
    public static bool WouldImprove(HeroData hero, ItemScript item) => item.Suits(hero.ID) && hero.Item != null && hero.Item.Rank < item.Rank;

    /// <summary>Whoever could carry something better; null when all are well armed.</summary>
    public static HeroData? FindBadlyArmed() => Array.Find(HeroData.HEROES_LIST, static hero => hero.IsOwn && Item(hero) != null);

    /// <summary>Whom of the player's heroes this weapon is for: rather one who gains by it, then one who marches; null for nobody.</summary>
    public static HeroData? BestHeroFor(ItemScript item) => HeroData.HEROES_LIST.Where(hero => hero.IsOwn && item.Suits(hero.ID))
        .OrderByDescending(hero => WouldImprove(hero, item))
        .ThenByDescending(static hero => LineupManager.Instance.GetLineupIndex(LineupManager.KIND.WORLD, hero.ID) >= 0)
        .ThenByDescending(static hero => hero.Power)
        .FirstOrDefault();

    /// <summary>Where this bookmark would improve him; -1 for nowhere.</summary>
    public static int PlaceFor(HeroData hero, ModScript mod)
    {
        bool hasSuper = hero.ModID.Any(id => ModScript.GET(id)?.Rank == UIDefine.RANK.SUPER);
        return !mod.Helps(hero.UNIT_SCRIPT.race) || (mod.Rank == UIDefine.RANK.SUPER && hasSuper)
            ? -1
            : Places(hero).Where(place => RankAt(hero, place) < mod.Rank).FirstOrDefault(-1);
    }

    /// <summary>Those that are open, the empty ones first and then the plainest.</summary>
    static IEnumerable<int> Places(HeroData hero) =>
        Enumerable.Range(0, HeroData.MOD_MAX).Where(place => EquipmentRules.IsOpen(place, hero.Tech)).OrderBy(place => RankAt(hero, place))
        .ThenBy(place => place);

    /// <summary>Below the plainest for an empty place.</summary>
    static UIDefine.RANK RankAt(HeroData hero, int place) => ModScript.GET(hero.ModID[place])?.Rank ?? (UIDefine.RANK)(-1);
}
