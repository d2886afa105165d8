using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests for the rewards of daily missions, each of which is paid once.</summary>
static class MissionRequests
{
    public static object MissionReward(RequestContext context)
    {
        var (account, today) = (context.Account, context.Account.Today);
        int number = context.Int("number"), slot = number - 1;
        if (slot < 0 || slot >= today.Missions.Length) throw new RequestRefusedException(ErrorCode.Unclear);
        bool isLate = IsLate(context);
        int[] unpaid = isLate ? today.LateMissions : today.GetUnpaidMissions(account, context.Content);
        int id = unpaid.ElementAtOrDefault(slot);
        if (context.Content.Goals.missions.FirstOrDefault(one => one.id == id) is not { } mission)
            throw new RequestRefusedException(ErrorCode.Missing);
        bool isTrade = mission.kind == DailyMissions.Trade;
        int r_ball_super = isTrade ? DailyMissions.TradeBrings : 0;
        if (isTrade) account.Pay(ball: mission.goal);
        if (isLate)
        {
            today.LateMissions[slot] = 0;
            account.Events.Bingo.Patches++; // Counts only today's missions itself.
        }
        else today.MissionsPaid[slot] = 1;
        account.Earn(mission.gold, ballSuper: r_ball_super);
        account.Exp++;
        account.Wins.ExpMission++;
        return context.WithTotals(new { number, user_exp = account.Exp, r_gold = mission.gold, r_ball_super });
    }

    /// <summary>Whether the request is about yesterday's missions, because it was sent before midnight.</summary>
    /// <exception cref="RequestRefusedException">It is about an earlier day, or comes too late.</exception>
    static bool IsLate(RequestContext context)
    {
        var today = context.Account.Today;
        // The end of the day whose missions the game shows. Older games don't send it.
        if (!context.HasField("sec_std") || IsShown(today.End)) return false;
        if (!IsShown(today.Begin) || !today.HasJustBegun(context.Now))
            throw new RequestRefusedException(ErrorCode.Missing);
        return true;

        bool IsShown(DateTime end) => context.Text("sec_std") == $"{MessageTime.ToSeconds(end)}";
    }
}
