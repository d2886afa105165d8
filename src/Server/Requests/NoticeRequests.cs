using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests for notices: recently started events that are still running, and the winners of the previous League season.
/// </summary>
static class NoticeRequests
{
    const int DaysShown = 14; // Number of days for which the notice about an event is shown.
    // The ID of a notice is its day, multiplied by this, plus its kind. So there can be so many notices a day.
    const int KindsADay = 100;
    // Kind of the notice about a new season. Notices about events have the number of the event.
    const int KindSeason = 99;
    const int BestPlayers = 3; // Number of players whom the notice about a season names.

    public static object NoticeList(RequestContext context)
    {
        var notices = GetNotices(context).OrderByDescending(notice => notice.Number).ToArray();
        return new
        {
            numbers = notices.Select(notice => notice.Number),
            titles = notices.Select(notice => Text(context, notice.Title)),
            date = notices.Select(notice => MessageTime.Write(notice.Begins)),
            m_c = context.LetterCount,
        };
    }

    internal static object LetterCount(RequestContext context) => new { m_c = context.LetterCount };

    public static object NoticeContent(RequestContext context)
    {
        int number = context.Int("number");
        // In this request, the code means that the notice doesn't exist.
        var entry = GetNotices(context).FirstOrDefault(entry => entry.Number == number)
            ?? throw new RequestRefusedException(ErrorCode.NoAccount);
        return new { content = entry.Write() };
    }

    static IEnumerable<NoticeEntry> GetNotices(RequestContext context)
    {
        int season = LeagueRanking.SeasonAt(context.Now);
        yield return new(DateOnly.FromDateTime(LeagueRanking.BeginOf(season)), KindSeason, "NOTICE_SEASON_TITLE",
            () => string.Format(null, Text(context, "NOTICE_SEASON_TEXT"), Winners(context, season - 1)));
        foreach (var run in context.Account.Events.Running)
            if (run.Begins.AddDays(DaysShown) > context.Account.Today.Date)
                yield return new(run.Begins, (int)run.Kind, $"EVENT_TITLE_{(int)run.Kind}", () => Describe(run));

        string Describe(ScheduledEvent run)
        {
            string until = string.Format(null, Text(context, "NOTICE_UNTIL"), $"<time>{MessageTime.Write(run.Ends)}Z</time>");
            return $"{Text(context, $"EVENT_DESC_{(int)run.Kind}")}\n\n{until}";
        }
    }

    static string Winners(RequestContext context, int season)
    {
        Ranking.Place[] best = [.. LeagueRanking.GetRanking(context, season).Take(BestPlayers)];
        return string.Join('\n',
            best.Zip(LeagueRanking.RanksOf(best), (place, rank) => $"{rank}. {place.Nickname} ({place.Points})"));
    }

    static string Text(RequestContext context, string key) => context.Content.Text(key, context.Account.Language);

    /// <summary>A notice.</summary>
    /// <param name="Write">Creates the text of the notice.</param>
    sealed record NoticeEntry(DateOnly Begins, int Kind, string Title, Func<string> Write)
    {
        /// <summary>ID of the notice. Later notices have higher ones.</summary>
        public int Number => Begins.DayNumber * KindsADay + Kind;
    }
}
