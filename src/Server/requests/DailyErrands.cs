/*
 * Pays one mission of the day when its slot is unpaid and its goal is reached, then marks the slot
 * and counts the experience.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Pays the missions of the day, each once; players know them as Marigold's errands.</summary>
[Answers("Game")]
static class DailyErrands
{
    public static object MissionReward(Call call)
    {
        var (account, today) = (call.Account, call.Account.Today);
        // Players count from 1, so number 1 is slot 0.
        int number = call.Int("number"), slot = number - 1;
        if (call.World.Goals.missions.FirstOrDefault(one => one.id == today.Missions.ElementAtOrDefault(slot)) is not { } errand)
            throw new Refusal(ErrorCode.Unclear);
        if (today.MissionsPaid[slot] > 0 || Errands.CountOf(errand.kind, account.Ball, account.Records) < errand.goal) throw new Refusal(ErrorCode.Missing);
        bool isTrade = errand.kind == Errands.Trade;
        int r_ball_super = isTrade ? Errands.TradeBrings : 0;
        // A trade uses up the balls it asked for. Pay runs before the slot is marked, so an
        // exception from it would leave the mission unpaid.
        if (isTrade) account.Pay(ball: errand.goal);
        today.MissionsPaid[slot] = 1;
        (account.Gold, account.BallSuper) = (account.Gold + errand.gold, account.BallSuper + r_ball_super);
        account.Exp++;
        account.Wins.ExpMission++;
        return call.WithTotals(new { number, user_exp = account.Exp, r_gold = errand.gold, r_ball_super });
    }
}
