using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>
/// Battles of all bots in the <see cref="Days"/> days before a date, by <see cref="Mode"/>. They are added up once for
/// each day, because this takes several milliseconds.
/// </summary>
sealed class BotBattleTotals(Bots bots)
{
    volatile Totals? last;

    public BattleCounts[] Of(Bots.Bot bot, DateOnly today) => At(today).Bots[bot.id];

    /// <summary>Battles by hero. Heroes whom no bot uses are missing.</summary>
    public IReadOnlyDictionary<int, BattleCounts[]> OfHeroes(DateOnly today) => At(today).Heroes;

    Totals At(DateOnly today)
    {
        var known = last;
        if (known?.Today != today) last = known = AddUp(today);
        return known;
    }

    Totals AddUp(DateOnly today)
    {
        var totals = new Totals(today, [], []);
        foreach (var bot in bots.All)
        {
            var battles = totals.Bots[bot.id] = Until(bot, today);
            foreach (int hero in bot.lineup)
            {
                totals.Heroes.TryAdd(hero, new BattleCounts[battles.Length]);
                for (int mode = 0; mode < battles.Length; mode++) totals.Heroes[hero][mode] += battles[mode];
            }
        }
        return totals;
    }

    sealed record Totals(DateOnly Today, Dictionary<int, BattleCounts[]> Bots, Dictionary<int, BattleCounts[]> Heroes);
}
