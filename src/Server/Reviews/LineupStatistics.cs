using Fablemarch.Rules;
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>
/// Statistics on how often heroes and lineups are used and win, by mode and place. They combine players and bots.
/// </summary>
static class LineupStatistics
{
    /// <summary>Number of stages over which a bot's battles are spread: the newest ones that it has reached.</summary>
    const int NewestTales = 3;

    const int RoundsOfGroup = 10; // Number of Defence rounds that are counted together.

    /// <summary>Minimum number of battles for a lineup to be listed.</summary>
    public const int Fewest = 10;

    public sealed record Row(int[] Heroes, int Votes, int Use, int Win, string Chain);

    /// <summary>
    /// Statistics of heroes or lineups with at least <see cref="Fewest"/> battles at a place, unsorted.
    /// </summary>
    /// <param name="groups">Splits a lineup into the groups for which its battles count: each hero alone, or the whole
    /// lineup.</param>
    public static IEnumerable<Row> Of(RequestContext context, Mode mode, int v1, int v2,
        Func<int[], IEnumerable<int[]>> groups)
    {
        var fought = context.Content.Bots.All.Select(bot =>
            (Five: bot.lineup, Chain: string.Join(',', bot.chain),
                Tally: In(context.Content, bot, DateOnly.FromDateTime(context.Now), mode, v1, v2)))
            .Concat(from one in context.Accounts.LineupStatistics.All(context.Now)
                where (one.March.Mode, one.March.Place) == (mode, v1) && (one.March.Step == v2 || !HasSteps(mode))
                select (Five: Heroes(one.March.Heroes), one.March.Chain, one.Tally))
            .Where(one => one.Tally.Battles > 0).ToList();
        long all = fought.Sum(one => one.Tally.Battles);
        return from one in fought
               from heroes in groups(one.Five)
               group one by StoredReview.KeyOf(heroes) into same
               let sum = same.Aggregate(default(BattleCounts), (counts, one) => counts + one.Tally)
               where sum.Battles >= Fewest
               select new Row(Heroes(same.Key), ReviewOperations.Votes(context, same.Key), Percent(sum.Battles, all),
                   Percent(sum.Wins, sum.Battles), same.MaxBy(one => one.Tally.Wins).Chain);
    }

    /// <summary>Adds a player's battle to the statistics.</summary>
    public static void Count(RequestContext context, FinishedBattle one)
    {
        if (one.Kind is CurrentBattle.Kind.Friendly or CurrentBattle.Kind.Tombstone || one.Heroes.Length == 0) return;
        var mode = one.Kind == CurrentBattle.Kind.Conquest ? Mode.Conquest : (Mode)one.Kind;
        var battle = one.Battle;
        var (place, step) = mode switch
        {
            Mode.World => (battle.Stage, one.Level),
            Mode.League => (LeagueGrades.OfPoints(LeagueSeason.Points(context.Account)), 0),
            Mode.Defence => (BandOf(battle.Round), 0),
            Mode.Summon => (battle.MonsterId, battle.MonsterRank),
            _ => (battle.ConquestRank, 0),
        };
        var (_, _, chain) = context.Account.Lineups[(int)mode + 1].GetActiveLineup();
        context.Accounts.LineupStatistics.Add(DateOnly.FromDateTime(context.Now),
            new(mode, place, step, StoredReview.KeyOf(one.Heroes), chain), one.IsWon);
    }

    /// <summary>
    /// Whether <c>v2</c> distinguishes battles in this mode, as the challenge level does in stages. In other modes it
    /// is only the end of a range.
    /// </summary>
    static bool HasSteps(Mode mode) => mode is Mode.World or Mode.Summon;

    /// <summary>Returns the first round of the group to which a round belongs.</summary>
    static int BandOf(int round) => Math.Max(0, round - 1) / RoundsOfGroup * RoundsOfGroup + 1;

    static int[] Heroes(string key) => RequestContext.Numbers(key, key.Split(',').Length);

    /// <summary>Battles of a bot at a place in the last <see cref="Days"/> days.</summary>
    internal static BattleCounts In(GameContent content, Bots.Bot bot, DateOnly today, Mode mode, int v1, int v2)
    {
        int rank = bot.SummonRank - 1;
        return mode switch
        {
            Mode.World => Part(Whole(), content, bot, v1, v2),
            Mode.League => LeagueGrades.OfPoints(bot.wp) == v1 ? Whole() : default,
            Mode.Defence => BandOf(bot.defence_round) == v1 ? Whole() : default,
            Mode.Summon =>
                rank + 1 != v2
                    ? default
                    : Enumerable.Range(1, Days).Select(back => today.AddDays(-back))
                        .Where(day => ColossalOf(content, day) == v1)
                        .Aggregate(default(BattleCounts),
                            (sum, day) => sum + BotBattleStatistics.Of(bot, day)[(int)mode]),
            _ => rank == v1 ? Whole() : default,
        };

        BattleCounts Whole() => content.BotBattleTotals.Of(bot, today)[(int)mode];
    }

    /// <summary>
    /// The SuperMonster of a day. On weekdays without one of their own, a different one is used each week.
    /// </summary>
    static int ColossalOf(GameContent content, DateOnly day) =>
        content.WarIsland.SuperMonsters.Values.FirstOrDefault(monster => monster.Day == (int)day.DayOfWeek)?.Id
        ?? content.WarIsland.SuperMonsters.Keys.Order()
            .ElementAt(day.DayNumber / 7 % content.WarIsland.SuperMonsters.Count);

    /// <summary>
    /// Share of a bot's battles that belongs to one stage and level. The shares add up to all battles.
    /// </summary>
    static BattleCounts Part(BattleCounts whole, GameContent content, Bots.Bot bot, int stage, int level)
    {
        var (told, challenge) = (content.Bots.TierOf(bot).stage, content.Bots.TierOf(bot).challenge);
        int first = Math.Max(1, told - NewestTales + 1), parts = (told - first + 1) * (challenge + 1),
            part = (stage - first) * (challenge + 1) + level;
        if (stage < first || stage > told || level < 0 || level > challenge) return default;
        long from = whole.Battles * part / parts, to = whole.Battles * (part + 1) / parts;
        return new(to - from, Wins(to) - Wins(from));

        long Wins(long battles) => whole.Battles == 0 ? 0 : whole.Wins * battles / whole.Battles;
    }

    static int Percent(long part, long all) => (int)Math.Round(100.0 * part / all);
}
