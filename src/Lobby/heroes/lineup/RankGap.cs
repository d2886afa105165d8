namespace Fablemarch.Lobby;

/// <summary>
/// Finds heroes who are too weak for their lineup: by rank, or because they rest in the league. The total power of a lineup hardly shows them.
/// </summary>
static class RankGap
{
    /// <summary>A hero is far behind another one who has at least this many times his rank.</summary>
    public const int FarAhead = 4;

    /// <summary>
    /// Returns a warning about a hero who rests in the league this season, or about the one with the lowest rank, if most others are far ahead of him.
    /// Null if there is nothing to warn of.
    /// </summary>
    public static string? Describe(LineupManager.KIND kind)
    {
        var lineups = LineupManager.Instance;
        HeroData[] byRank = [.. (lineups.GetLineup(kind, completed: false) ?? []).OfType<HeroData>().OrderBy(hero => hero.Rank)];
        if (kind == LineupManager.KIND.LEAGUE && Array.Find(byRank, hero => lineups.IsLeagueRest(hero.ID)) is { } resting)
            return Lang.FORMAT("LINEUP_RESTING", resting.GetName());
        return byRank.Length > 0 && byRank[byRank.Length / 2].Rank >= byRank[0].Rank * FarAhead
            ? Lang.FORMAT("LINEUP_BEHIND", byRank[0].GetName(), byRank[0].Rank)
            : null;
    }
}
