namespace Fablemarch.Rules;

/// <summary>The errands of a day, by their kind.</summary>
public static class DailyMissions
{
    /// <summary>Yarn is handed in, and golden yarn comes back.</summary>
    public const int Trade = 0;

    public const int TradeBrings = 1;

    /// <summary>How far one is with an errand; below 0 for a kind that nobody counts.</summary>
    public static int CountOf(int kind, int balls, RecordInfo records) => kind == Trade ? balls : CounterOf(kind)?.Invoke(records) ?? -1;

    public static bool IsCounted(int kind) => kind == Trade || CounterOf(kind) != null;

    static Func<RecordInfo, int>? CounterOf(int kind) => kind switch
    {
        10 => records => records.DailyWorld,
        11 => records => records.DailyWorldWin,
        20 => records => records.DailyLeague,
        21 => records => records.DailyLeagueWin,
        30 => records => records.DailyDefence,
        40 => records => records.DailySummon,
        41 => records => records.DailySummonWin,
        _ => null,
    };
}
