/*
 * Carries the common chat: typed words, phrases, and news that Boasts has confirmed. What players
 * say goes through Tell, which keeps it and sends it to the open lines. Sayings of invented
 * players are computed for each listener by Invented; NormalConnect returns the recent ones and
 * starts Follow, which delivers the later ones by timer. Hears filters both sorts by the nicknames
 * the listener has reported.
 */
using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What everybody on this server says to everybody, among them the invented players.</summary>
[Hears(Circle.Talk, first: nameof(NormalConnect))]
static class Talk
{
    /// <summary>A phrase of which kind is for all.</summary>
    internal const int ForEverybody = 1;

    const int LongestLine = 128, MostTold = 200, Hello = 1;

    /// <summary>Whoever has said nothing for so long is greeted.</summary>
    internal static TimeSpan Greeted { get; } = TimeSpan.FromHours(1);

    public static object NormalConnect(Call call)
    {
        // Both this and the history below split at call.Now: earlier invented sayings come with
        // the answer, later ones over the line.
        Follow(call, call.Line!, call.Account.Id, call.Now);
        // Sorting comes before the cut, so that the newest 200 of both sources remain, oldest
        // first.
        var heard = Invented(call, call.Account, call.Now - Saying.Lasts, call.Now)
            .Concat(call.Accounts.Said(call.Now - Saying.Lasts).Where(one => Hears(call.Account, one)))
            .OrderBy(one => one.Time).TakeLast(MostTold).ToList();
        return new
        {
            t_h = heard.Select(Entry),
            n_h = heard.Where(one => !one.IsNews).Select(Entry),
            s_h = heard.Where(one => one.IsNews).Select(Entry),
        };
    }

    public static object? NormalChat(Call call) => Speak(call, Saying.Of.Words, Words(call));

    /// <summary>
    /// A phrase the table lacks yields 0 here and is refused like one that is not for all.
    /// </summary>
    public static object? NormalMacroChat(Call call) =>
        call.World.Phrases.GetValueOrDefault(call.Int("msg")) == ForEverybody
            ? Speak(call, Saying.Of.Phrase, call.Text("msg"))
            : throw new Refusal(ErrorCode.Unclear);

    /// <summary>Only what is true becomes news.</summary>
    public static object? SystemChat(Call call)
    {
        var kind = (Saying.Of)call.Int("kind");
        // The kind is whatever number the client sent. Words and phrases have no case in
        // Boasts.Check, so they cannot come in this way.
        string body = Boasts.Check(call, kind, Decoded(call.Text("data"))) ?? throw new Refusal(ErrorCode.Missing);
        // Nobody has typed the others: ten finds at once are no chatter.
        if (!call.Line!.MaySpeak(call.Now)) return kind == Saying.Of.Thing ? throw new Refusal(ErrorCode.TooFast) : null;
        Tell(call, new(call.Now, call.Account.Nickname, kind, body));
        return null;
    }

    public static object NormalChatReport(Call call)
    {
        // From now on Hears drops this nickname for the caller alone, in the history as well as in
        // what is sent live.
        call.Account.Today.Unheard.Add(call.Text("nickname"));
        return new { };
    }

    /// <summary>Tells everybody, now and for the next two hours. Others make news by it:
    /// <c>Talk.Tell(call, new(call.Now, nickname, Saying.Of.ShipTrade, "31"))</c></summary>
    internal static void Tell(Call call, Saying saying)
    {
        // Keeping it lets those who connect later find it through Said; sending reaches only those
        // listening now.
        call.Accounts.Keep(saying);
        Send(call, saying, call.Lines.Listeners(Circle.Talk).Where(id => Hears(call.Accounts.Get(id), saying)));
    }

    /// <summary>What somebody has typed.</summary>
    internal static string Words(Call call)
    {
        // Control characters go before the tests, so they neither count towards the length nor
        // save a blank line. 128 characters pass, 129 are refused.
        string words = new([.. Signs.Seen(call.Text("msg")).Where(sign => !char.IsControl(sign))]);
        return words.Trim() == "" || words.Length > LongestLine ? throw new Refusal(ErrorCode.Unclear) : words;
    }

    static object? Speak(Call call, Saying.Of kind, string body)
    {
        if (!call.Line!.MaySpeak(call.Now)) throw new Refusal(ErrorCode.TooFast);
        var me = call.Account;
        // This must come before Tell, or the player's own new line would be found and nobody would
        // ever be greeted. News does not count as having spoken.
        if (!call.Accounts.Said(call.Now - Greeted).Exists(one => one.Nickname == me.Nickname && !one.IsNews))
            Greet(call, call.World.People.All.Where(one => one.lang == me.Language), Tell);
        Tell(call, new(call.Now, me.Nickname, kind, body));
        return null;
    }

    /// <summary>Somebody who is awake says hello, and leaves it at that.</summary>
    internal static void Greet(Call call, IEnumerable<People.Person> people, Action<Call, Saying> tell)
    {
        // Local time, because Plays goes by the clock of the machine.
        int hour = call.Time.GetLocalNow().Hour;
        var awake = people.Where(one => one.Plays(hour)).ToArray();
        if (awake.Length == 0) return;
        var dice = new Random(call.Now.GetHashCode());
        string nickname = awake[dice.Next(awake.Length)].nickname;
        // The answer comes after 5 to 14 seconds, as the upper bound is excluded, and bears the
        // time at which it is told.
        call.After(TimeSpan.FromSeconds(dice.Next(5, 15)), later => tell(later, new(later.Now, nickname, Saying.Of.Phrase, $"{Hello}")));
    }

    /// <summary>Lets somebody hear the invented players for as long as his line is open.</summary>
    static void Follow(Call call, Line line, long id, DateTime heard)
    {
        var listener = call.Accounts.Get(id);
        // Sleeps until the next invented saying, or a day if there is none, and then looks again.
        var next = Invented(call, listener, heard, heard.AddDays(1)).FirstOrDefault()?.Time ?? heard.AddDays(1);
        call.After(next - call.Now, later =>
        {
            // A closed socket is what ends the chain; otherwise each round starts the next.
            if (line.Socket.IsClosed) return;
            // Computed anew after the wait, so a nickname reported meanwhile is left out. The
            // round covers heard to later.Now, and the next begins at later.Now, so a late timer
            // loses nothing.
            foreach (var saying in Invented(later, later.Accounts.Get(id), heard, later.Now)) Send(later, saying, [id]);
            Follow(later, line, id, later.Now);
        });
    }

    static IEnumerable<Saying> Invented(Call call, Account listener, DateTime after, DateTime until) =>
        call.World.Murmur.Between(after, until, listener.Language, call.Time.LocalTimeZone).Where(one => Hears(listener, one) && Drummers.IsTrue(call, one));

    static bool Hears(Account listener, Saying saying) => !listener.Today.Unheard.Contains(saying.Nickname);

    /// <summary>
    /// The kind decides the message name and its shape: phrases carry no time, and all that is
    /// neither words nor phrase goes out as news with its body in Base64.
    /// </summary>
    static void Send(Call call, Saying one, IEnumerable<long> to)
    {
        switch (one.Kind)
        {
            case Saying.Of.Words:
                call.Lines.Tell(Circle.Talk, nameof(NormalChat), new { nickname = one.Nickname, msg = one.Body, time = one.Seconds }, to);
                break;
            case Saying.Of.Phrase: call.Lines.Tell(Circle.Talk, nameof(NormalMacroChat), new { nickname = one.Nickname, msg = one.Body }, to); break;
            default:
                call.Lines.Tell(Circle.Talk, nameof(SystemChat),
                    new { kind = (int)one.Kind, nickname = one.Nickname, data = Encoded(one.Body), time = one.Seconds }, to);
                break;
        }
    }

    /// <summary>
    /// History entries share one shape: news fills data and leaves msg empty, the others the
    /// reverse.
    /// </summary>
    static object Entry(Saying one) =>
        new { nickname = one.Nickname, kind = (int)one.Kind, msg = one.IsNews ? "" : one.Body, data = one.IsNews ? Encoded(one.Body) : "", time = one.Seconds };

    static string Encoded(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Undoes Encoded. Bad Base64 becomes a refusal, while bytes that are not valid UTF-8 turn into
    /// replacement characters without an error.
    /// </summary>
    internal static string Decoded(string data)
    {
        try
        {
            return Encoding.UTF8.GetString(Convert.FromBase64String(data));
        }
        catch (FormatException)
        {
            throw new Refusal(ErrorCode.Unclear);
        }
    }
}
