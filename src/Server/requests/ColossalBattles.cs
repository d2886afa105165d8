/*
 * Keeps one colossal per account through waking, fighting and calming. SummonInit sets its rank
 * and full health, SummonStart opens a paid try, and SummonEnd takes the damage from the log and
 * pays for it. The state lies in the account's records: SummonRank is 0 while it sleeps, and
 * SummonHP lists the health of its pieces in the order of Body, the one that decides victory
 * first. That health carries over from one try to the next.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The colossal of the day: woken, fought over several tries, and calm at last.</summary>
[Answers("Game")]
static class ColossalBattles
{
    /// <summary>Asleep it gives way to that of the day; the game hears of it only when it signs in.</summary>
    internal static void Come(Account account, World world, DateTime now)
    {
        // A woken one keeps its id, because the stored rank and health belong to its body.
        if (account.Records.SummonRank == 0) account.Records.SummonID = OfDay(account, world, now.DayOfWeek);
    }

    public static object SummonInit(Call call)
    {
        var (records, rank) = (call.Account.Records, call.Int("summon_rank"));
        // Rank 0 puts it to sleep, whether calmed or not. Any other rank wakes it, which needs it
        // asleep.
        if (rank == 0) (records.SummonRank, records.SummonHP) = (0, "");
        else
        {
            if (rank is < 0 or > Colossals.HighestRank || records.SummonRank != 0) throw new Refusal(ErrorCode.Unclear);
            // Ranks open one after another: with 2 as the best so far, 3 can be woken and 4 is
            // locked.
            if (!call.Facts.HasTold(Colossals.FromTale) || records.RankOf(records.SummonID) < rank - 1) throw new Refusal(ErrorCode.Locked);
            (records.SummonRank, records.SummonHP) = (rank, Text(call.World.Drumrock.Colossals[records.SummonID].Health(rank)));
        }
        return new { summon_id = records.SummonID, summon_try = records.SummonTry, summon_rank = records.SummonRank, summon_hp = records.SummonHP };
    }

    public static object SummonStart(Call call)
    {
        var (account, records) = (call.Account, call.Account.Records);
        // Health of 0 in the first piece means that it is calm already; only SummonInit leads on
        // from there.
        if (records.SummonRank == 0 || Left(records)[0] == 0 || call.Parameters<Choice>().summon_id != records.SummonID) throw new Refusal(ErrorCode.Unclear);
        if (records.DailySummon >= Tries.Most(records, records.DailySummonPlayCharge)) throw new Refusal(ErrorCode.TooFast);
        // The price depends on the tries made before this one, so it is paid before the count goes
        // up.
        account.PayBattle(BattlePrices.Summon(records.SummonRank, records.SummonTry, 1, Companies.Effects(call).PriceOf(MarchKind.Colossals)), call.Now);
        records.SummonTry++;
        var battle = Battles.Begin(call, OpenBattle.Kind.Summon, LineupKind.Summon, records.SummonID, records.SummonRank);
        return call.WithTotals(new { summon_id = records.SummonID, seed = battle.Seed, achievements = 0 });
    }

    public static object SummonEnd(Call call) => Battles.End(call, OpenBattle.Kind.Summon, (battle, log) =>
    {
        var (account, records, world) = (call.Account, call.Account.Records, call.World);
        var colossal = world.Drumrock.Colossals[battle.Place];
        // Health before this fight and full health at this rank; both share their indices with
        // Body.
        int[] before = Left(records), whole = colossal.Health(battle.Step);
        // The colossal may have been put to sleep or woken at another rank since the start, and
        // then this battle no longer fits the stored health.
        if (records.SummonID != battle.Place || records.SummonRank != battle.Step || !colossal.Body.All(piece => log.Units.Contains(piece.Unit)))
            throw new Refusal(ErrorCode.Unclear);
        int[] after = [.. colossal.Body.Select((piece, i) => log.Left(piece.Unit, before[i], whole[i]))];
        bool isWon = log.Ending is ["1", ..];
        // The ending that the game claims must agree with the health worked out from the log.
        if (isWon != (after[0] == 0)) throw new Refusal(ErrorCode.Unclear);

        var pay = world.Economy.summon;
        // Counts pieces that fell in this very fight, without the first. From 3000,0,400 to
        // 500,0,0 it is 1, as the second was gone before.
        int taken = Enumerable.Range(1, after.Length - 1).Count(i => before[i] > 0 && after[i] == 0);
        // Gold follows the share of the first piece's health taken now: 1000 for the rank, 5000
        // whole, 3000 before and 500 after give 1000 * 2500 / 5000 = 500. The long keeps the
        // product from overflowing.
        int r_gold = (int)((long)pay.gold[battle.Step - 1] * (before[0] - after[0]) / whole[0]),
            r_ball = isWon ? Companies.Effects(call).Yarn(MarchKind.Colossals, pay.balls) : 0, loot_gold = pay.loot_gold * battle.Step * taken;
        // Unlike the loot, this also counts pieces that fell in earlier tries: two that rise and
        // are gone give 1.2.
        int r_mod_id = !isWon
            ? 0
            : world.Drumrock.FindOf(world.Finds.Summon(battle.Place, battle.Step, records.SummonSuperUP), pay.drop_mod,
                1 + 0.1 * colossal.Body.Where((piece, i) => piece.Rises && after[i] == 0).Count(), call.Dice);
        (account.Gold, account.Ball) = (account.Gold + r_gold + loot_gold, account.Ball + r_ball);
        records.SummonHP = Text(after);
        if (isWon) Calm(account, battle);
        // With 2500 damage, one piece taken and rank 3 this is (2500 + 1000) * 3 = 10500.
        int points = (int)Math.Min(int.MaxValue, ((long)(before[0] - after[0]) + 1000 * taken) * battle.Step);
        Battles.Tell(call, Fought.Of(battle, log, isWon) with { Parts = taken, Points = points });
        // Calm has run by now, so the rank and the sum in the reply include this victory.
        return new
        {
            r_gold, loot_gold, r_ball, r_mod_id,
            mod_message = r_mod_id > 0 && call.Give("mod", r_mod_id, new(Origin.Place.Summon, Number(battle.Place), Number(battle.Step))),
            t_s_r = records.RankOf(battle.Place),
            w = account.Giants.GetValueOrDefault(battle.Place)?.Sum() ?? 0,
            c_s_r = DrumrockTables.Compare(call, battle.Place, points, 0),
        };
    });

    public static object SummonMain(Call call) => new { c_s_r = DrumrockTables.Of(call, call.Account.Records.SummonID) };

    /// <summary>Each has its day; at the weekend comes the one that the player has calmed least.</summary>
    static int OfDay(Account account, World world, DayOfWeek day) =>
        world.Drumrock.Colossals.Values.FirstOrDefault(one => one.Day == (int)day)?.Id
            ?? world.Drumrock.Colossals.Keys.MinBy(id => account.Giants.GetValueOrDefault(id)?.Sum() ?? 0);

    static void Calm(Account account, OpenBattle battle)
    {
        // One count for each rank, made at the first victory. A shorter stored array is filled up
        // with zeros, so that the index of the rank fits.
        if (!account.Giants.TryGetValue(battle.Place, out int[]? calmed)) account.Giants[battle.Place] = calmed = new int[Colossals.HighestRank];
        if (calmed.Length < Colossals.HighestRank) account.Giants[battle.Place] = calmed = [.. calmed, .. new int[Colossals.HighestRank - calmed.Length]];
        calmed[battle.Step - 1]++;
        account.Records.SetRankOf(battle.Place, Math.Max(account.Records.RankOf(battle.Place), battle.Step));
    }

    /// <summary>
    /// Empty text stands for no health, and gives one 0 so that callers can read the first entry.
    /// </summary>
    static int[] Left(RecordInfo records) =>
        records.SummonHP == "" ? [0] : [.. records.SummonHP.Split(',').Select(number => int.Parse(number, CultureInfo.InvariantCulture))];

    static string Text(int[] health) => string.Join(',', health.Select(Number));

    static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);

    sealed record Choice(int summon_id);
}
