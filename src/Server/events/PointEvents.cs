/*
 * Serves the pages of four events whose progress lies in the account's Fair. The Main methods and
 * EventSurveillanceRobot show the state, and the Reward methods check it, change it and send what
 * was won by letter. All of them enter through Running, which refuses when the event is over. The
 * game counts wares, places and lines from 1, while the tables here begin at 0.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Pages whose state lives here: the sale, the treasure map, the quilt and the lamp.</summary>
[Answers("Game")]
static class PointEvents
{
    /// <summary>
    /// Read together with lineRanks: a line's reward number, less one, is the index into both, so
    /// the two must keep the same length and order.
    /// </summary>
    static readonly string[] lineKinds = ["gold", "chip", "mod", "item", "mod", "spray"];
    static readonly int[] lineRanks = [0, 0, 2, 2, 1, 0];

    public static object JoesDealMain(Call call)
    {
        var stall = Running(call, EVENT_KIND.JOE_TRADE).Stall;
        return new { point = stall.Points(), idx4 = stall.Bought[3], idx5 = stall.Bought[4], idx6 = stall.Bought[5] };
    }

    /// <summary>
    /// Buys several pieces of one ware at once. The points are booked as used and the pieces as
    /// bought before the letters go out; Send splits large orders, so 45 pieces come in three
    /// letters of 20, 20 and 5.
    /// </summary>
    public static object JoesDealReward(Call call)
    {
        var stall = Running(call, EVENT_KIND.JOE_TRADE).Stall;
        int ware = call.Int("idx") - 1, count = call.Int("count");
        if (ware < 0 || ware >= Milestones.Wares.Count || count < 1) throw new Refusal(ErrorCode.Unclear);
        // Depends on the points and on how many of this ware were bought before.
        if (count > Milestones.Left(ware, stall.Points(), stall.Bought[ware])) throw new Refusal(ErrorCode.TooFewPoints);
        stall.Used += Milestones.Wares[ware] * count;
        stall.Bought[ware] += count;
        call.Send(Origin.Place.EventJoeTrade, EVENT_KIND.JOE_TRADE, ware, count);
        return new { };
    }

    public static object TreasureHuntMain(Call call)
    {
        var dug = Running(call, EVENT_KIND.TRESURE_HUNT).Dug;
        return new { point = call.Account.Today.TreasurePoints, reward1 = dug.Contains(0), reward2 = dug.Contains(1), reward3 = dug.Contains(2) };
    }

    /// <summary>
    /// Points are only compared and not spent, so one total can open several places, each of them
    /// once.
    /// </summary>
    public static object TreasureHuntReward(Call call)
    {
        var dug = Running(call, EVENT_KIND.TRESURE_HUNT).Dug;
        int place = call.Int("idx") - 1;
        if (place < 0 || place >= Milestones.Hunt.Count) throw new Refusal(ErrorCode.Unclear);
        if (call.Account.Today.TreasurePoints < Milestones.Hunt[place]) throw new Refusal(ErrorCode.TooFewPoints);
        if (!dug.Add(place)) throw new Refusal(ErrorCode.Taken);
        call.Send(Origin.Place.EventTreasureHunt, EVENT_KIND.TRESURE_HUNT, place);
        return new { };
    }

    /// <summary>Once the quilt is finished the next one is laid out.</summary>
    public static object EventBingoMain(Call call)
    {
        var quilt = Running(call, EVENT_KIND.BINGO).Quilt;
        // Only this page lays out a new quilt; until it is asked for, EventBingoReward refuses a
        // full one. Finished also chooses the next card of line rewards.
        if (quilt.Sewn.Count == Quilt.Fields) (quilt.Finished, quilt.Sewn) = (quilt.Finished + 1, []);
        quilt.Gather(call.Account.Today);
        // The game is told "0" when no line is full yet.
        int[] complete = [.. quilt.Lines()];
        return new
        {
            point = quilt.Patches,
            use_point = quilt.Used,
            blank = string.Join(',', Enumerable.Range(0, Quilt.Fields).Select(field => quilt.Sewn.Contains(field) ? "Y" : "N")),
            blank_reward_kind = string.Join(',', call.World.Events.bingo_cells.Select(cell => cell[0].GetString())),
            blank_reward_value = string.Join(',', call.World.Events.bingo_cells.Select(cell => cell[1].GetInt32())),
            line_reward = string.Join(',', Rewards(call, quilt)),
            complete = complete.Length == 0 ? "0" : string.Join(',', complete),
        };
    }

    /// <summary>
    /// Sews one random open field for the price of Milestones.Patches, then pays for the field and
    /// for each line it has completed.
    /// </summary>
    public static object EventBingoReward(Call call)
    {
        var quilt = Running(call, EVENT_KIND.BINGO).Quilt;
        quilt.Gather(call.Account.Today);
        // Both are taken before the field is sewn; the lines that were full already are later left
        // out by comparison with before.
        int[] open = [.. Enumerable.Range(0, Quilt.Fields).Except(quilt.Sewn)], before = [.. quilt.Lines()];
        if (open.Length == 0) throw new Refusal(ErrorCode.OfferChanged);
        if (quilt.Patches - quilt.Used < Milestones.Patches) throw new Refusal(ErrorCode.TooFewPoints);
        int field = open[call.Dice.Next(open.Length)];
        quilt.Used += Milestones.Patches;
        quilt.Sewn.Add(field);
        var cell = call.World.Events.bingo_cells[field];
        // A cell holds a kind and an amount: "g" pays gold, anything else chips.
        call.Send(Origin.Place.EventBingo, [new Gift(EVENT_KIND.BINGO, 0, cell[0].GetString() == "g" ? "gold" : "chip", 0, 0, cell[1].GetInt32())]);
        int[] full = [.. quilt.Lines().Except(before)];
        foreach (int line in full)
        {
            // The card gives a reward number for the line, and BingoRows turns it into a kind's
            // number and a value, which is sent as the count.
            var (reward, value) = call.World.BingoRows[Rewards(call, quilt)[line - 1]];
            call.Send(line <= Quilt.Side ? Origin.Place.EventBingoVertical : Origin.Place.EventBingoHorizontal,
                [new Gift(EVENT_KIND.BINGO, line, lineKinds[reward - 1], lineRanks[reward - 1], 0, value)]);
        }
        return new { reward = string.Join(',', full), blank = $"{field + 1}" };
    }

    public static object EventSurveillanceRobot(Call call)
    {
        var lamp = Running(call, EVENT_KIND.MONITORING_ROBOT).Lamp;
        return new { time = (int)lamp.Seconds, reward = lamp.Taken };
    }

    /// <summary>All that is ripe, in one letter.</summary>
    public static object EventSurveillanceRobotReward(Call call)
    {
        // Places from Taken up to ripe are still owed: with 1 taken and 3 ripe, places 1 and 2 are
        // sent. The reply tells the new total, not how many came now.
        var lamp = Running(call, EVENT_KIND.MONITORING_ROBOT).Lamp;
        int ripe = lamp.Ripe;
        if (ripe <= lamp.Taken) throw new Refusal(ErrorCode.Missing);
        call.Send(Origin.Place.EventMonitoringRobot,
            Enumerable.Range(lamp.Taken, ripe - lamp.Taken).SelectMany(place => call.World.Rewards[(EVENT_KIND.MONITORING_ROBOT, place)]));
        lamp.Taken = ripe;
        return new { reward = ripe };
    }

    /// <summary>
    /// The cards go round: with four of them, a player who has finished four quilts is back at the
    /// first.
    /// </summary>
    static int[] Rewards(Call call, Quilt quilt) => call.World.BingoCards[quilt.Finished % call.World.BingoCards.Length];

    /// <summary>
    /// Throws a Refusal when the event does not run, so callers use it before they touch any
    /// progress.
    /// </summary>
    static Fair Running(Call call, EVENT_KIND kind)
    {
        call.Account.Fair.Check(kind);
        return call.Account.Fair;
    }
}
