/*
 * Runs the fight against a SuperMonster over as many battles as it takes. SummonInit wakes it with
 * full health, SummonStart takes the price and begins a battle, and SummonEnd checks the log,
 * stores the health that is left and pays for the damage. They share the account's Records:
 * SummonRank is 0 while the monster sleeps, and SummonHP lists the health of its pieces, separated
 * by commas. The first piece decides the victory. Even a defeated monster stays awake until
 * SummonInit gets rank 0, and only then can another be woken.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests of battles against a SuperMonster. The player wakes it at a chosen rank, and its remaining health is kept
/// between battles.
/// </summary>
static class SummonRequests
{
    /// <summary>
    /// Replaces the sleeping SuperMonster by that of the day. Call this only at the login, because only that reply
    /// tells the game.
    /// </summary>
    internal static void ReplaceSleepingMonster(Account account, GameContent content, DateTime now)
    {
        // A woken monster stays, since the stored rank and health belong to its ID.
        if (account.Records.SummonRank == 0) account.Records.SummonID = OfDay(account, content, now.DayOfWeek);
    }

    public static object SummonInit(RequestContext context)
    {
        var (records, rank) = (context.Account.Records, context.Int("summon_rank"));
        // Rank 0 puts the monster to sleep in any state and drops its remaining health. The other
        // branch refuses while a rank is set, so this call has to come between two monsters.
        if (rank == 0) (records.SummonRank, records.SummonHP) = (0, "");
        else
        {
            if (rank is < 0 or > SummonRanks.HighestRank || records.SummonRank != 0)
                throw new RequestRefusedException(ErrorCode.Unclear);
            // Ranks open one after another. With a best rank of 3 against this monster, rank 4
            // passes because 3 is not below 3, but rank 5 is refused.
            if (!context.RulesAdapter.HasCleared(SummonRanks.UnlockStage)
                || records.RankOf(records.SummonID) < rank - 1)
            {
                throw new RequestRefusedException(ErrorCode.Locked);
            }
            records.SummonRank = rank;
            records.SummonHP = Text(context.Content.WarIsland.SuperMonsters[records.SummonID].Health(rank));
        }
        return new { summon_id = records.SummonID, summon_try = records.SummonTry, summon_rank = records.SummonRank,
            summon_hp = records.SummonHP };
    }

    public static object SummonStart(RequestContext context)
    {
        var (account, records) = (context.Account, context.Account.Records);
        // The difference to the gold after PayBattle becomes the battle's stake, so it is what was
        // really paid.
        int goldBefore = account.Gold;
        if (records.SummonRank == 0 || ReadHealth(records)[0] == 0
            || context.Parameters<Choice>().summon_id != records.SummonID)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        if (records.DailySummon >= DailyTryLimits.Most(records, records.DailySummonPlayCharge))
            throw new RequestRefusedException(ErrorCode.NoTriesLeft);
        account.PayBattle(
            BattlePrices.Summon(records.SummonRank, records.SummonTry, 1,
                Clans.Effects(context).PriceOf(ClanBuffModes.Summon)), context.Now);
        // The price above uses the number of earlier tries, so this may only rise after the
        // payment.
        records.SummonTry++;
        var battle = BattleLifecycle.Begin(context, LineupKind.Summon, new()
        {
            Mode = CurrentBattle.Kind.Summon,
            MonsterId = records.SummonID,
            MonsterRank = records.SummonRank,
            Stake = goldBefore - account.Gold,
        });
        return context.WithTotals(new { summon_id = records.SummonID, seed = battle.Seed, achievements = 0 });
    }

    public static object SummonEnd(RequestContext context) =>
        BattleLifecycle.End(context, CurrentBattle.Kind.Summon, (battle, log) =>
        {
            var account = context.Account;
            var records = context.Account.Records;
            var content = context.Content;
            int id = battle.MonsterId, rank = battle.MonsterRank;
            var monster = content.WarIsland.SuperMonsters[id];
            // Both arrays follow the order of monster.Body, so that one index means the same piece
            // in before, whole and after.
            int[] before = ReadHealth(records), whole = monster.Health(rank);
            // SummonInit may have changed the monster or its rank since the battle began. The
            // result would then be booked against the wrong health.
            if (records.SummonID != id || records.SummonRank != rank
                || !monster.Body.All(piece => log.Units.Contains(piece.Unit)))
            {
                throw new RequestRefusedException(ErrorCode.Unclear);
            }
            int[] after =
                [.. monster.Body.Select((piece, i) => log.GetRemainingHealth(piece.Unit, before[i], whole[i]))];
            bool isWon = log.EndRecord is ["1", ..];
            // The log's result must agree with the health computed from it: a victory needs the
            // first piece at 0, and anything else needs it above 0.
            if (isWon != (after[0] == 0)) throw new RequestRefusedException(ErrorCode.Unclear);

            var pay = content.Economy.summon;
            // Counts the other pieces that fell in this battle. From 500,80,0 to 200,0,0 it is 1,
            // because the last piece had fallen before and isn't paid again.
            int taken = Enumerable.Range(1, after.Length - 1).Count(i => before[i] > 0 && after[i] == 0);
            int damage = Math.Max(0, before[0] - after[0]); // The monster may have healed more than it lost.
            // The gold is the share of the first piece's full health that was taken, rounded down:
            // 1000 gold for a health of 4000 gives 250 for a damage of 1000. The product is a long
            // because it can exceed an int.
            int r_gold = (int)((long)pay.gold[rank - 1] * damage / whole[0]),
                r_ball = isWon ? Clans.Effects(context).Balls(ClanBuffModes.Summon, pay.balls) : 0,
                loot_gold = pay.loot_gold * rank * taken;
            // 0 stands for no mod, and Give is skipped for it below.
            int r_mod_id = !isWon
                ? 0
                : content.WarIsland.DrawMod(content.DropRates.Summon(id, rank, records.SummonSuperUP),
                    pay.drop_mod, monster.Luck(after), context.Dice);
            account.Earn(r_gold + loot_gold, ball: r_ball);
            records.SummonHP = Text(after);
            // The win is counted before the reply is built, so that t_s_r and w already include
            // it.
            if (isWon) CountWin(account, id, rank);
            int points = BattlePoints.OfSummon(damage, taken, rank);
            // The stored health can exceed the maximum, when an update has lowered that. What falls away then is no
            // damage.
            long lost = before.Select((health, i) => (long)Math.Max(0, Math.Min(health, whole[i]) - after[i])).Sum();
            BattleLifecycle.Publish(context, FinishedBattle.Of(battle, log, isWon) with
            {
                Parts = taken, Points = points, Shortest = BattleLimits.ShortestSummon(lost),
            });
            var source = new RewardSource(RewardPlace.Summon, Number(id), Number(rank));
            bool mod_message = r_mod_id > 0 && context.Give("mod", r_mod_id, source);
            return new
            {
                r_gold, loot_gold, r_ball, r_mod_id, mod_message,
                t_s_r = records.RankOf(id),
                w = account.CountWinsOver(id),
                c_s_r = WarIslandRanking.Compare(context, id, points, 0),
            };
        });

    public static object SummonMain(RequestContext context) =>
        new { c_s_r = WarIslandRanking.Of(context, context.Account.Records.SummonID) };

    /// <summary>
    /// The SuperMonster of a weekday. On days without one, it is the one that the player has defeated least often.
    /// </summary>
    static int OfDay(Account account, GameContent content, DayOfWeek day)
    {
        var monsters = content.WarIsland.SuperMonsters;
        // If several monsters share the lowest number of wins, MinBy takes the first of them.
        return monsters.Values.FirstOrDefault(monster => monster.Day == (int)day)?.Id
            ?? monsters.Keys.MinBy(account.CountWinsOver);
    }

    static void CountWin(Account account, int id, int rank)
    {
        if (!account.SuperMonsterWins.TryGetValue(id, out int[]? wins))
            account.SuperMonsterWins[id] = wins = new int[SummonRanks.HighestRank];
        // A stored array can be shorter than the number of ranks. It keeps its counts and gets
        // zeros at the end, as the index below would otherwise fall outside it for a high rank.
        if (wins.Length < SummonRanks.HighestRank)
            account.SuperMonsterWins[id] = wins =
                [.. wins, .. new int[SummonRanks.HighestRank - wins.Length]];
        wins[rank - 1]++;
        // A win at a lower rank doesn't reduce the best one: after rank 5, a win at rank 3 leaves
        // 5.
        account.Records.SetRankOf(id, Math.Max(account.Records.RankOf(id), rank));
    }

    /// <summary>
    /// Empty text, as stored for a sleeping monster, gives a single 0. So SummonStart can read the
    /// first number without a further check and refuses the battle.
    /// </summary>
    static int[] ReadHealth(RecordInfo records) =>
        records.SummonHP == ""
            ? [0]
            : [.. records.SummonHP.Split(',').Select(number => int.Parse(number, CultureInfo.InvariantCulture))];

    /// <summary>
    /// Writes the form that ReadHealth reads, such as 120,0,35. The order of the pieces must be
    /// kept.
    /// </summary>
    static string Text(int[] health) => string.Join(',', health.Select(Number));

    /// <summary>
    /// The invariant culture keeps stored numbers readable whatever the culture of the server is.
    /// </summary>
    static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);

    sealed record Choice(int summon_id);
}
