namespace Fablemarch.Lobby;

/// <summary>
/// Finds heroes who are too weak for their lineup: by rank, or because they rest in the league. The total power of a
/// lineup hardly shows them.
/// </summary>
static class RankGap
{
    /// <summary>
    /// A hero is far behind others who have this many times his rank (RankFactor), or this many ranks more
    /// (RankDifference).
    /// </summary>
    const int RankFactor = 4, RankDifference = 12;

    public static bool IsFarBehind(int rank, int others) =>
        others >= rank * RankFactor || others >= rank + RankDifference;

    /// <summary>
    /// Returns a warning about a hero who rests in the league this season, or about the one with the lowest rank, if at
    /// least two are far ahead of him. Null if there is nothing to warn of.
    /// </summary>
    public static string? Describe(LineupManager.KIND kind)
    {
        HeroData[] byRank = [.. (LineupManager.Instance.GetLineup(kind, completed: false) ?? []).OfType<HeroData>()
            .OrderBy(hero => hero.Rank)];
        if (Array.Find(byRank, hero => Rests(kind, hero)) is { } resting)
            return DescribeResting(kind, byRank) ?? Lang.Format("LINEUP_RESTING_BEST", resting.GetName());
        return byRank.Length > 2 && IsFarBehind(byRank[0].Rank, byRank[^2].Rank)
            ? Lang.Format("LINEUP_BEHIND", byRank[0].GetName(), byRank[0].Rank)
            : null;
    }

    /// <summary>
    /// Returns a text that advises the player to replace a hero who rests in the league, because resting heroes have
    /// half their health. Returns null if no hero in the lineup rests, or if <see cref="IsFarBehind"/> is true for the
    /// best substitute, who would be weaker than the resting hero.
    /// </summary>
    public static string? DescribeResting(LineupManager.KIND kind, IReadOnlyList<HeroData> heroes)
    {
        if (FindSubstitute(kind, heroes) is not { } other) return null;
        var resting = heroes.FirstOrDefault(hero => Rests(kind, hero) && !IsFarBehind(other.Rank, hero.Rank));
        return resting == null ? null : Lang.Format("LINEUP_RESTING", resting.GetName());
    }

    /// <summary>
    /// Returns the player's hero of the highest rank who could join these heroes at full health; null if there is none.
    /// </summary>
    public static HeroData? FindSubstitute(LineupManager.KIND kind, IReadOnlyList<HeroData> heroes) =>
        HeroData.HEROES_LIST.Except(heroes).Where(hero => hero.IsOwn && !hero.IsWork() && !Rests(kind, hero))
            .MaxBy(hero => hero.Rank);

    static bool Rests(LineupManager.KIND kind, HeroData hero) =>
        kind == LineupManager.KIND.LEAGUE && LineupManager.Instance.IsLeagueRest(hero.ID);

    /// <summary>
    /// Returns a warning if the weakest hero of a new lineup is far behind all those whom it replaces; otherwise an
    /// empty text.
    /// </summary>
    public static string DescribeLoss(IEnumerable<HeroData?> now, IEnumerable<HeroData?> next)
    {
        var weakestNow = now.OfType<HeroData>().MinBy(hero => hero.Rank);
        var weakestNext = next.OfType<HeroData>().MinBy(hero => hero.Rank);
        if (weakestNow == null || weakestNext == null || !IsFarBehind(weakestNext.Rank, weakestNow.Rank)) return "";
        return Lang.Format("LINEUP_SAVE_WEAKER", weakestNext.GetName(), weakestNext.Rank, weakestNow.Rank);
    }
}
