/*
 * Reads, writes and rates notes for both FiveNotes and Notes. Two sources are joined: the store of
 * players' notes and the Margins of the invented ones, and votes on either are asked of the store.
 * Read gathers notes with their votes, Sorted puts them in order, and Shown makes the answer for
 * the client. Find picks the source by the note's number, and the other requests build on it.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How notes are read, written and received, whether they are about a hero or about a five.</summary>
static class NotePages
{
    /// <summary>
    /// Pages caps the page number so that (page - 1) * APage stays far within an int. Against is
    /// the highest vote that Recommend accepts.
    /// </summary>
    const int APage = 10, Pages = 100_000, Against = 2;

    /// <summary>So long lies between two notes of one player about the same sort.</summary>
    static readonly TimeSpan pause = TimeSpan.FromDays(1);

    /// <summary>The orders in which a list and one's own notes can be had.</summary>
    public enum Order { Best, Newest, Worst }

    /// <summary>
    /// The caller's own note is taken out before sorting and sent as mine, so it takes up no place
    /// on a page. Page 2 skips the first 10 of what remains.
    /// </summary>
    public static object List(Call call, string about)
    {
        var all = Read(call, about);
        int mine = all.FindIndex(one => one.Note.Writer == call.Account.Id), page = Math.Clamp(call.Int("page"), 1, Pages);
        var own = mine < 0 ? default : all[mine];
        if (mine >= 0) all.RemoveAt(mine);
        var sorted = Sorted(all, call.Int("sort") == 1 ? Order.Newest : Order.Best);
        return new { list = sorted.Skip((page - 1) * APage).Take(APage).Select(one => Shown(call, one)), mine = mine < 0 ? null : Shown(call, own) };
    }

    /// <summary>The one to learn from; empty when there is none.</summary>
    public static object Top(Call call, string about)
    {
        var best = Sorted(Read(call, about), Order.Best).FirstOrDefault();
        // The list holds tuples, so with no notes FirstOrDefault gives one whose Note is null.
        return best.Note == null ? new { nickname = "", msg = "" } : new { nickname = Writer(call, best.Note).Name, msg = best.Note.Text };
    }

    /// <param name="last">When he wrote about such before.</param>
    /// <returns>The number of the new note.</returns>
    public static object Write(Call call, Note note, ref DateTime last)
    {
        // The length is measured after cleaning and trimming, so blanks at the ends don't count
        // towards the shortest text.
        string text = string.Concat(Signs.Seen(call.Text("msg")).Select(letter => char.IsControl(letter) ? ' ' : letter)).Trim();
        if (text.Length is < NoteLimits.Shortest or > NoteLimits.Longest) throw new Refusal(ErrorCode.Unclear);
        // While the STRATEGY event runs, a note about a single hero may be about one who isn't
        // grown yet; for a five the limit holds regardless.
        bool isInvited = !note.IsFive && call.Account.Fair.Runs(EVENT_KIND.STRATEGY);
        if (!isInvited && note.Heroes.Any(hero => hero.r < NoteLimits.Grown || hero.t < NoteLimits.Grown)) throw new Refusal(ErrorCode.Locked);
        // Written at 10:00, the next is possible from 10:00 the day after. This comes after the
        // other checks, and last is only set below it, so a refused note doesn't cost the player
        // his day.
        if (call.Now < last + pause) throw new Refusal(ErrorCode.WrittenToday, new { wrtime = Day.Seconds(last) });
        last = call.Now;
        // The heroes are stored as they are now, without skin, spray and s; the copies leave the
        // player's own heroes untouched.
        return new { seq = call.Accounts.Notes.Write(note with { Text = text,
            Heroes = [.. note.Heroes.Select(hero => hero with { skin = 0, spray = 0, s = 0 })] }) };
    }

    public static object Delete(Call call)
    {
        var note = Find(call);
        if (note.Writer != call.Account.Id) throw new Refusal(ErrorCode.NotThere);
        call.Accounts.Notes.Delete(note);
        return new { };
    }

    public static object Recommend(Call call)
    {
        var (note, vote) = (Find(call), call.Int("recommend"));
        // Votes run from 0 to Against, and nobody votes on his own note.
        if (vote is < 0 or > Against || note.Writer == call.Account.Id) throw new Refusal(ErrorCode.Unclear);
        call.Accounts.Notes.Vote(note, call.Account.Id, vote, call.Now);
        return new { };
    }

    /// <summary>
    /// A number that belongs to the other sort of note is answered as if there were none.
    /// </summary>
    public static object Info(Call call, bool isFive) =>
        Find(call) is var note && note.IsFive == isFive
            ? Shown(call, (note, call.Accounts.Notes.VotesOn(note, call.Account.Id)))
            : throw new Refusal(ErrorCode.NotThere);

    /// <summary>All on the first page: no other is asked for.</summary>
    public static object Mine(Call call, bool isFive)
    {
        // The numbers mean something else here than in List, where 1 is newest and the rest best.
        var order = call.Int("sort") switch { 1 => Order.Best, 2 => Order.Worst, _ => Order.Newest };
        var mine = call.Accounts.Notes.Of(call.Account.Id).Where(note => note.IsFive == isFive)
            .Select(note => (note, call.Accounts.Notes.VotesOn(note, call.Account.Id)));
        return new { list = call.Int("page") > 1 ? [] : Sorted([.. mine], order).Select(one => Shown(call, one)) };
    }

    /// <summary>How others like what is written about these.</summary>
    public static int Votes(Call call, string about) => Read(call, about).Sum(one => one.Votes.Up);

    /// <summary>
    /// Numbers above NoteStore.Before belong to players' notes, the rest to the Margins. Both ways
    /// end in a refusal and not in null.
    /// </summary>
    static Note Find(Call call) => call.Int("seq") is var seq && seq > NoteStore.Before ? call.Accounts.Notes.Find(seq) ?? throw new Refusal(ErrorCode.NotThere)
        : call.World.Margins.Find(seq, call.Now) ?? throw new Refusal(ErrorCode.NotThere);

    static List<(Note Note, NoteStore.Votes Votes)> Read(Call call, string about) =>
        [.. call.Accounts.Notes.About(about).Concat(call.World.Margins.About(about, call.Now))
            .Select(note => (note, call.Accounts.Notes.VotesOn(note, call.Account.Id)))];

    /// <summary>
    /// For Best, 12 up and 5 down (7) comes before 8 up and 2 down (6). Newest gives each note the
    /// same key, so that the time alone decides; in the other orders it settles ties.
    /// </summary>
    static IEnumerable<(Note Note, NoteStore.Votes Votes)> Sorted(List<(Note Note, NoteStore.Votes Votes)> notes, Order order) =>
        notes.OrderByDescending(one => order switch { Order.Best => one.Votes.Up - one.Votes.Down, Order.Worst => one.Votes.Down, _ => 0 })
            .ThenByDescending(one => one.Note.Time);

    static (string Name, string Company, int Banner) Writer(Call call, Note note)
    {
        string company = Companies.Of(call, note.Writer)?.Name ?? "";
        // Invented writers have negative numbers and no account, so their name and banner come
        // from People.
        if (note.Writer < 0 && call.World.People.Row(note.Writer) is { } person) return (person.nickname, company, person.banner);
        var account = call.Accounts.Get(note.Writer);
        return (account.Nickname, company, account.Banner);
    }

    /// <summary>
    /// The client gets one hero as an object but five as an array, hence the cast. Heroes must not
    /// be empty, since the first one is named by itself.
    /// </summary>
    static object Shown(Call call, (Note Note, NoteStore.Votes Votes) one)
    {
        var ((like, unlike, recommend), note) = (one.Votes, one.Note);
        var (nickname, company, banner) = Writer(call, note);
        return new
        {
            seq = note.Seq, msg = note.Text, nickname, like, unlike, recommend, banner,
            clan_name = company,
            wrtime = Day.Text(note.Time),
            hero_id = note.Heroes[0].id,
            line_up = string.Join(',', note.Heroes.Select(hero => hero.id)),
            formation = note.Formation,
            chain_attack = note.Chain,
            hero_info = note.IsFive ? (object)note.Heroes : note.Heroes[0],
        };
    }
}
