/*
 * Grants one lesson's reward to an account. Unknown lesson, lesson already taken and unmet needs
 * are refused in that order, before anything changes. Adding the id to account.Lessons is what
 * makes a second request end in Taken.
 */
namespace Fablemarch.Server;

/// <summary>Pays lessons that are done, each once; Professor Tallow gives them.</summary>
[Answers("Game")]
static class School
{
    public static object ClickSchoolReward(Call call)
    {
        var (account, world, click_school_id) = (call.Account, call.World, call.Int("click_school_id"));
        if (!world.Lessons.TryGetValue(click_school_id, out var lesson)) throw new Refusal(ErrorCode.Unclear);
        if (account.Lessons.Contains(click_school_id)) throw new Refusal(ErrorCode.Taken);
        if (!lesson.Needs.AreMet(call.Facts, call.Facts)) throw new Refusal(ErrorCode.Missing);
        account.Lessons.Add(click_school_id);
        account.Gold += lesson.Gold;
        account.Chip += lesson.Chip;
        account.Ball += lesson.Ball;
        account.BallSuper += lesson.BallSuper;
        // Only a day count above zero binds days and lengthens the pass. First throws when the
        // lesson has no row in Goals.click_school, so a new lesson needs an entry there as well.
        if (world.Goals.click_school.First(one => one.id == click_school_id).super_pass_days is > 0 and var days) account.AddPass(days, call.Now);
        return call.WithTotals(new { click_school_id, sec_sp = Day.Seconds(account.PassEnd) });
    }
}
