using Fablemarch.Rules;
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
        int hero = context.Int("hero_id"), wished = context.Int("kind");
        var fives = Fives(context);
        var his = fives.FindAll(lineup => lineup.Heroes.Contains(hero));
        if (his.Count == 0) return new { line_up = "", recommend_kind = 0, use_rank = 0, win_rate = 0 };

        int mode = wished is >= 1 and <= ModeCount ? wished - 1 : 0;
        var best = his.MaxBy(lineup => Rate(lineup.Marched[mode]));
        return new
        {
            line_up = string.Join(',', best.Heroes),
            recommend_kind = 1 + Enumerable.Range(0, ModeCount)
            .MaxBy(i =>
                Rate(
                    his.Aggregate(default(BotBattleStatistics.BattleCounts),
                        (sum, lineup) => sum + lineup.Marched[i]))),
            use_rank = 1
                + context.Content.Heroes.Keys.Count(other =>
                    fives.Count(lineup => lineup.Heroes.Contains(other)) > his.Count),
            win_rate = (int)Math.Round(100 * Rate(best.Marched[mode])),
        };
    }

    /// <summary>
    /// Lineups of bots and players with their battles by mode. A player's lineup is included if it has at least <see
    /// cref="LineupStatistics.Fewest"/> battles.
    /// </summary>
    static List<(int[] Heroes, BotBattleStatistics.BattleCounts[] Marched)> Fives(RequestContext context)
    {
        var today = DateOnly.FromDateTime(context.Now);
        var own = from one in context.Accounts.LineupStatistics.All(context.Now)
                  group one by one.March.Heroes into lineup
                  where lineup.Sum(one => one.Tally.Battles) >= LineupStatistics.Fewest
                      && lineup.Key.Count(sign => sign == ',') == PlayerLimits.LineupSize - 1
                  select (RequestContext.Numbers(lineup.Key, PlayerLimits.LineupSize),
                      Enumerable.Range(0, ModeCount)
                          .Select(mode => lineup.Where(one => (int)one.March.Mode == mode)
                          .Aggregate(default(BotBattleStatistics.BattleCounts), (sum, one) => sum + one.Tally))
                          .ToArray());
        var totals = context.Content.BotBattleTotals;
        return [.. context.Content.Bots.All.Select(bot => (bot.lineup, totals.Of(bot, today))), .. own];
    }

    static double Rate(BotBattleStatistics.BattleCounts counts) =>
        counts.Battles == 0 ? 0 : (double)counts.Wins / counts.Battles;
}
