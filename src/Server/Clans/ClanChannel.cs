using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Sends messages to the connected members of a clan: who is online, and what has changed.</summary>
static class ClanChannel
{
    public static object Connect(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        var players = GetConnectedMembers(context, clan).ToHashSet();
        if (context.Connections.TryCountChange(context.Account.Id, context.Now))
            context.Connections.Send(ChannelKind.Clan, nameof(Connect), new { nickname = context.Account.Nickname },
                players.Except([context.Account.Id]));
        int hour = context.Time.GetLocalNow().Hour;
        var bots = clan.GetBots(context.Content).Where(bot => bot.IsOnline(hour));
        string[] connectedMembers =
            [.. players.Select(id => Clans.NicknameOf(context, id)), .. bots.Select(bot => bot.nickname)];
        return new
        {
            c_w = clan.CountApplicantsFor(context.Account.Id),
            c_h = ClanChatMessages.Open(context, clan),
            c_m_l = connectedMembers,
        };
    }

    /// <summary>
    /// Notifies the other members that the clan has changed, except for the player who has changed it.
    /// </summary>
    /// <param name="former">Account ID of somebody who has just left the clan and is told, too; 0 for nobody.</param>
    internal static void NotifyChanged(RequestContext context, Clan clan, long former = 0)
    {
        context.CountChange();
        Send(context, context.Account.Nickname, WriteNews(ClanNewsKind.ClanChanged),
            GetConnectedMembers(context, clan).Append(former).Except([context.Account.Id]));
    }

    /// <summary>
    /// Tells an applicant that his application has been answered. He isn't connected to the clan's chat yet, so the
    /// message comes through the public one.
    /// </summary>
    internal static void NotifyApplicant(RequestContext context, Clan clan, long applicant, bool joined) =>
        context.Connections.Send(ChannelKind.Talk, "ClanAnswer",
            new { clan_name = clan.Name, clan_master_nickname = Clans.NicknameOf(context, clan.Captain.Id), joined },
            applicant);

    /// <summary>Notifies the other members that a member has become a mate, or has lost this rank.</summary>
    internal static void NotifyMate(RequestContext context, Clan clan, string nickname, bool isAppointed)
    {
        context.CountChange();
        var kind = isAppointed ? ClanNewsKind.ManagerAppointed : ClanNewsKind.ManagerDismissed;
        Send(context, context.Account.Nickname, WriteNews(kind, nickname),
            GetConnectedMembers(context, clan).Except([context.Account.Id]));
    }

    /// <summary>Sends news to the chat of the clan, unless they are older than <see cref="ChatEntry.Lasts"/>.</summary>
    internal static void SendNews(RequestContext context, Clan clan, ClanNews news)
    {
        if (news.Time > context.Now - ChatEntry.Lasts)
            Send(context, clan.Name, WriteNews(news), GetConnectedMembers(context, clan));
    }

    internal static string WriteNews(ClanNews news) => WriteNews(news.Kind, news.First, news.Second);

    internal static void Send(RequestContext context, string nickname, string about, IEnumerable<long> to) =>
        context.Connections.Send(ChannelKind.Clan, "ClanEventChat",
            new { nickname, data = Convert.ToBase64String(Encoding.UTF8.GetBytes(about)) }, to);

    internal static IEnumerable<long> GetConnectedMembers(RequestContext context, Clan clan) =>
        clan.Members.Select(member => member.Id).Where(id => context.Connections.IsConnected(ChannelKind.Clan, id));

    static string WriteNews(ClanNewsKind kind, string value1 = "", string value2 = "") =>
        MessageJson.Write(new { kind = $"{(int)kind}", value1, value2 });

    internal static void HandleClosed(RequestContext context)
    {
        if (Clans.FindByMember(context, context.Account.Id) is { } clan)
            context.Connections.Send(ChannelKind.Clan, "ExitMember", new { nickname = context.Account.Nickname },
                GetConnectedMembers(context, clan));
    }
}
