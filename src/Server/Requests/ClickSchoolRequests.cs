/*
 * Pays the reward of one ClickSchool lesson. The request passes three checks before the account
 * changes: the lesson exists, it wasn't paid yet, and its requirements are met. The lesson's ID in
 * account.ClickSchool is what blocks a second payment.
 */
namespace Fablemarch.Server;

/// <summary>Requests for the rewards of completed ClickSchool lessons, each of which is paid once.</summary>
static class ClickSchoolRequests
{
    public static object ClickSchoolReward(RequestContext context)
    {
        var account = context.Account;
        var content = context.Content;
        var click_school_id = context.Int("click_school_id");
        if (!content.ClickSchool.TryGetValue(click_school_id, out var lesson))
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (account.ClickSchool.Contains(click_school_id)) throw new RequestRefusedException(ErrorCode.Taken);
        if (!lesson.Requirements.AreMet(context.RulesAdapter, context.RulesAdapter))
            throw new RequestRefusedException(ErrorCode.Missing);
        account.ClickSchool.Add(click_school_id);
        account.Earn(lesson.Gold, lesson.Chip, lesson.Ball, lesson.BallSuper);
        // Pass days come from the goals table, not from the lesson. It needs an entry for this ID,
        // since First throws without one; 0 days leave the pass alone.
        if (content.Goals.click_school.First(one => one.id == click_school_id).super_pass_days is > 0 and var days)
            account.AddPass(days, context.Now);
        return context.WithTotals(new { click_school_id, sec_sp = MessageTime.ToSeconds(account.PassEnd) });
    }
}
