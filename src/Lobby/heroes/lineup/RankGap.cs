namespace Fablemarch.Lobby;

/// <summary>Finds heroes who are too weak for their lineup. The total power of a lineup hardly shows them, because it depends little on rank.</summary>
static class RankGap
{
    /// <summary>A hero is far behind others who have this many times his rank (FarAhead), or this many ranks more (FarBehind).</summary>
    const int FarAhead = 4, FarBehind = 15;

    public static bool IsFarBehind(int rank, int others) => others >= rank * FarAhead || others >= rank + FarBehind;

    /// <summary>Returns a warning about the hero with the lowest rank, if most others are far ahead of him; otherwise null.</summary>
    public static string? Describe(IEnumerable<HeroData?> lineup)
    {
        HeroData[] byRank = [.. lineup.OfType<HeroData>().OrderBy(hero => hero.Rank)];
        return byRank.Length > 0 && IsFarBehind(byRank[0].Rank, byRank[byRank.Length / 2].Rank)
            ? Lang.FORMAT("LINEUP_BEHIND", byRank[0].GetName(), byRank[0].Rank)
            : null;
    }

    /// <summary>Returns a warning if the weakest hero of a new lineup is far behind all those whom it replaces; otherwise an empty text.</summary>
    public static string DescribeLoss(IEnumerable<HeroData?> now, IEnumerable<HeroData?> next) =>
        now.OfType<HeroData>().MinBy(hero => hero.Rank) is { } weakest && next.OfType<HeroData>().MinBy(hero => hero.Rank) is { } weaker
        && IsFarBehind(weaker.Rank, weakest.Rank)
            ? Lang.FORMAT("LINEUP_SAVE_WEAKER", weaker.GetName(), weaker.Rank, weakest.Rank)
            : "";
}
