using System.Text;

namespace Fablemarch.Server;

/// <summary>
/// Handles messages of the clan's chat: texts, predefined phrases, and rare rewards that members share.
/// </summary>
static class ClanChatMessages
{
    const int ForClans = 2; // Value of the column "kind" for phrases that can only be used in the chat of a clan.

    public static object? ClanChat(RequestContext context) =>
        AddLine(context, ChatEntry.ChatEntryKind.Words, ChatMessages.ReadText(context));

    public static object? ClanMacroChat(RequestContext context) =>
        context.Content.Phrases.GetValueOrDefault(context.Int("msg")) is ChatMessages.ForEverybody or ForClans
            ? AddLine(context, ChatEntry.ChatEntryKind.Phrase, context.Text("msg"))
            : throw new RequestRefusedException(ErrorCode.Unclear);

    /// <summary>
    /// Shares a rare reward that the player has found, if the server can confirm it. All other news are created by the
    /// server itself.
    /// </summary>
    public static object? ClanEventChat(RequestContext context)
    {
        string body = ShareValidator.Check(context, ChatEntry.ChatEntryKind.Find,
            ChatMessages.Decode(context.Text("data"))) ?? throw new RequestRefusedException(ErrorCode.Missing);
        if (context.Connection!.TryCountMessage(context.Now))
            SendToClan(context, Clans.OwnClan(context),
                new(context.Now, context.Account.Nickname, ChatEntry.ChatEntryKind.Find, body));
        return null;
    }

    /// <summary>Starts to send a member the news about rare rewards that the clan's bots find.</summary>
    /// <returns>Recent entries of the chat and the clan's news, oldest first.</returns>
    internal static IEnumerable<object> Open(RequestContext context, Clan clan)
    {
        ScheduleBotFinds(context, context.Connection!, context.Now);
        var since = context.Now - ChatEntry.Lasts;
        var finds = GetBotFinds(context, clan, since, context.Now);
        var entries = context.Accounts.Chat.GetSince(since, clan.Id).Concat(finds)
            .Where(entry => ChatMessages.IsShownTo(context.Account, entry));
        var news = clan.News.Where(news => news.Time > since).Select(news =>
            new ChatEntry(news.Time, clan.Name, ChatEntry.ChatEntryKind.Find, ClanChannel.WriteNews(news)));
        return entries.Concat(news).OrderBy(entry => entry.Time).Select(Describe);
    }

    static object? AddLine(RequestContext context, ChatEntry.ChatEntryKind kind, string body)
    {
        if (!context.Connection!.TryCountMessage(context.Now)) throw new RequestRefusedException(ErrorCode.TooFast);
        var (clan, me) = (Clans.OwnClan(context), context.Account.Nickname);
        if (!context.Accounts.Chat.HasWritten(me, context.Now - ChatMessages.GreetAfter, clan.Id))
            ChatMessages.Greet(context, clan.GetBots(context.Content), SendGreeting, clan.Id);
        SendToClan(context, clan, new(context.Now, me, kind, body));
        return null;

        void SendGreeting(RequestContext later, ChatEntry greeting)
        {
            // The clan may have been dissolved meanwhile.
            if (later.Accounts.Clans.Find(one => one.Id == clan.Id) is { } current)
                SendToClan(later, current, greeting);
        }
    }

    static void SendToClan(RequestContext context, Clan clan, ChatEntry entry)
    {
        context.Accounts.Chat.Add(entry, clan.Id);
        var members = ClanChannel.GetConnectedMembers(context, clan);
        Send(context, entry, context.Accounts.Summaries.WithoutThoseWhoMuted(entry.Nickname, members));
    }

    static void Send(RequestContext context, ChatEntry one, IEnumerable<long> to)
    {
        if (one.IsNews) ClanChannel.Send(context, one.Nickname, one.Body, to);
        else
            context.Connections.Send(ChannelKind.Clan,
                one.Kind == ChatEntry.ChatEntryKind.Words ? nameof(ClanChat) : nameof(ClanMacroChat),
                new { nickname = one.Nickname, msg = one.Body, time = one.Seconds }, to);
    }

    /// <summary>Sends the news about rare rewards of the clan's bots to a connection until it is closed.</summary>
    static void ScheduleBotFinds(RequestContext context, ClientConnection connection, DateTime heard)
    {
        if (Clans.FindByMember(context, connection.Account) is not { } clan) return;
        var next = GetBotFinds(context, clan, heard, heard.AddDays(1)).FirstOrDefault()?.Time ?? heard.AddDays(1);
        connection.Timer = context.Schedule(next - context.Now, later =>
        {
            if (connection.Socket.IsClosed || Clans.FindByMember(later, connection.Account) is not { } now) return;
            foreach (var find in GetBotFinds(later, now, heard, later.Now))
                if (later.Accounts.Read(connection.Account) is { } listener && ChatMessages.IsShownTo(listener, find))
                    Send(later, find, [connection.Account]);
            ScheduleBotFinds(later, connection, later.Now);
        });
    }

    /// <summary>
    /// News about rare rewards that the clan's bots found in a period. They also appear in the public chat.
    /// </summary>
    static IEnumerable<ChatEntry> GetBotFinds(RequestContext context, Clan clan, DateTime after, DateTime until)
    {
        var members = clan.Members.Select(member => context.Content.Bots.FindById(member.Id)?.nickname).ToHashSet();
        return context.Content.BotChat.Between(after, until, clan.Language, context.Time.LocalTimeZone)
            .Where(entry => entry.Kind == ChatEntry.ChatEntryKind.Find && members.Contains(entry.Nickname));
    }

    static object Describe(ChatEntry one) => new
    {
        kind = (int)one.Kind, nickname = one.Nickname, msg = one.IsNews ? "" : one.Body,
        data = one.IsNews ? Convert.ToBase64String(Encoding.UTF8.GetBytes(one.Body)) : "", time = one.Seconds,
    };
}
