namespace Fablemarch.Server;

/// <summary>
/// Simulated battles and victories of bots. They are calculated from bot and day and never saved. Those of players are
/// saved, see <see cref="LineupStatisticsStore"/>.
/// </summary>
static class BotBattleStatistics
{
    /// <summary>Number of days that the statistics of a hero cover.</summary>
    public const int Days = 30;

    /// <summary>Share of each <see cref="Mode"/> in all battles. Bots don't fight in competitions.</summary>
    static ReadOnlySpan<double> Shares => [0.6, 0.2, 0.08, 0.08, 0.04, 0];

    /// <summary>
    /// How much higher the bots' share of victories is in each mode than in the League, where it is about half: 0.1
    /// means about 60 % instead of 50 %.
    /// </summary>
    static ReadOnlySpan<double> Ease => [0.35, 0, 0.08, 0.16, 0.12, 0];

    public enum Mode { World, League, Defence, Summon, Conquest, Competition }

    public readonly record struct BattleCounts(long Battles, long Wins)
    {
        /// <summary>Share of the battles that were won, from 0 to 1.</summary>
        public double WinRate => Battles == 0 ? 0 : (double)Wins / Battles;

        public static BattleCounts operator +(BattleCounts one, BattleCounts other) =>
            new(one.Battles + other.Battles, one.Wins + other.Wins);

        public static BattleCounts Sum(IEnumerable<BattleCounts> all)
        {
            var sum = default(BattleCounts);
            foreach (var one in all) sum += one;
            return sum;
        }
    }

    /// <summary>Battles of a bot's lineup on a day, by mode.</summary>
    public static BattleCounts[] Of(Bots.Bot bot, DateOnly day)
    {
        var luck = new Random(bot.id * 100_003 + day.DayNumber);
        double skill = SkillOf(bot) + 0.2 * (luck.NextDouble() - 0.5);
        var modes = new BattleCounts[Shares.Length];
        for (int i = 0; i < modes.Length; i++)
        {
            long battles = Around(bot.plays_a_day * Shares[i]);
            modes[i] = new(battles, Math.Min(battles, Around(battles * (skill + Ease[i]))));
        }
        return modes;

        // The fraction of a battle becomes a whole battle on some days.
        long Around(double count) => (long)(count + luck.NextDouble());
    }

    /// <summary>Average number of a bot's battles in a day.</summary>
    public static double CountADay(Bots.Bot bot, Mode mode) => bot.plays_a_day * Shares[(int)mode];

    /// <summary>Average number of a bot's victories in a day.</summary>
    public static double CountWinsADay(Bots.Bot bot, Mode mode) =>
        CountADay(bot, mode) * Math.Min(1, SkillOf(bot) + Ease[(int)mode]);

    /// <summary>The bot's average share of victories in the League.</summary>
    static double SkillOf(Bots.Bot bot) => 0.33 + 0.025 * bot.tier + 0.1 * new Random(bot.id).NextDouble();

    /// <summary>Sum of a bot's battles on the days before a date, by mode.</summary>
    public static BattleCounts[] Until(Bots.Bot bot, DateOnly today, int days = Days)
    {
        var sum = new BattleCounts[Shares.Length];
        for (int back = 1; back <= days; back++)
            foreach (var (mode, day) in Of(bot, today.AddDays(-back)).Index()) sum[mode] += day;
        return sum;
    }
}
