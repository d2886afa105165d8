/*
 * Runs a Defence battle from its start through its rounds. DefenceStart takes the price and opens
 * the battle; DefenceEnd checks one reported round, pays for it and moves battle.Step on, so that
 * the same battle serves the next report. battle.Stake carries the price from the start to the
 * round that returns it. The ranking is kept by WarIslandRanking under the key Table.
 */
using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests of Defence battles. The game reports every round separately and each is rewarded at once. The server counts the rounds
/// itself.
/// </summary>
static class DefenceRequests
{
    /// <summary>ID of the ranking table for Defence.</summary>
    public const int Table = 9999;

    public static object DefenceStart(RequestContext context)
    {
        var (account, records) = (context.Account, context.Account.Records);
        if (records.DailyDefencePlay >= DailyTryLimits.Most(records, records.DailyDefencePlayCharge)) throw new RequestRefusedException(ErrorCode.NoTriesLeft);
        // purse is the gold before payment. The stake is purse minus what is left, hence what
        // PayBattle really took: 1000 before and 880 after make a stake of 120.
        int start_round = DefenceRounds.StartAfter(records.TotalDefenceRound), purse = account.Gold;
        account.PayBattle(BattlePrices.Defence(start_round, 1, Clans.Effects(context).PriceOf(ClanBuffModes.Defence)), context.Now);
        records.DailyDefencePlay++;
        var battle = BattleLifecycle.Begin(context, CurrentBattle.Kind.Defence, LineupKind.Defence, start_round, start_round);
        (battle.HasMoreRounds, battle.Stake) = (true, purse - account.Gold);
        return context.WithTotals(new { start_round, d_d_p = records.DailyDefencePlay, seed = battle.Seed, achievements = 0 });
    }

    public static object DefenceEnd(RequestContext context) => BattleLifecycle.End(context, CurrentBattle.Kind.Defence, (battle, log) =>
    {
        var (account, records, content, round) = (context.Account, context.Account.Records, context.Content, battle.Step);
        int points = Points(context.Text("point"));
        // EndRecord holds two texts: whether the round was held, and whether the run is over. A
        // held round must say "True" in the last round and "False" in the ones before it; for a
        // lost round both are accepted.
        bool isHeld = log.EndRecord is ["1", ..], isOver = log.EndRecord is [_, "True"];
        if (log.EndRecord is not ["0" or "1", "True" or "False"]
            || isHeld && isOver != (round == DefenceRounds.LastRound)
            || !content.WarIsland.FoesOf(round).IsSubsetOf(log.Units))
            throw new RequestRefusedException(ErrorCode.Unclear);

        // The limit depends on place and round, and reaching it exactly is allowed. This check
        // stands before Publish and the payout, so a refused report earns nothing.
        if (points > BattleLimits.DefencePoints(content.WarIsland, battle.Place, round))
            throw BattleLifecycle.Impossible(context, battle.Mode, $"{points} points in round {round}");

        // Read before Publish and used after it, so that the return of the price and the drop rate
        // both go by the best round from before this report.
        int best = records.TotalDefenceRound;
        BattleLifecycle.Publish(context, FinishedBattle.Of(battle, log, isHeld) with { Points = points });
        // All three stay 0 when a round is lost without being a new best. Stake becomes 0 as it is
        // returned, so with a stake of 120 the first held round pays 120 on top of its own gold,
        // and the next one only its own.
        var (r_gold, r_ball, r_mod_id) = (0, 0, 0);
        // The price of the run is returned when the player wins a round or gets further than ever before.
        if (isHeld || round > best) (r_gold, battle.Stake) = (battle.Stake, 0);
        if (isHeld)
        {
            (r_gold, r_ball) = (r_gold + DefencePayout.GoldOf(round),
                Clans.Effects(context).Balls(ClanBuffModes.Defence, DefencePayout.BallsOf(DefencePayout.BlockOf(round))));
            r_mod_id = content.WarIsland.FindOf(content.DropRates.Defence(best, records.DefenceSuperUP), content.Economy.defence.drop_mod, 1, context.Dice);
        }
        account.Earn(r_gold, ball: r_ball);
        (battle.Step, battle.HasMoreRounds) = (round + 1, isHeld && !isOver);
        return new
        {
            last_round = round, r_gold, r_ball, r_mod_id,
            mod_message = r_mod_id > 0 && context.Give("mod", r_mod_id, new(RewardPlace.Defence, Number(battle.Place), Number(round))),
            c_s_r = WarIslandRanking.Compare(context, Table, points, round),
        };
    });

    public static object DefenceMain(RequestContext context) => new { c_s_r = WarIslandRanking.Of(context, Table) };

    /// <summary>
    /// The points arrive as a formula in text. One that cannot be read becomes a refusal like other
    /// unclear input, instead of a FormatException.
    /// </summary>
    static int Points(string formula)
    {
        try
        {
            return PointText.Evaluate(formula);
        }
        catch (FormatException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
    }

    static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);
}
