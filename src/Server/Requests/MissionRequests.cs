using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests for the rewards of daily missions, each of which is paid once.</summary>
static class MissionRequests
{
    public static object MissionReward(RequestContext context)
    {
        var (account, today) = (context.Account, context.Account.Today);
        int number = context.Int("number"), slot = number - 1;
        if (context.Content.Goals.missions.FirstOrDefault(one =>
            one.id == today.Missions.ElementAtOrDefault(slot)) is not { } mission)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        if (today.MissionsPaid[slot] > 0
            || DailyMissions.CountOf(mission.kind, account.Ball, account.Records) < mission.goal)
        {
            throw new RequestRefusedException(ErrorCode.Missing);
        }
        bool isTrade = mission.kind == DailyMissions.Trade;
        int r_ball_super = isTrade ? DailyMissions.TradeBrings : 0;
        if (isTrade) account.Pay(ball: mission.goal);
        today.MissionsPaid[slot] = 1;
        account.Earn(mission.gold, ballSuper: r_ball_super);
        account.Exp++;
        account.Wins.ExpMission++;
        return context.WithTotals(new { number, user_exp = account.Exp, r_gold = mission.gold, r_ball_super });
    }
}
