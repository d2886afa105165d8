using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Handles messages of the chat that all players on this server share with the bots.</summary>
static class ChatMessages
{
    /// <summary>Number of the kind of predefined phrases that can be used in every chat.</summary>
    internal const int ForEverybody = 1;

    const int MostHistoryLines = 200; // Number of earlier messages that a player gets when he opens the chat.
    const int GreetingPhrase = 1; // ID of the predefined phrase with which bots greet.

    /// <summary>Maximum number of players that one player can mute in a day.</summary>
    internal const int MostUnheard = 50;

    /// <summary>Time without a line after which a bot greets a player who writes again.</summary>
    internal static TimeSpan GreetAfter { get; } = TimeSpan.FromHours(1);

    /// <summary>Shortest time between two greetings by bots.</summary>
    static TimeSpan GreetingPause { get; } = TimeSpan.FromMinutes(1);

    public static object NormalConnect(RequestContext context)
    {
        ScheduleBotLines(context, context.Connection!, context.Account.Id, context.Now);
        var since = context.Now - ChatEntry.Lasts;
        var byBots = GetBotLines(context, context.Account, since, context.Now);
        var byPlayers = context.Accounts.Chat.GetLatest(since, MostHistoryLines, context.Account.Today.Unheard);
        var latest = byBots.Concat(byPlayers).OrderBy(one => one.Time).TakeLast(MostHistoryLines).ToList();
        return new
        {
            t_h = latest.Select(Describe),
            n_h = latest.Where(one => !one.IsNews).Select(Describe),
            s_h = latest.Where(one => one.IsNews).Select(Describe),
        };
    }

    public static object? NormalChat(RequestContext context) =>
        AddLine(context, ChatEntry.ChatEntryKind.Words, ReadText(context));

    public static object? NormalMacroChat(RequestContext context) =>
        context.Content.Phrases.GetValueOrDefault(context.Int("msg")) == ForEverybody
            ? AddLine(context, ChatEntry.ChatEntryKind.Phrase, context.Text("msg"))
            : throw new RequestRefusedException(ErrorCode.Unclear);

    /// <summary>
    /// Publishes what a player shares in the chat, such as a rare item or a hero's new rank, if the server can confirm
    /// it.
    /// </summary>
    public static object? SystemChat(RequestContext context)
    {
        var kind = (ChatEntry.ChatEntryKind)context.Int("kind");
        string body = ShareValidator.Check(context, kind, Decode(context.Text("data")))
            ?? throw new RequestRefusedException(ErrorCode.Missing);
        // The game sends the other kinds by itself. Ten finds at once are no spam.
        if (!context.Connection!.TryCountMessage(context.Now))
            return kind == ChatEntry.ChatEntryKind.Thing ? throw new RequestRefusedException(ErrorCode.TooFast) : null;
        SendToAll(context, new(context.Now, context.Account.Nickname, kind, body));
        return null;
    }

    /// <summary>
    /// Hides what a player says in any chat from the sender for the rest of the day, and reports the line, which may be
    /// one of the sender's clan, to the operator of the server.
    /// </summary>
    public static object NormalChatReport(RequestContext context)
    {
        var unheard = context.Account.Today.Unheard;
        // As the name is written in the chat: the request may use other capital letters.
        string nickname = context.Find(context.Text("nickname"))?.Nickname
            ?? throw new RequestRefusedException(ErrorCode.NobodyFound);
        if (unheard.Count == MostUnheard) throw new RequestRefusedException(ErrorCode.TooFast);
        int time = context.Int("time");
        if (unheard.Add(nickname) && GetReported(context, nickname, time) is { Length: > 0 } lines)
            context.Report($"reports what {nickname} has written in the chat: {string.Join(" / ", lines)}");
        return new { nickname };
    }

    /// <summary>
    /// Lines that a player has written within a second, in the chat of all players or that of the clan. A report names
    /// only the second.
    /// </summary>
    static string[] GetReported(RequestContext context, string nickname, int time)
    {
        var second = DateTime.UnixEpoch.AddSeconds(time);
        var (after, before) = (second.AddTicks(-1), second.AddSeconds(1));
        var entries = context.Accounts.Chat.GetBetween(after, before);
        if (Clans.FindByMember(context, context.Account.Id) is { } clan)
            entries.AddRange(context.Accounts.Chat.GetBetween(after, before, clan.Id));
        var reported = entries.Where(one => (one.Nickname, one.Kind) == (nickname, ChatEntry.ChatEntryKind.Words));
        return [.. reported.Select(one => one.Body)];
    }

    /// <summary>
    /// Sends an entry to all players in the chat, and keeps it for those who connect later:
    /// <c>ChatMessages.SendToAll(context, new(context.Now, nickname, ChatEntry.ChatEntryKind.ShipTrade, "31"))</c>
    /// </summary>
    internal static void SendToAll(RequestContext context, ChatEntry entry)
    {
        context.Accounts.Chat.Add(entry);
        Send(context, entry,
            context.Accounts.Summaries.WithoutThoseWhoMuted(entry.Nickname,
                context.Connections.GetAccounts(ChannelKind.Talk)));
    }

    /// <summary>The text that a player has typed, see <see cref="PlayerTexts.Clean"/>.</summary>
    internal static string ReadText(RequestContext context)
    {
        string words = context.Content.PlayerTexts.Clean(context.Text("msg"));
        return words.Trim() == "" || words.Length > PlayerLimits.LongestChatLine
            ? throw new RequestRefusedException(ErrorCode.Unclear)
            : words;
    }

    static object? AddLine(RequestContext context, ChatEntry.ChatEntryKind kind, string body)
    {
        if (!context.Connection!.TryCountMessage(context.Now)) throw new RequestRefusedException(ErrorCode.TooFast);
        var me = context.Account;
        if (!context.Accounts.Chat.HasWritten(me.Nickname, context.Now - GreetAfter))
            Greet(context, context.Content.Bots.All.Where(one => one.lang == me.Language), SendToAll);
        SendToAll(context, new(context.Now, me.Nickname, kind, body));
        return null;
    }

    /// <summary>
    /// Lets one of the bots that play at this hour greet the player a few seconds later. Players who begin to write at
    /// the same time get one greeting, because all greetings have the same words.
    /// </summary>
    /// <param name="clan">ID of the clan whose chat it is; 0 for the chat of all players.</param>
    internal static void Greet(RequestContext context, IEnumerable<Bots.Bot> people,
        Action<RequestContext, ChatEntry> tell, long clan = 0)
    {
        int hour = context.Time.GetLocalNow().Hour;
        var awake = people.Where(one => one.IsOnline(hour)).ToArray();
        if (awake.Length == 0) return;
        string nickname = awake[context.Dice.Next(awake.Length)].nickname;
        context.Schedule(TimeSpan.FromSeconds(context.Dice.Next(5, 15)), later =>
        {
            var greeting = new ChatEntry(later.Now, nickname, ChatEntry.ChatEntryKind.Phrase, $"{GreetingPhrase}");
            var greetings = later.Accounts.Chat.GetSince(later.Now - GreetingPause, clan)
                .Where(one => (one.Kind, one.Body) == (greeting.Kind, greeting.Body));
            bool isGreeted = greetings.Any(one => later.Content.Bots.All.Any(bot => bot.nickname == one.Nickname));
            if (!isGreeted) tell(later, greeting);
        });
    }

    /// <summary>Sends the bots' chat lines to a player until the connection is closed.</summary>
    static void ScheduleBotLines(RequestContext context, ClientConnection connection, long id, DateTime heard)
    {
        if (context.Accounts.Read(id) is not { } listener) return;
        var next = GetBotLines(context, listener, heard, heard.AddDays(1)).FirstOrDefault()?.Time ?? heard.AddDays(1);
        connection.Timer = context.Schedule(next - context.Now, later =>
        {
            if (connection.Socket.IsClosed || later.Accounts.Read(id) is not { } current) return;
            // If the clock was corrected meanwhile, the last line may be years old. Only those of the history are sent.
            var history = later.Now - ChatEntry.Lasts;
            foreach (var entry in GetBotLines(later, current, heard > history ? heard : history, later.Now))
                Send(later, entry, [id]);
            ScheduleBotLines(later, connection, id, later.Now);
        });
    }

    static IEnumerable<ChatEntry> GetBotLines(RequestContext context, Account listener, DateTime after,
        DateTime until) =>
        context.Content.BotChat.Between(after, until, listener.Language, context.Time.LocalTimeZone)
        .Where(one => IsShownTo(listener, one) && WeeklyRewardNews.IsTrue(context, one));

    /// <summary>Whether a player hasn't muted the writer of an entry.</summary>
    internal static bool IsShownTo(Account listener, ChatEntry entry) =>
        !listener.Today.Unheard.Contains(entry.Nickname);

    static void Send(RequestContext context, ChatEntry one, IEnumerable<long> to)
    {
        if (one.IsNews)
            context.Connections.Send(ChannelKind.Talk, nameof(SystemChat),
                new { kind = (int)one.Kind, nickname = one.Nickname, data = Encode(one.Body), time = one.Seconds },
                to);
        else
            context.Connections.Send(ChannelKind.Talk,
                one.Kind == ChatEntry.ChatEntryKind.Words ? nameof(NormalChat) : nameof(NormalMacroChat),
                new { nickname = one.Nickname, msg = one.Body, time = one.Seconds }, to);
    }

    static object Describe(ChatEntry one) => new
    {
        nickname = one.Nickname, kind = (int)one.Kind, msg = one.IsNews ? "" : one.Body,
        data = one.IsNews ? Encode(one.Body) : "", time = one.Seconds,
    };

    static string Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    internal static string Decode(string data)
    {
        try
        {
            return Encoding.UTF8.GetString(Convert.FromBase64String(data));
        }
        catch (FormatException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
    }
}
