namespace Fablemarch.Server;

/// <summary>
/// Requests to send and read questions to customer service. They are answered automatically within an hour.
/// </summary>
static class QuestionRequests
{
    const int PageSize = 10; // Number of questions that are sent at a time.
    const int MostQuestions = 100; // Number of questions of a player that are kept. The oldest are deleted.
    // Longest subject of a question, in UTF-16 code units. A visible character can take two of them.
    const int LongestSubject = 60 * 2;
    // Longest text of a question, in UTF-16 code units. A visible character can take two of them.
    const int LongestText = 1000 * 2;
    const int LongestDeviceText = 100; // Longest text about the player's device, such as its model, in characters.

    public static object CustomerList(RequestContext context)
    {
        var all = context.Account.Questions;
        return new
        {
            list = all.AsEnumerable().Reverse().Skip((Math.Max(1, context.Int("page")) - 1) * PageSize).Take(PageSize)
                .Select(question => new { question.seq, question.subject, wr_time = DailyProgress.Text(question.Asked),
                action_kind = question.StateAt(context.Now) }),
            max_page = Math.Max(1, (all.Count + PageSize - 1) / PageSize),
        };
    }

    public static object CustomerContent(RequestContext context)
    {
        int seq = context.Int("seq");
        var question = context.Account.Questions.Find(one => one.seq == seq)
            ?? throw new RequestRefusedException(ErrorCode.NotThere);
        var answer = new { question.seq, contents = context.Content.Text(question.Answer, context.Account.Language),
            wr_time = DailyProgress.Text(question.AnsweredAt) };
        return new
        {
            question.seq, question.subject, question.contents, nickname = context.Account.Nickname, question.kind,
            question.model, question.os_info,
            question.run_time,
            wr_time = DailyProgress.Text(question.Asked),
            action_kind = question.StateAt(context.Now),
            list = context.Now >= question.AnsweredAt ? new[] { answer } : [],
        };
    }

    public static object CustomerWrite(RequestContext context)
    {
        var (asked, kind) = (context.Account.Questions, context.Int("kind"));
        var subject = context.Text("subject", LongestSubject);
        var contents = context.Text("contents", LongestText);
        if (kind < 0 || kind >= Question.Kinds || string.IsNullOrWhiteSpace(subject)
            || string.IsNullOrWhiteSpace(contents))
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        asked.Add(
            new(asked is [.., var last] ? last.seq + 1 : 1, subject, contents, kind,
                context.Text("model", LongestDeviceText), context.Text("os_info", LongestDeviceText),
                context.Text("run_time", LongestDeviceText), context.Now));
        if (asked.Count > MostQuestions) asked.RemoveAt(0);
        return new { };
    }
}
