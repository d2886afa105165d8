/*
 * Keeps a player's questions and shows them with their answers. CustomerWrite appends to the
 * account's list, so it stays in order of age, which the paging and the numbering rely on. State
 * and answer aren't stored by a later step: both follow from comparing call.Now with the
 * question's times.
 */
namespace Fablemarch.Server;

/// <summary>Whoever is stuck writes, and is answered within the hour.</summary>
[Answers("Game")]
static class Questions
{
    // A sign of the player's may take two letters of the text.
    const int Page = 10, Kept = 100, LongestSubject = 60 * 2, LongestText = 1000 * 2, LongestFact = 100;

    public static object CustomerList(Call call)
    {
        // Pages count from 1, newest first, and a lower number is taken as 1. With 25 questions
        // page 2 skips 10, and max_page is (25 + 9) / 10 = 3; with none it is still 1.
        var all = call.Account.Questions;
        return new
        {
            list = all.AsEnumerable().Reverse().Skip((Math.Max(1, call.Int("page")) - 1) * Page).Take(Page)
                .Select(question => new { question.seq, question.subject, wr_time = Day.Text(question.Asked), action_kind = question.StateAt(call.Now) }),
            max_page = Math.Max(1, (all.Count + Page - 1) / Page),
        };
    }

    public static object CustomerContent(Call call)
    {
        int seq = call.Int("seq");
        var question = call.Account.Questions.Find(one => one.seq == seq) ?? throw new Refusal(ErrorCode.NotThere);
        // Built in any case, but put into the list only once AnsweredAt has come.
        var answer = new { question.seq, contents = call.World.Text(question.Answer, call.Account.Language), wr_time = Day.Text(question.AnsweredAt) };
        return new
        {
            question.seq, question.subject, question.contents, nickname = call.Account.Nickname, question.kind, question.model, question.os_info,
            question.run_time,
            wr_time = Day.Text(question.Asked),
            action_kind = question.StateAt(call.Now),
            list = call.Now >= question.AnsweredAt ? new[] { answer } : [],
        };
    }

    public static object CustomerWrite(Call call)
    {
        var (asked, kind) = (call.Account.Questions, call.Int("kind"));
        var (subject, contents) = (call.Text("subject", LongestSubject), call.Text("contents", LongestText));
        if (kind < 0 || kind >= Question.Kinds || string.IsNullOrWhiteSpace(subject) || string.IsNullOrWhiteSpace(contents))
            throw new Refusal(ErrorCode.Unclear);
        // Numbered from the last question and not from the count, which stops growing once old
        // ones are dropped and would then repeat numbers.
        asked.Add(new(asked is [.., var last] ? last.seq + 1 : 1, subject, contents, kind, call.Text("model", LongestFact),
            call.Text("os_info", LongestFact), call.Text("run_time", LongestFact), call.Now));
        if (asked.Count > Kept) asked.RemoveAt(0);
        return new { };
    }
}
