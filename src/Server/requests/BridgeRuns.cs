/*
 * Starts a run on the bridge and settles it round by round. DefenceStart takes the price and opens
 * a battle that goes on; each DefenceEnd checks the log against the round in battle.Step, pays,
 * and moves the step on. The price waits in battle.Stake until a round earns it back.
 */
using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A run on the bridge. Every round is told and paid by itself; which it is, the server counts.</summary>
[Answers("Game")]
static class BridgeRuns
{
    /// <summary>Where its points are kept beside those of the tales.</summary>
    public const int Table = 9999;

    public static object DefenceStart(Call call)
    {
        var (account, records) = (call.Account, call.Account.Records);
        if (records.DailyDefencePlay >= Tries.Most(records, records.DailyDefencePlayCharge)) throw new Refusal(ErrorCode.TooFast);
        // The purse is noted before the payment, so that the difference afterwards is the price
        // really paid, whatever the company's effects made of it.
        int start_round = BridgeRounds.StartAfter(records.TotalDefenceRound), purse = account.Gold;
        account.PayBattle(BattlePrices.Defence(start_round, 1, Companies.Effects(call).PriceOf(MarchKind.Bridge)), call.Now);
        records.DailyDefencePlay++;
        var battle = Battles.Begin(call, OpenBattle.Kind.Defence, LineupKind.Defence, start_round, start_round);
        (battle.GoesOn, battle.Stake) = (true, purse - account.Gold);
        return call.WithTotals(new { start_round, d_d_p = records.DailyDefencePlay, seed = battle.Seed, achievements = 0 });
    }

    public static object DefenceEnd(Call call) => Battles.End(call, OpenBattle.Kind.Defence, (battle, log) =>
    {
        var (account, records, world, round) = (call.Account, call.Account.Records, call.World, battle.Step);
        int points = Points(call.Text("point"));
        // The first part of the ending tells whether the round was held, the second whether the
        // run is over.
        bool isHeld = log.Ending is ["1", ..], isOver = log.Ending is [_, "True"];
        // A held round must end the run exactly when it is the last; a lost one may say either.
        // Every foe of the round has to appear in the log.
        if (log.Ending is not ["0" or "1", "True" or "False"]
            || isHeld && isOver != (round == BridgeRounds.Last)
            || !world.Drumrock.FoesOf(round).IsSubsetOf(log.Units))
            throw new Refusal(ErrorCode.Unclear);

        // Read before the battle is told, so that what follows compares with the record as it
        // stood before this round.
        int best = records.TotalDefenceRound;
        Battles.Tell(call, Fought.Of(battle, log, isHeld) with { Points = points });
        var (r_gold, r_ball, r_mod_id) = (0, 0, 0);
        // The swap empties the stake, so it comes back once: with 300 at stake the first held
        // round returns 300, the next one 0.
        if (isHeld || round > best) (r_gold, battle.Stake) = (battle.Stake, 0); // Whoever holds a round, or comes as far as ever, has lost nothing.
        if (isHeld)
        {
            (r_gold, r_ball) = (r_gold + BridgePay.GoldOf(round), Companies.Effects(call).Yarn(MarchKind.Bridge, BridgePay.BallsOf(BridgePay.BlockOf(round))));
            account.Ball += r_ball;
            r_mod_id = world.Drumrock.FindOf(world.Finds.Defence(best, records.DefenceSuperUP), world.Economy.defence.drop_mod, 1, call.Dice);
        }
        // The next DefenceEnd is judged by the step set here, not by a number from the game.
        account.Gold += r_gold;
        (battle.Step, battle.GoesOn) = (round + 1, isHeld && !isOver);
        return new
        {
            last_round = round, r_gold, r_ball, r_mod_id,
            mod_message = r_mod_id > 0 && call.Give("mod", r_mod_id, new(Origin.Place.Defence, Number(battle.Place), Number(round))),
            c_s_r = DrumrockTables.Compare(call, Table, points, round),
        };
    });

    public static object DefenceMain(Call call) => new { c_s_r = DrumrockTables.Of(call, Table) };

    /// <summary>
    /// Turns a formula that cannot be read into a refusal, so that it does not count as a fault of
    /// the server.
    /// </summary>
    static int Points(string formula)
    {
        try
        {
            return PointText.Evaluate(formula);
        }
        catch (FormatException)
        {
            throw new Refusal(ErrorCode.Unclear);
        }
    }

    static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);
}
