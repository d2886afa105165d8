namespace Fablemarch.Server;

/// <summary>
/// Requests to send and read questions to customer service. They are answered automatically within an hour.
/// </summary>
static class QuestionRequests
{
    const int PageSize = 10; // Number of questions that are sent at a time.
    const int MostQuestions = 100; // Number of questions of a player that are kept. The oldest are deleted.
    const int MostUnanswered = 10; // Number of a player's questions that can wait for an answer.
    // Longest subject of a question, in UTF-16 code units. A visible character can take two of them.
    const int LongestSubject = 60 * 2;
    // Longest text of a question, in UTF-16 code units. A visible character can take two of them.
    const int LongestText = 1000 * 2;
    const int LongestDeviceText = 100; // Longest text about the player's device, such as its model, in characters.

    public static object CustomerList(RequestContext context)
    {
        var (questions, id) = (context.Accounts.Questions, context.Account.Id);
        int skipped = (Math.Clamp(context.Int("page"), 1, MostQuestions) - 1) * PageSize;
        var list = questions.Newest(id, PageSize, skipped).Select(question => new
        {
            question.seq, question.subject, wr_time = MessageTime.Write(question.Asked),
            action_kind = question.StateAt(context.Now),
        });
        int pages = (questions.Count(id) + PageSize - 1) / PageSize;
        return new { list, max_page = Math.Max(1, pages) };
    }

    public static object CustomerContent(RequestContext context)
    {
        int seq = context.Int("seq");
        var question = context.Accounts.Questions.Find(context.Account.Id, seq)
            ?? throw new RequestRefusedException(ErrorCode.NotThere);
        var answer = new { question.seq, contents = context.Content.Text(question.Answer, context.Account.Language),
            wr_time = MessageTime.Write(question.AnsweredAt) };
        return new
        {
            question.seq, question.subject, question.contents, nickname = context.Account.Nickname, question.kind,
            question.model, question.os_info,
            question.run_time,
            wr_time = MessageTime.Write(question.Asked),
            action_kind = question.StateAt(context.Now),
            list = context.Now >= question.AnsweredAt ? new[] { answer } : [],
        };
    }

    public static object CustomerWrite(RequestContext context)
    {
        var (questions, id) = (context.Accounts.Questions, context.Account.Id);
        int kind = context.Int("kind");
        string subject = context.Text("subject", LongestSubject), contents = context.Text("contents", LongestText);
        if (kind < 0 || kind >= Question.Kinds || string.IsNullOrWhiteSpace(subject)
            || string.IsNullOrWhiteSpace(contents))
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        var latest = questions.Newest(id, MostUnanswered);
        if (latest.Count == MostUnanswered && latest.TrueForAll(IsOpen))
            throw new RequestRefusedException(ErrorCode.TooFast);
        questions.Add(id,
            new(latest is [var last, ..] ? last.seq + 1 : 1, subject, contents, kind,
                context.Text("model", LongestDeviceText), context.Text("os_info", LongestDeviceText),
                context.Text("run_time", LongestDeviceText), context.Now));
        foreach (var old in questions.Newest(id, 1, skip: MostQuestions)) questions.Remove(id, old);
        return new { };

        // A question from the future was asked while the server's clock was wrong.
        bool IsOpen(Question question) => question.Asked <= context.Now && context.Now < question.AnsweredAt;
    }
}
