namespace Fablemarch.Rules;

/// <summary>Kinds of daily missions, and the player's progress in them.</summary>
public static class DailyMissions
{
    /// <summary>The kind of mission in which the player trades balls for a super ball.</summary>
    public const int Trade = 0;

    public const int TradeBrings = 1; // Number of super balls for each trade.

    /// <summary>For each kind of mission but <see cref="Trade"/>, the counter of the player that it uses.</summary>
    static readonly Dictionary<int, Func<RecordInfo, int>> counters = new()
    {
        [10] = records => records.DailyWorld,
        [11] = records => records.DailyWorldWin,
        [20] = records => records.DailyLeague,
        [21] = records => records.DailyLeagueWin,
        [30] = records => records.DailyDefence,
        [40] = records => records.DailySummon,
        [41] = records => records.DailySummonWin,
    };

    /// <summary>Progress of a mission as a count, or -1 for an unknown kind.</summary>
    public static int CountOf(int kind, int balls, RecordInfo records) =>
        kind == Trade ? balls : counters.GetValueOrDefault(kind)?.Invoke(records) ?? -1;

    public static bool IsCounted(int kind) => kind == Trade || counters.ContainsKey(kind);
}
