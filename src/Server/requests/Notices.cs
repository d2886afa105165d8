using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What hangs on the wall: the events that have begun of late, each for as long as it runs, and who was best on the Green last week.</summary>
[Answers("Game")]
static class Notices
{
    const int Days = 14, KindsADay = 100, Season = 99, Best = 3;

    public static object NoticeList(Call call)
    {
        var hanging = Hanging(call).OrderByDescending(sheet => sheet.Number).ToArray();
        return new
        {
            numbers = hanging.Select(sheet => sheet.Number),
            titles = hanging.Select(sheet => Text(call, sheet.Title)),
            date = hanging.Select(sheet => Day.Text(sheet.Begins.ToDateTime(default))),
            m_c = call.Account.Mail.Count,
        };
    }

    public static object NoticeContent(Call call)
    {
        int number = call.Int("number");
        // The same number says that there is no such notice.
        var sheet = Hanging(call).FirstOrDefault(sheet => sheet.Number == number) ?? throw new Refusal(ErrorCode.NoAccount);
        return new { content = sheet.Write() };
    }

    static IEnumerable<Sheet> Hanging(Call call)
    {
        int season = GreenTable.SeasonAt(call.Now);
        yield return new(DateOnly.FromDateTime(GreenTable.BeginOf(season)), Season, "NOTICE_SEASON_TITLE",
            () => string.Format(null, Text(call, "NOTICE_SEASON_TEXT"), Winners(call, season - 1)));
        foreach (var run in call.Account.Fair.Running)
            if (run.Begins.AddDays(Days) > call.Account.Today.Date)
                yield return new(run.Begins, (int)run.Kind, $"EVENT_TITLE_{(int)run.Kind}",
                    () =>
                        $"{Text(call, $"EVENT_DESC_{(int)run.Kind}")}\n\n{string.Format(null, Text(call, "NOTICE_UNTIL"), $"<time>{Day.Text(run.Ends.ToDateTime(default))}Z</time>")}");
    }

    static string Winners(Call call, int season) =>
        string.Join('\n', GreenTable.Of(call, season).Take(Best).Select((place, i) => $"{i + 1}. {place.Nickname} ({place.Points})"));

    static string Text(Call call, string key) => call.World.Text(key, call.Account.Language);

    /// <param name="Write">All that it says.</param>
    sealed record Sheet(DateOnly Begins, int Kind, string Title, Func<string> Write)
    {
        /// <summary>Later ones are always higher.</summary>
        public int Number => Begins.DayNumber * KindsADay + Kind;
    }
}
