using Fablemarch.Rules;
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>
/// Statistics on how often heroes and lineups are used and win, by mode and place. They combine players and bots.
/// </summary>
static class LineupStatistics
{
    /// <summary>Number of stages over which a bot's battles are spread: the newest ones that it has reached.</summary>
    const int NewestStages = 3;

    const int RoundsOfGroup = 10; // Number of Defence rounds that are counted together.

    /// <summary>Minimum number of battles for a lineup to be listed.</summary>
    public const int Fewest = 10;

    /// <summary>Statistics of a hero or a lineup.</summary>
    /// <param name="Votes">Votes in favour of all reviews about it.</param>
    /// <param name="Use">Its share of all battles, in percent.</param>
    /// <param name="Win">Its share of victories, in percent.</param>
    /// <param name="Chain">Hero IDs of the most successful chain attack, separated by commas.</param>
    public sealed record Row(int[] Heroes, int Votes, int Use, int Win, string Chain);

    /// <summary>
    /// Statistics of heroes or lineups with at least <see cref="Fewest"/> battles at a place, unsorted.
    /// </summary>
    /// <param name="place">See <see cref="LineupStatisticsStore.LineupUse"/>, also for <paramref name="step"/>.</param>
    /// <param name="groups">Splits a lineup into the groups for which its battles count: each hero alone, or the whole
    /// lineup.</param>
    public static List<Row> Of(RequestContext context, Mode mode, int place, int step,
        Func<int[], IEnumerable<int[]>> groups)
    {
        var lineups = BotLineups(context, mode, place, step).Concat(PlayerLineups(context, mode, place, step))
            .Where(lineup => lineup.Counts.Battles > 0).ToList();
        long all = lineups.Sum(lineup => lineup.Counts.Battles);
        var groupedLineups = from lineup in lineups
                             from heroes in groups(lineup.Heroes)
                             group lineup by StoredReview.KeyOf(heroes);
        var rows = new List<Row>();
        foreach (var group in groupedLineups)
        {
            var sum = BattleCounts.Sum(group.Select(lineup => lineup.Counts));
            if (sum.Battles < Fewest) continue;
            // Players' battles are counted by day, so the victories of a chain attack must be added up.
            string chain = group.GroupBy(lineup => lineup.Chain)
                .MaxBy(uses => uses.Sum(lineup => lineup.Counts.Wins))!.Key;
            rows.Add(new(Heroes(group.Key), ReviewOperations.Votes(context, group.Key), Percent(sum.Battles, all),
                Percent(sum.Wins, sum.Battles), chain));
        }
        return rows;
    }

    static IEnumerable<UsedLineup> BotLineups(RequestContext context, Mode mode, int place, int step)
    {
        var today = DateOnly.FromDateTime(context.Now);
        return context.Content.Bots.All.Select(bot => new UsedLineup(bot.lineup, string.Join(',', bot.chain),
            In(context.Content, bot, today, mode, place, step)));
    }

    static IEnumerable<UsedLineup> PlayerLineups(RequestContext context, Mode mode, int place, int step)
    {
        foreach (var (use, counts) in context.Accounts.LineupStatistics.All(context.Now))
            if (use.Mode == mode && use.Place == place && (use.Step == step || !HasSteps(mode)))
                yield return new(Heroes(use.Heroes), use.Chain, counts);
    }

    /// <summary>Adds a player's battle to the statistics.</summary>
    public static void Count(RequestContext context, FinishedBattle finished)
    {
        // Otherwise a player with a travel pass could fill the statistics with matches that he leaves at once.
        if (finished.End == End.Left && finished.Seconds < finished.ShortestSince) return;
        if (finished.Kind is CurrentBattle.Kind.Friendly or CurrentBattle.Kind.Tombstone) return;
        if (finished.Heroes.Length == 0) return;
        var mode = finished.Kind == CurrentBattle.Kind.Conquest ? Mode.Conquest : (Mode)finished.Kind;
        var battle = finished.Battle;
        var (place, step) = mode switch
        {
            Mode.World => (battle.Stage, finished.Level),
            Mode.League => (LeagueGrades.OfPoints(LeagueSeason.Points(context.Account)), 0),
            Mode.Defence => (BandOf(battle.Round), 0),
            Mode.Summon => (battle.MonsterId, battle.MonsterRank),
            _ => (battle.ConquestRank, 0),
        };
        var (_, _, chain) = context.Account.Lineups[(int)mode + 1].GetActiveLineup();
        context.Accounts.LineupStatistics.Add(DateOnly.FromDateTime(context.Now),
            new(mode, place, step, StoredReview.KeyOf(finished.Heroes), chain), finished.IsWon);
    }

    /// <summary>
    /// Whether the step distinguishes battles in this mode, as the challenge level does in stages. In other modes a
    /// request names the end of a range instead.
    /// </summary>
    static bool HasSteps(Mode mode) => mode is Mode.World or Mode.Summon;

    /// <summary>Returns the first round of the group to which a round belongs.</summary>
    static int BandOf(int round) => Math.Max(0, round - 1) / RoundsOfGroup * RoundsOfGroup + 1;

    static int[] Heroes(string key) => RequestContext.Numbers(key, key.Split(',').Length);

    /// <summary>Battles of a bot at a place in the last <see cref="Days"/> days.</summary>
    internal static BattleCounts In(GameContent content, Bots.Bot bot, DateOnly today, Mode mode, int place, int step)
    {
        if (mode == Mode.Summon)
            return bot.SummonRank == step ? AgainstSuperMonster(content, bot, today, monster: place) : default;
        var all = content.BotBattleTotals.Of(bot, today)[(int)mode];
        if (mode == Mode.World) return Part(all, content, bot, place, step);
        int placeOfBot = mode switch
        {
            Mode.League => LeagueGrades.OfPoints(bot.wp),
            Mode.Defence => BandOf(bot.defence_round),
            _ => bot.SummonRank - 1,
        };
        return placeOfBot == place ? all : default;
    }

    /// <summary>
    /// Battles of a bot on those of the last <see cref="Days"/> days on which a SuperMonster appeared.
    /// </summary>
    static BattleCounts AgainstSuperMonster(GameContent content, Bots.Bot bot, DateOnly today, int monster)
    {
        var days = Enumerable.Range(1, Days).Select(back => today.AddDays(-back))
            .Where(day => SuperMonsterOf(content, day) == monster);
        return BattleCounts.Sum(days.Select(day => BotBattleStatistics.Of(bot, day)[(int)Mode.Summon]));
    }

    /// <summary>
    /// The SuperMonster of a day. On weekdays without one of their own, a different one is used each week.
    /// </summary>
    static int SuperMonsterOf(GameContent content, DateOnly day) =>
        content.WarIsland.SuperMonsters.Values.FirstOrDefault(monster => monster.Day == (int)day.DayOfWeek)?.Id
        ?? content.WarIsland.SuperMonsters.Keys.Order()
            .ElementAt(day.DayNumber / 7 % content.WarIsland.SuperMonsters.Count);

    /// <summary>
    /// Share of a bot's battles that belongs to one stage and level. The shares add up to all battles.
    /// </summary>
    static BattleCounts Part(BattleCounts whole, GameContent content, Bots.Bot bot, int stage, int level)
    {
        var tier = content.Bots.TierOf(bot);
        int first = Math.Max(1, tier.stage - NewestStages + 1), levels = tier.challenge + 1;
        if (stage < first || stage > tier.stage || level < 0 || level >= levels) return default;
        int parts = (tier.stage - first + 1) * levels;
        int part = (stage - first) * levels + level;
        long from = whole.Battles * part / parts, to = whole.Battles * (part + 1) / parts;
        return new(to - from, Wins(to) - Wins(from));

        long Wins(long battles) => whole.Battles == 0 ? 0 : whole.Wins * battles / whole.Battles;
    }

    static int Percent(long part, long all) => (int)Math.Round(100.0 * part / all);

    /// <param name="Chain">Hero IDs of the lineup's chain attack, separated by commas.</param>
    sealed record UsedLineup(int[] Heroes, string Chain, BattleCounts Counts);
}
