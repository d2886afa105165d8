using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>Requests for a recommended lineup with a given hero, and its share of victories.</summary>
static class PopularLineupRequests
{
    /// <summary>
    /// Number of modes for which <see cref="BotBattleStatistics"/> has values, in the order of the lineup kinds from 1.
    /// </summary>
    const int ModeCount = 5;

    public static object AnalyticsPopularHeroLineUp(RequestContext context)
    {
        int hero = context.Int("hero_id"), kind = context.Int("kind");
        var lineups = BotLineups(context)
            .Concat(context.Accounts.LineupStatistics.Totals(context.Now).Lineups
                .Select(lineup => new UsedLineup(lineup.Heroes, lineup.Counts)))
            .ToList();
        var withHero = lineups.FindAll(lineup => lineup.Heroes.Contains(hero));
        if (withHero.Count == 0) return new { line_up = "", recommend_kind = 0, use_rank = 0, win_rate = 0 };

        int mode = kind is >= 1 and <= ModeCount ? kind - 1 : 0;
        var best = withHero.MaxBy(lineup => lineup.Counts[mode].WinRate)!;
        int bestMode = Enumerable.Range(0, ModeCount).MaxBy(WinRateOfHero);
        int heroesUsedMore = context.Content.Heroes.Keys.Count(other => CountLineups(other) > withHero.Count);
        return new
        {
            line_up = string.Join(',', best.Heroes),
            recommend_kind = 1 + bestMode,
            use_rank = 1 + heroesUsedMore,
            win_rate = (int)Math.Round(100 * best.Counts[mode].WinRate),
        };

        double WinRateOfHero(int mode) => BattleCounts.Sum(withHero.Select(lineup => lineup.Counts[mode])).WinRate;

        int CountLineups(int hero) => lineups.Count(lineup => lineup.Heroes.Contains(hero));
    }

    static IEnumerable<UsedLineup> BotLineups(RequestContext context)
    {
        var today = DateOnly.FromDateTime(context.Now);
        var totals = context.Content.BotBattleTotals;
        return context.Content.Bots.All.Select(bot => new UsedLineup(bot.lineup, totals.Of(bot, today)));
    }

    /// <summary>A lineup with its battles by mode.</summary>
    sealed record UsedLineup(int[] Heroes, BattleCounts[] Counts);
}
