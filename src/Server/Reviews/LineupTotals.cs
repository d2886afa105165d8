using Fablemarch.Rules;
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>
/// Players' battles of a month. What is calculated from them is kept, too. PERF: with 300,000 <see cref="Uses"/>, each
/// request about heroes would take a tenth of a second.
/// </summary>
sealed class LineupTotals(IReadOnlyList<(LineupStatisticsStore.LineupUse Use, BattleCounts Counts)> uses)
{
    static readonly int modes = Enum.GetValues<Mode>().Length;

    /// <summary>Battles by lineup, place and day.</summary>
    public IReadOnlyList<(LineupStatisticsStore.LineupUse Use, BattleCounts Counts)> Uses => uses;

    /// <summary>Battles of each hero, by <see cref="Mode"/>. Heroes whom no player has used are missing.</summary>
    public IReadOnlyDictionary<int, BattleCounts[]> Heroes => field ??= AddUpHeroes();

    /// <summary>
    /// Battles of complete lineups by <see cref="Mode"/>, if they are at least <see cref="LineupStatistics.Fewest"/>.
    /// </summary>
    public IReadOnlyList<(int[] Heroes, BattleCounts[] Counts)> Lineups => field ??=
        [.. uses.GroupBy(one => one.Use.Heroes).Select(lineup => (HeroesOf(lineup.Key), AddUp(lineup)))
            .Where(lineup => lineup.Item1.Length == PlayerLimits.LineupSize
                && BattleCounts.Sum(lineup.Item2).Battles >= LineupStatistics.Fewest)];

    Dictionary<int, BattleCounts[]> AddUpHeroes()
    {
        var heroes = new Dictionary<int, BattleCounts[]>();
        foreach (var lineup in uses.GroupBy(one => one.Use.Heroes))
        {
            var counts = AddUp(lineup);
            foreach (int hero in HeroesOf(lineup.Key))
            {
                heroes.TryAdd(hero, new BattleCounts[modes]);
                for (int mode = 0; mode < modes; mode++) heroes[hero][mode] += counts[mode];
            }
        }
        return heroes;
    }

    static BattleCounts[] AddUp(IEnumerable<(LineupStatisticsStore.LineupUse Use, BattleCounts Counts)> uses)
    {
        var all = new BattleCounts[modes];
        foreach (var (use, counts) in uses) all[(int)use.Mode] += counts;
        return all;
    }

    static int[] HeroesOf(string key) => RequestContext.Numbers(key, key.Split(',').Length);
}
