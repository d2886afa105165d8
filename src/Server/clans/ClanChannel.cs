using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who of a company is there, and that something has happened in it.</summary>
[MessageHandlers(ChannelKind.Clan, first: nameof(Connect), Last = nameof(Gone))]
static class ClanChannel
{
    /// <summary>As the game numbers it: what is shown is no longer true, and there is nothing to read about it.</summary>
    const int Changed = 19;

    /// <summary>The same, and that somebody is no longer a mate: he is told.</summary>
    const int Dismissed = 18;

    public static object Connect(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        int hour = context.Time.GetLocalNow().Hour;
        var players = Listeners(context, clan).ToHashSet();
        context.Lines.Send(ChannelKind.Clan, nameof(Connect), new { nickname = context.Account.Nickname }, players.Except([context.Account.Id]));
        return new
        {
            c_w = clan.Find(context.Account.Id)!.Grade < Grade.Mate ? 0 : clan.Waiting.Count,
            c_h = ClanChatMessages.Open(context, clan),
            c_m_l = (string[])
            [
                .. players.Select(id => context.Accounts.Get(id).Nickname),
                .. clan.Members.Select(one => context.Content.Bots.Row(one.Id)).OfType<Bots.Bot>().Where(one => one.Plays(hour))
                    .Select(one => one.nickname),
            ],
        };
    }

    /// <summary>Whoever looks at the company now looks again. Who has done it knows.</summary>
    /// <param name="former">Somebody who no longer belongs to it.</param>
    internal static void NotifyChanged(RequestContext context, Clan clan, long former = 0) =>
        Send(context, context.Account.Nickname, About(Changed), Listeners(context, clan).Append(former).Except([context.Account.Id]));

    internal static void Dismiss(RequestContext context, Clan clan, string mate) =>
        Send(context, context.Account.Nickname, About(Dismissed, mate), Listeners(context, clan).Except([context.Account.Id]));

    /// <summary>Everybody reads it in the talk, too. What is long over stands on the board alone.</summary>
    internal static void Tell(RequestContext context, Clan clan, ClanNews news)
    {
        if (news.Time > context.Now - ChatEntry.Lasts) Send(context, clan.Name, About(news), Listeners(context, clan));
    }

    internal static string About(ClanNews news) => About((int)news.Kind, news.First, news.Second);

    internal static void Send(RequestContext context, string nickname, string about, IEnumerable<long> to) =>
        context.Lines.Send(ChannelKind.Clan, "ClanEventChat", new { nickname, data = Convert.ToBase64String(Encoding.UTF8.GetBytes(about)) }, to);

    internal static IEnumerable<long> Listeners(RequestContext context, Clan clan) => context.Lines.Listeners(ChannelKind.Clan).Where(id => clan.Find(id) != null);

    static string About(int kind, string value1 = "", string value2 = "") => MessageJson.Write(new { kind = $"{kind}", value1, value2 });

    static void Gone(RequestContext context)
    {
        if (Clans.FindByMember(context, context.Account.Id) is { } clan)
            context.Lines.Send(ChannelKind.Clan, "ExitMember", new { nickname = context.Account.Nickname }, Listeners(context, clan));
    }
}
