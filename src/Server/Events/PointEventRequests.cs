/*
 * Serves the screens of four events whose points or playing time are counted on the server. Each
 * handler gets the progress through GetRunning, which refuses the request if the event isn't
 * running. The handlers for opening a screen report the state, and the reward handlers check it,
 * record what was taken or spent and send the reward by letter. Opening the bingo page also
 * changes state, because it adds outstanding points and replaces a full card.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests of event screens whose progress only the server stores: trade, treasure hunt, bingo and monitoring robot.
/// </summary>
static class PointEventRequests
{
    /// <summary>
    /// Kind of a line's reward, indexed by the reward number from BingoRows minus 1. Must stay
    /// parallel to lineRanks: number 3 is a mod of rank 2, number 5 a mod of rank 1.
    /// </summary>
    static readonly string[] lineKinds = ["gold", "chip", "mod", "item", "mod", "spray"];
    static readonly int[] lineRanks = [0, 0, 2, 2, 1, 0];

    public static object JoesDealMain(RequestContext context)
    {
        var trade = GetRunning(context, EVENT_KIND.JOE_TRADE).JoeTrade;
        return new { point = trade.Points(), idx4 = trade.Bought[3], idx5 = trade.Bought[4], idx6 = trade.Bought[5] };
    }

    public static object JoesDealReward(RequestContext context)
    {
        var trade = GetRunning(context, EVENT_KIND.JOE_TRADE).JoeTrade;
        // The game counts rewards from 1, the server's arrays from 0.
        int ware = context.Int("idx") - 1, count = context.Int("count");
        if (ware < 0 || ware >= EventThresholds.JoeTradePoints.Count || count < 1)
            throw new RequestRefusedException(ErrorCode.Unclear);
        // Left takes both the unspent points and the pieces already bought into account, so this
        // one check must precede both changes below.
        if (count > EventThresholds.Left(ware, trade.Points(), trade.Bought[ware]))
            throw new RequestRefusedException(ErrorCode.TooFewPoints);
        trade.Used += EventThresholds.JoeTradePoints[ware] * count;
        trade.Bought[ware] += count;
        // The index of the reward is also its place in the reward table. Large counts are split by
        // Send: 45 pieces become letters with 20, 20 and 5.
        context.Send(RewardPlace.EventJoeTrade, EVENT_KIND.JOE_TRADE, ware, count);
        return new { };
    }

    public static object TreasureHuntMain(RequestContext context)
    {
        var dug = GetRunning(context, EVENT_KIND.TRESURE_HUNT).Dug;
        return new { point = context.Account.Today.TreasurePoints, reward1 = dug.Contains(0), reward2 = dug.Contains(1),
            reward3 = dug.Contains(2) };
    }

    public static object TreasureHuntReward(RequestContext context)
    {
        var dug = GetRunning(context, EVENT_KIND.TRESURE_HUNT).Dug;
        int place = context.Int("idx") - 1;
        if (place < 0 || place >= EventThresholds.TreasureHuntPoints.Count)
            throw new RequestRefusedException(ErrorCode.Unclear);
        // Points are a threshold and aren't spent, so the same points can unlock several rewards.
        if (context.Account.Today.TreasurePoints < EventThresholds.TreasureHuntPoints[place])
            throw new RequestRefusedException(ErrorCode.TooFewPoints);
        // Add both tests and records the reward. As the last check, it leaves nothing recorded
        // when the points are too few.
        if (!dug.Add(place)) throw new RequestRefusedException(ErrorCode.Taken);
        context.Send(RewardPlace.EventTreasureHunt, EVENT_KIND.TRESURE_HUNT, place);
        return new { };
    }

    /// <summary>Opens the bingo page. A completed card is replaced by the next one.</summary>
    public static object EventBingoMain(RequestContext context)
    {
        var bingo = GetRunning(context, EVENT_KIND.BINGO).Bingo;
        // A full card stays in place until this page is opened, so the game can still show it.
        // Finished must grow together with the reset, because it selects the line rewards of the
        // new card.
        if (bingo.Sewn.Count == BingoProgress.FieldCount) (bingo.Finished, bingo.Sewn) = (bingo.Finished + 1, []);
        // The reply contains the stored points, so points from newly rewarded missions must be
        // added first.
        bingo.AddPoints(context.Account.Today);
        var cells = context.Content.Events.bingo_cells;
        var fields = Enumerable.Range(0, BingoProgress.FieldCount)
            .Select(field => bingo.Sewn.Contains(field) ? "Y" : "N");
        string blank_reward_kind = string.Join(',', cells.Select(cell => cell[0].GetString()));
        string blank_reward_value = string.Join(',', cells.Select(cell => cell[1].GetInt32()));
        int[] complete = [.. bingo.GetCompleteLines()];
        return new
        {
            point = bingo.Patches,
            use_point = bingo.Used,
            blank = string.Join(',', fields),
            blank_reward_kind,
            blank_reward_value,
            line_reward = string.Join(',', Rewards(context, bingo)),
            complete = complete.Length == 0 ? "0" : string.Join(',', complete),
        };
    }

    /// <summary>
    /// Opens one random closed field for a fixed price, then sends the reward of the field and of
    /// each line that it completes.
    /// </summary>
    public static object EventBingoReward(RequestContext context)
    {
        var bingo = GetRunning(context, EVENT_KIND.BINGO).Bingo;
        bingo.AddPoints(context.Account.Today);
        int[] open = [.. Enumerable.Range(0, BingoProgress.FieldCount).Except(bingo.Sewn)];
        // Must be read before the new field is added, since the difference shows which lines this
        // draw has completed.
        int[] before = [.. bingo.GetCompleteLines()];
        // A full card has nothing to draw; EventBingoMain has to replace it first.
        if (open.Length == 0) throw new RequestRefusedException(ErrorCode.OfferChanged);
        if (bingo.Patches - bingo.Used < EventThresholds.BingoPointsPerCell)
            throw new RequestRefusedException(ErrorCode.TooFewPoints);
        int field = open[context.Dice.Next(open.Length)];
        bingo.Used += EventThresholds.BingoPointsPerCell;
        bingo.Sewn.Add(field);
        var cell = context.Content.Events.bingo_cells[field];
        context.Send(RewardPlace.EventBingo,
            [new EventReward(EVENT_KIND.BINGO, 0, cell[0].GetString() == "g" ? "gold" : "chip", 0, 0,
                cell[1].GetInt32())]);
        int[] full = [.. bingo.GetCompleteLines().Except(before)];
        foreach (int line in full)
        {
            // The card lists a row number of BingoRows for each line, columns first. That row
            // holds the reward number, from 1, and its value.
            var (reward, value) = context.Content.BingoRows[Rewards(context, bingo)[line - 1]];
            context.Send(line <= BingoProgress.Side ? RewardPlace.EventBingoVertical : RewardPlace.EventBingoHorizontal,
                [new EventReward(EVENT_KIND.BINGO, line, lineKinds[reward - 1], lineRanks[reward - 1], 0, value)]);
        }
        return new { reward = string.Join(',', full), blank = $"{field + 1}" };
    }

    /// <summary>
    /// Reports today's playing time in whole seconds and the number of rewards taken today.
    /// </summary>
    public static object EventSurveillanceRobot(RequestContext context)
    {
        var robot = GetRunning(context, EVENT_KIND.MONITORING_ROBOT).MonitoringRobot;
        return new { time = (int)robot.Seconds, reward = robot.Taken };
    }

    /// <summary>Sends all rewards that were earned and not taken yet, in one letter.</summary>
    public static object EventSurveillanceRobotReward(RequestContext context)
    {
        var robot = GetRunning(context, EVENT_KIND.MONITORING_ROBOT).MonitoringRobot;
        int ripe = robot.EarnedCount;
        if (ripe <= robot.Taken) throw new RequestRefusedException(ErrorCode.Missing);
        // Taken is also the place of the next reward: with 1 taken and 3 earned, places 1 and 2
        // are sent.
        context.Send(RewardPlace.EventMonitoringRobot,
            Enumerable.Range(robot.Taken, ripe - robot.Taken)
                .SelectMany(place => context.Content.Rewards[(EVENT_KIND.MONITORING_ROBOT, place)]));
        robot.Taken = ripe;
        return new { reward = ripe };
    }

    /// <summary>Returns the rewards of the current bingo card.</summary>
    static int[] Rewards(RequestContext context, BingoProgress bingo) =>
        context.Content.BingoCards[bingo.Finished % context.Content.BingoCards.Length];

    /// <summary>
    /// Returns the progress of all events, but only after Check has confirmed that the given one is
    /// running; otherwise the exception ends the request.
    /// </summary>
    static EventProgress GetRunning(RequestContext context, EVENT_KIND kind)
    {
        context.Account.Events.Check(kind);
        return context.Account.Events;
    }
}
