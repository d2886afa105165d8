using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>
/// Battles of all bots by hero. They are added up once for each day, because this takes several milliseconds.
/// </summary>
sealed class BotBattleTotals(Bots bots)
{
    volatile Tuple<DateOnly, Dictionary<int, BattleCounts[]>>? last;

    /// <summary>
    /// Battles of each hero by <see cref="Mode"/>, in the <see cref="Days"/> days before a date. Heroes whom no bot
    /// uses are missing.
    /// </summary>
    public IReadOnlyDictionary<int, BattleCounts[]> OfHeroes(DateOnly today)
    {
        var known = last;
        if (known?.Item1 != today) last = known = new(today, AddUp(today));
        return known.Item2;
    }

    Dictionary<int, BattleCounts[]> AddUp(DateOnly today)
    {
        var heroes = new Dictionary<int, BattleCounts[]>();
        foreach (var bot in bots.All)
        {
            var battles = Until(bot, today);
            foreach (int hero in bot.lineup)
            {
                heroes.TryAdd(hero, new BattleCounts[battles.Length]);
                for (int mode = 0; mode < battles.Length; mode++) heroes[hero][mode] += battles[mode];
            }
        }
        return heroes;
    }
}
