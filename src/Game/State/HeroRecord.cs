namespace Fablemarch.Game;

/// <summary>
/// Statistics of a hero in one battle mode: battles and victories of all players with him, and his place in the ranking
/// of all heroes.
/// </summary>
readonly record struct HeroRecord(long Count, long Wins, int Rank)
{
    const int BattlesForStatistics = 100; // Number of battles from which the statistics are meaningful.
    const int HighlightedRanks = 2; // Ranks up to this one are highlighted.

    /// <summary>Whether there were enough battles for a meaningful place in the ranking of heroes.</summary>
    public bool IsTelling => Count >= BattlesForStatistics;

    public string Text(string title)
    {
        if (!IsTelling) return $"{title}\n· {Lang.MSG("COLLECTING_DATA")}\n";
        string rank = Rank.ToString(Lang.Notation), wins = Wins.ToString("N0", Lang.Notation);
        if (Rank <= HighlightedRanks)
        {
            rank = UIColor.SetColorHtml(UIColor.Color.YELLOW, rank);
            wins = UIColor.SetColorHtml(UIColor.Color.GREEN, wins);
        }
        return $"{title}\n· {Lang.Format("RECORD_STR", Count, rank, wins)}\n";
    }
}
