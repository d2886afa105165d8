using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What hangs on the wall: the events that have begun of late, each for as long as it runs.</summary>
[Answers("Game")]
static class Notices
{
    const int Days = 14, KindsADay = 100;

    public static object NoticeList(Call call)
    {
        var account = call.Account;
        var hanging = Hanging(call).OrderByDescending(Number).ToArray();
        return new
        {
            numbers = hanging.Select(Number),
            titles = hanging.Select(run => call.World.Text($"EVENT_TITLE_{(int)run.Kind}", account.Language)),
            date = hanging.Select(run => Day.Text(run.Begins.ToDateTime(default))),
            m_c = account.Mail.Count,
        };
    }

    public static object NoticeContent(Call call)
    {
        int number = call.Int("number");
        var run = Hanging(call).FirstOrDefault(run => Number(run) == number) ?? throw new Refusal(ErrorCode.NoAccount); // The same number says that there is no such notice.
        string Text(string key) => call.World.Text(key, call.Account.Language);
        return new { content = $"{Text($"EVENT_DESC_{(int)run.Kind}")}\n\n{string.Format(null, Text("NOTICE_UNTIL"), $"<time>{Day.Text(run.Ends.ToDateTime(default))}Z</time>")}" };
    }

    static IEnumerable<EventRun> Hanging(Call call) => call.Account.Fair.Running.Where(run => run.Begins.AddDays(Days) > call.Account.Today.Date);

    /// <summary>Later ones are always higher.</summary>
    static int Number(EventRun run) => run.Begins.DayNumber * KindsADay + (int)run.Kind;
}
