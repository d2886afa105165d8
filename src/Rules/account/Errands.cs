namespace Fablemarch.Rules;

/// <summary>The errands of a day, by their kind.</summary>
public static class Errands
{
    /// <summary>Yarn is handed in, and golden yarn comes back.</summary>
    public const int Trade = 0;

    public const int TradeBrings = 1;

    /// <summary>How far one is with an errand; below 0 for a kind that nobody counts.</summary>
    public static int CountOf(int kind, int yarn, IToday today) => kind == Trade ? yarn : CounterOf(kind)?.Invoke(today) ?? -1;

    public static bool IsCounted(int kind) => kind == Trade || CounterOf(kind) != null;

    static Func<IToday, int>? CounterOf(int kind) => kind switch
    {
        10 => today => today.DailyWorld,
        11 => today => today.DailyWorldWin,
        20 => today => today.DailyLeague,
        21 => today => today.DailyLeagueWin,
        30 => today => today.DailyDefence,
        40 => today => today.DailySummon,
        41 => today => today.DailySummonWin,
        _ => null,
    };
}
