using Fablemarch.Rules;
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>Requests for rankings of heroes and lineups by votes, use, victories or damage.</summary>
static class AnalyticsRankRequests
{
    const int OrderByVotes = 0; // Value of "sort" in requests: most votes first.
    const int OrderByUse = 1; // Value of "sort" in requests: most battles first.
    const int OrderByVictories = 2; // Value of "sort" in requests: highest share of victories first.
    const int OrderByDamageDealt = 3; // Value of "sort" in requests: most dealt damage first.
    const int OrderByDamageTaken = 4; // Value of "sort" in requests: most taken damage first.

    public static object AnalyticsHeroRankList(RequestContext context)
    {
        int sort = Sort(context, OrderByDamageTaken);
        double share = ShareOfDamage((Mode)(context.Int("kind") - 1), context.Int("v1"), context.Int("v2"));
        var heroes = Rows(context, lineup => lineup.Select(hero => new[] { hero })).Select(Describe);
        var sorted = heroes.OrderByDescending(MeasureHero).ThenBy(hero => hero.Id);
        var list = sorted.Select((hero, i) => new
        {
            seq = i + 1, hero_id = hero.Id, vote = hero.Row.Votes, use_rate = hero.Row.Use, win_rate = hero.Row.Win,
            give_damage = hero.DamageDealt, get_damage = hero.DamageTaken,
        });
        return new { list };

        HeroStatistics Describe(LineupStatistics.Row row)
        {
            int id = row.Heroes[0];
            int[] damage = context.Content.Damage[id];
            return new(id, row, DamageDealt: (int)(damage[0] * share), DamageTaken: (int)(damage[1] * share));
        }

        int MeasureHero(HeroStatistics hero) => sort switch
        {
            OrderByDamageDealt => hero.DamageDealt,
            OrderByDamageTaken => hero.DamageTaken,
            _ => Measure(hero.Row, sort),
        };
    }

    public static object AnalyticsHeroLineUpRankList(RequestContext context)
    {
        int sort = Sort(context, OrderByVictories);
        var rows = Rows(context, lineup => [lineup]).OrderByDescending(row => Measure(row, sort))
            .ThenBy(row => row.Heroes[0]);
        var list = rows.Select((row, i) => new
        {
            seq = i + 1, line_up = string.Join(',', row.Heroes), vote = row.Votes, use_rate = row.Use,
            win_rate = row.Win, chain_attack = row.Chain,
        });
        return new { list };
    }

    /// <summary>Statistics for the requested mode. The game numbers modes from 1.</summary>
    static List<LineupStatistics.Row> Rows(RequestContext context, Func<int[], IEnumerable<int[]>> groups)
    {
        var mode = (Mode)(context.Int("kind") - 1);
        if (!Enum.IsDefined(mode)) throw new RequestRefusedException(ErrorCode.Unclear);
        return LineupStatistics.Of(context, mode, context.Int("v1"), context.Int("v2"), groups);
    }

    /// <summary>
    /// Factor that converts a hero's average damage, which was measured in challenges, to another place. Enemies in
    /// earlier stages, grades and rounds are weaker, so the damage is smaller.
    /// </summary>
    static double ShareOfDamage(Mode mode, int v1, int v2) => mode switch
    {
        Mode.World => 0.1 + 0.04 * v1 + 0.15 * v2,
        Mode.League => 0.3 + 0.08 * v1,
        Mode.Defence => 0.35 + 0.015 * v1,
        Mode.Summon => 0.6 + 0.5 * v2,
        _ => 0.3 + 0.2 * v1,
    };

    static int Sort(RequestContext context, int last) =>
        context.Int("sort") is var sort && sort >= OrderByVotes && sort <= last
            ? sort
            : throw new RequestRefusedException(ErrorCode.Unclear);

    static int Measure(LineupStatistics.Row row, int sort) =>
        sort switch { OrderByUse => row.Use, OrderByVictories => row.Win, _ => row.Votes };

    sealed record HeroStatistics(int Id, LineupStatistics.Row Row, int DamageDealt, int DamageTaken);
}
