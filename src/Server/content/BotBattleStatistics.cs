namespace Fablemarch.Server;

/// <summary>
/// Where the invented players march and how often they win: computed from person and day, so that everybody is told the same and nothing
/// has to be kept. Those of players are written down, see <see cref="LineupStatisticsStore"/>.
/// </summary>
static class BotBattleStatistics
{
    /// <summary>So far back counts what is said of a hero.</summary>
    public const int Days = 30;

    /// <summary>Of all battles, by <see cref="Mode"/>; nobody has been to the contest yet.</summary>
    static ReadOnlySpan<double> Shares => [0.6, 0.2, 0.08, 0.08, 0.04, 0];

    /// <summary>By how much more often one wins there than on the Green, where half of all do.</summary>
    static ReadOnlySpan<double> Ease => [0.22, 0, 0.08, 0.16, 0.12, 0];

    public enum Mode { World, League, Defence, Summon, Conquest, Competition }

    public readonly record struct BattleCounts(long Battles, long Wins)
    {
        public static BattleCounts operator +(BattleCounts one, BattleCounts other) => new(one.Battles + other.Battles, one.Wins + other.Wins);
    }

    /// <summary>One day of one person with his five, by mode.</summary>
    public static BattleCounts[] Of(Bots.Bot bot, DateOnly day)
    {
        var luck = new Random(bot.id * 100_003 + day.DayNumber);
        double lineup = new Random(bot.id).NextDouble(), skill = 0.33 + 0.025 * bot.tier + 0.1 * lineup + 0.2 * (luck.NextDouble() - 0.5);
        var modes = new BattleCounts[Shares.Length];
        for (int i = 0; i < modes.Length; i++)
        {
            long battles = Around(bot.plays_a_day * Shares[i]);
            modes[i] = new(battles, Math.Min(battles, Around(battles * (skill + Ease[i]))));
        }
        return modes;

        // What does not make a whole battle a day makes one on some days.
        long Around(double count) => (long)(count + luck.NextDouble());
    }

    /// <summary>The days before this one, by mode.</summary>
    public static BattleCounts[] Until(Bots.Bot bot, DateOnly today, int days = Days)
    {
        var sum = new BattleCounts[Shares.Length];
        for (int back = 1; back <= days; back++)
            foreach (var (mode, day) in Of(bot, today.AddDays(-back)).Index()) sum[mode] += day;
        return sum;
    }
}
