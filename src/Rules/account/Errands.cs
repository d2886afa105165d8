namespace Fablemarch.Rules;

/// <summary>The errands of a day, by their kind.</summary>
public static class Errands
{
    /// <summary>Yarn is handed in, and golden yarn comes back.</summary>
    public const int Trade = 0;

    public const int TradeBrings = 1;

    /// <summary>How far one is with an errand; below 0 for a kind that nobody counts.</summary>
    public static int CountOf(int kind, int yarn, IToday today) => kind switch
    {
        Trade => yarn,
        10 => today.DailyWorld,
        11 => today.DailyWorldWin,
        20 => today.DailyLeague,
        21 => today.DailyLeagueWin,
        30 => today.DailyDefence,
        40 => today.DailySummon,
        41 => today.DailySummonWin,
        _ => -1,
    };
}
