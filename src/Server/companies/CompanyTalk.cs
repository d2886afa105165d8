/*
 * Carries a member's words, phrases and finds to the listeners of his company and keeps them for
 * whoever connects later. Words and phrases pass through Speak, finds through a check of their
 * own, and both end in Tell, which stores a saying before Send picks the message for its kind.
 * Open hands back the stored sayings together with news and the finds of invented members. Those
 * finds are not stored here but worked out again from Murmur for a span of time, and Follow sends
 * new ones by a timer that sets itself again.
 */
using System.Text;

namespace Fablemarch.Server;

/// <summary>What members say to each other, and what they have found.</summary>
[Hears(Circle.Company, first: nameof(CompanyLine.Connect))]
static class CompanyTalk
{
    const int ForCompanies = 2;

    public static object? ClanChat(Call call) => Speak(call, Saying.Of.Words, Talk.Words(call));

    public static object? ClanMacroChat(Call call) =>
        call.World.Phrases.GetValueOrDefault(call.Int("msg")) is Talk.ForEverybody or ForCompanies
            ? Speak(call, Saying.Of.Phrase, call.Text("msg"))
            : throw new Refusal(ErrorCode.Unclear);

    /// <summary>A find, if it is true. Everything else the server tells by itself.</summary>
    public static object? ClanEventChat(Call call)
    {
        string body = Boasts.Check(call, Saying.Of.Find, Talk.Decoded(call.Text("data"))) ?? throw new Refusal(ErrorCode.Missing);
        // A find that comes too soon is dropped without an error, while Speak refuses words that
        // do.
        if (call.Line!.MaySpeak(call.Now)) Tell(call, Companies.Mine(call), new(call.Now, call.Account.Nickname, Saying.Of.Find, body));
        return null;
    }

    /// <summary>Lets a member hear the invented ones from now on.</summary>
    /// <returns>What he has missed.</returns>
    internal static IEnumerable<object> Open(Call call, Company company)
    {
        // Following starts at the same moment at which the history below ends, so that the two
        // join up.
        Follow(call, call.Line!, call.Now);
        var since = call.Now - Saying.Lasts;
        return call.Accounts.Said(since, company.Id).Concat(Finds(call, company, since, call.Now)).Select(one => (one.Time, Entry: Entry(one)))
            .Concat(company.News.Where(one => one.Time > since)
                .Select(one => (one.Time, Entry: Entry(new(one.Time, company.Name, Saying.Of.Find, CompanyLine.About(one))))))
            .OrderBy(one => one.Time).Select(one => one.Entry);
    }

    static object? Speak(Call call, Saying.Of kind, string body)
    {
        if (!call.Line!.MaySpeak(call.Now)) throw new Refusal(ErrorCode.TooFast);
        var (company, me) = (Companies.Mine(call), call.Account.Nickname);
        // This has to look before Tell keeps the new saying, or it would find that one and nobody
        // would be greeted.
        if (!call.Accounts.Said(call.Now - Talk.Greeted, company.Id).Exists(one => one.Nickname == me && !one.IsNews))
            Talk.Greet(call, company.Members.Select(one => call.World.People.Row(one.Id)).OfType<People.Person>(), (later, hello) =>
            {
                // The greeting comes later, so the company is looked up again by its number; if it
                // is gone, the greeting is dropped.
                if (later.Accounts.Companies.All.FirstOrDefault(one => one.Id == company.Id) is { } still) Tell(later, still, hello);
            });
        Tell(call, company, new(call.Now, me, kind, body));
        return null;
    }

    static void Tell(Call call, Company company, Saying saying)
    {
        call.Accounts.Keep(saying, company.Id);
        Send(call, saying, CompanyLine.Listeners(call, company));
    }

    static void Send(Call call, Saying one, IEnumerable<long> to)
    {
        switch (one.Kind)
        {
            case Saying.Of.Words: call.Lines.Tell(Circle.Company, nameof(ClanChat), new { nickname = one.Nickname, msg = one.Body }, to); break;
            case Saying.Of.Phrase: call.Lines.Tell(Circle.Company, nameof(ClanMacroChat), new { nickname = one.Nickname, msg = one.Body }, to); break;
            default: CompanyLine.Send(call, one.Nickname, one.Body, to); break;
        }
    }

    /// <summary>Tells what invented members find for as long as his line is open.</summary>
    static void Follow(Call call, Line line, DateTime heard)
    {
        if (Companies.Of(call, line.Account) is not { } company) return;
        // Wakes at the next find, or after a day if none comes by then, just to look again.
        var next = Finds(call, company, heard, heard.AddDays(1)).FirstOrDefault()?.Time ?? heard.AddDays(1);
        call.After(next - call.Now, later =>
        {
            if (line.Socket.IsClosed || Companies.Of(later, line.Account) is not { } now) return;
            // Covers the whole time since the last look, so a timer that runs late still sends
            // what came meanwhile.
            foreach (var find in Finds(later, now, heard, later.Now)) Send(later, find, [line.Account]);
            Follow(later, line, later.Now);
        });
    }

    /// <summary>Those that everybody hears of, too.</summary>
    static IEnumerable<Saying> Finds(Call call, Company company, DateTime after, DateTime until)
    {
        var members = company.Members.Select(one => call.World.People.Row(one.Id)?.nickname).ToHashSet();
        return call.World.Murmur.Between(after, until, company.Language, call.Time.LocalTimeZone)
            .Where(one => one.Kind == Saying.Of.Find && members.Contains(one.Nickname));
    }

    /// <summary>
    /// News travels as Base64 of its UTF-8 text in data, with msg empty; everything else stands
    /// plainly in msg. As news, "Hi" gives the data "SGk=".
    /// </summary>
    static object Entry(Saying one) => new
    {
        kind = (int)one.Kind, nickname = one.Nickname, msg = one.IsNews ? "" : one.Body,
        data = one.IsNews ? Convert.ToBase64String(Encoding.UTF8.GetBytes(one.Body)) : "", time = one.Seconds,
    };
}
