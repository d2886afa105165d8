using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What everybody writes about heroes, and how others receive it.</summary>
[Answers("Game")]
static class Notes
{
    const int APage = 10, Pages = 100_000, Shortest = 4, Longest = 128, Grown = 50, ByDate = 1, Against = 2;

    /// <summary>So long lies between two notes of one player.</summary>
    static readonly TimeSpan pause = TimeSpan.FromDays(1);

    public static object AnalyticsHeroReviewList(Call call)
    {
        var all = Read(call, call.Int("hero_id"));
        int mine = all.FindIndex(one => one.Note.Writer == call.Account.Id), page = Math.Clamp(call.Int("page"), 1, Pages);
        var own = mine < 0 ? default : all[mine];
        if (mine >= 0) all.RemoveAt(mine);
        var sorted = call.Int("sort") == ByDate ? all.OrderByDescending(one => one.Note.Time) : Best(all);
        return new { list = sorted.Skip((page - 1) * APage).Take(APage).Select(one => Shown(call, one)), mine = mine < 0 ? null : Shown(call, own) };
    }

    /// <summary>The one to learn from; empty when there is none.</summary>
    public static object AnalyticsHeroTopRecommend(Call call)
    {
        var best = Best(Read(call, call.Int("hero_id"))).FirstOrDefault();
        return best.Note == null ? new { nickname = "", msg = "" } : new { nickname = Writer(call, best.Note).Name, msg = best.Note.Text };
    }

    public static object AnalyticsHeroReview(Call call)
    {
        var (account, hero) = (call.Account, call.Int("hero_id"));
        string text = string.Concat(call.Text("msg").Select(letter => char.IsControl(letter) ? ' ' : letter)).Trim();
        if (text.Length is < Shortest or > Longest) throw new Refusal(ErrorCode.Unclear);
        var his = account.Heroes.Find(one => one.id == hero) ?? throw new Refusal(ErrorCode.HeroNotHere);
        if (his.r < Grown || his.t < Grown) throw new Refusal(ErrorCode.Locked);
        if (call.Now < account.WroteOfHero + pause) throw new Refusal(ErrorCode.WrittenToday, new { wrtime = (account.WroteOfHero - DateTime.UnixEpoch).TotalSeconds });
        account.WroteOfHero = call.Now;
        return new { seq = call.Accounts.Notes.Write(account.Id, hero, call.Now, text, his with { skin = 0, spray = 0, s = 0 }) };
    }

    public static object AnalyticsHeroReviewDelete(Call call)
    {
        var note = Find(call);
        if (note.Writer != call.Account.Id) throw new Refusal(ErrorCode.NotThere);
        call.Accounts.Notes.Delete(note);
        return new { };
    }

    public static object AnalyticsHeroReviewRecommend(Call call)
    {
        var (note, vote) = (Find(call), call.Int("recommend"));
        if (vote is < 0 or > Against || note.Writer == call.Account.Id) throw new Refusal(ErrorCode.Unclear);
        call.Accounts.Notes.Vote(note, call.Account.Id, vote, call.Now);
        return new { };
    }

    static Note Find(Call call) => call.Int("seq") is var seq && seq > NoteStore.Before ? call.Accounts.Notes.Find(seq) ?? throw new Refusal(ErrorCode.NotThere)
        : call.World.Margins.Find(seq, call.Now) ?? throw new Refusal(ErrorCode.NotThere);

    static List<(Note Note, NoteStore.Votes Votes)> Read(Call call, int hero) =>
        [.. call.Accounts.Notes.About(hero).Concat(call.World.Margins.About(hero, call.Now)).Select(note => (note, call.Accounts.Notes.VotesOn(note, call.Account.Id)))];

    static IEnumerable<(Note Note, NoteStore.Votes Votes)> Best(List<(Note Note, NoteStore.Votes Votes)> notes) =>
        notes.OrderByDescending(one => one.Votes.Up - one.Votes.Down).ThenByDescending(one => one.Note.Time);

    static (string Name, string Company, int Banner) Writer(Call call, Note note)
    {
        string company = Companies.Of(call, note.Writer)?.Name ?? "";
        if (note.Writer < 0 && call.World.People.All.First(one => one.id == -note.Writer) is var person) return (person.nickname, company, person.banner);
        var account = call.Accounts.Get(note.Writer);
        return (account.Nickname, company, account.Banner);
    }

    static object Shown(Call call, (Note Note, NoteStore.Votes Votes) one)
    {
        var ((seq, _, time, msg, heroes, _, _), (like, unlike, recommend)) = one;
        var (nickname, company, banner) = Writer(call, one.Note);
        return new
        {
            seq, nickname, msg, like, unlike, recommend, banner,
            clan_name = company,
            wrtime = time.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture),
            hero_info = heroes[0],
        };
    }
}
