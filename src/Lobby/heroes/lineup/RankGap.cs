namespace Fablemarch.Lobby;

/// <summary>Finds heroes who are too weak for their lineup. The total power of a lineup hardly shows them, because it depends little on rank.</summary>
static class RankGap
{
    /// <summary>A hero is far behind another one who has at least this many times his rank.</summary>
    public const int FarAhead = 4;

    /// <summary>Returns a warning about the hero with the lowest rank, if most others are far ahead of him; otherwise null.</summary>
    public static string? Describe(IEnumerable<HeroData?> lineup)
    {
        HeroData[] byRank = [.. lineup.OfType<HeroData>().OrderBy(hero => hero.Rank)];
        return byRank.Length > 0 && byRank[byRank.Length / 2].Rank >= byRank[0].Rank * FarAhead
            ? Lang.FORMAT("LINEUP_BEHIND", byRank[0].GetName(), byRank[0].Rank)
            : null;
    }
}
