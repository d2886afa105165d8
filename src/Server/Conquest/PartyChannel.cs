using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Sends messages to the connected members of a party: its state, fights, calls and chat phrases.</summary>
static class PartyChannel
{
    /// <summary>Time for which a phrase is kept for members who are disconnected.</summary>
    static readonly TimeSpan phraseLifetime = TimeSpan.FromSeconds(30);

    /// <summary>Whether a member is connected. Bots never are.</summary>
    public static bool IsConnected(RequestContext context, ConquestParty.PartyMember member) =>
        context.Connections.IsConnected(ChannelKind.Party, member.Id);

    /// <summary>Sends the state of a party to all members.</summary>
    public static void SendState(RequestContext context, ConquestParty party, long except = 0) =>
        context.Connections.Send(ChannelKind.Party, "ConquestExile", new { info = DescribeParty(context, party) },
            party.Members.Select(member => member.Id).Where(id => id != except));

    public static object DescribeParty(RequestContext context, ConquestParty party)
    {
        var accounts = party.Members.ConvertAll(member => Clans.FindAccount(context, member.Id)!);
        var clans = party.Members.ConvertAll(member => Clans.FindByMember(context, member.Id));
        int? left = party.End is { } end ? (int)Math.Max(0, (end - context.Now).TotalSeconds) : null;
        return new
        {
            id = party.Id,
            rank = party.Rank,
            secret = party.IsSecret,
            master = Clans.NicknameOf(context, party.Leader),
            nickname = accounts.Select(account => account.Nickname),
            clanname = clans.Select(clan => clan?.Name ?? ""),
            line_up = accounts.Select(account => account.GetLineupIds(LineupKind.Conquest)),
            line_up_skin = accounts.Select(account => account.GetLineupSkins(LineupKind.Conquest)),
            contribute = accounts.Select(account => account.Records.TotalConquest),
            ready = party.Members.Select(member => member.IsReady),
            connect = party.Members.Select(member => member.Id < 0 || IsConnected(context, member)),
            guests = PartyInvitations.FindGuests(context, party).Select(id => Clans.NicknameOf(context, id)),
            waits = party.IsWaitingForFriends,
            asked = party.OpenInvitations.Select(invitation => Clans.NicknameOf(context, invitation.Guest)),
            left,
        };
    }

    /// <summary>Tells the other members the result of a fight, and stores it for those who are disconnected.</summary>
    public static void Report(RequestContext context, ConquestParty party, long who, int place, bool isWon)
    {
        string nickname = Clans.NicknameOf(context, who);
        party.AddFight(new(nickname, place, isWon, context.Now));
        context.Connections.Send(ChannelKind.Party, "ConquestRecord", new { nickname, place, won = isWon },
            party.Members.Select(member => member.Id).Where(id => id != who));
    }

    /// <summary>The last fights of all members, oldest first, as the game receives them after a reconnect.</summary>
    public static IEnumerable<object> DescribeFights(RequestContext context, ConquestParty party) =>
        party.Fights.Select(fight => new { nickname = fight.Nickname, place = fight.Place, won = fight.IsWon,
            ago = (int)Math.Max(0, (context.Now - fight.Time).TotalSeconds) });

    /// <summary>
    /// Shows a member's call for company or help at a place on the maps of all members, and stores it for those who are
    /// disconnected.
    /// </summary>
    public static void Signal(RequestContext context, ConquestParty party, long who, int place, int signal)
    {
        string nickname = Clans.NicknameOf(context, who);
        party.Signals.RemoveAll(call => call.End <= context.Now || call.Place == place);
        party.Signals.Add(new(nickname, place, signal, context.Now.AddSeconds(ConquestRanks.SignalSeconds)));
        context.Connections.Send(ChannelKind.Party, "ConquestSignal", new { nickname, place, signal },
            party.Members.Select(member => member.Id));
    }

    /// <summary>The calls that the members' maps show now, as the game receives them after a reconnect.</summary>
    public static IEnumerable<object> DescribeSignals(RequestContext context, ConquestParty party) =>
        party.Signals.Where(call => call.End > context.Now).Select(call => new { nickname = call.Nickname,
            place = call.Place, signal = call.Kind, left = (call.End - context.Now).TotalSeconds });

    /// <summary>
    /// Sends a chat phrase to all members of the sender's party who haven't muted the sender. Members without a
    /// connection receive it when they reconnect.
    /// </summary>
    public static void Say(RequestContext context, long who, int phrase)
    {
        if (PartyAutomation.Find(context, who) is not { } party) return;
        var said = new ConquestParty.Phrase(Clans.NicknameOf(context, who), phrase, context.Now);
        party.Phrases.RemoveAll(earlier => earlier.Nickname == said.Nickname || !IsRecent(context, earlier));
        party.Phrases.Add(said);
        context.Connections.Send(ChannelKind.Party, "ConquestMacroChat", Describe(said),
            context.Accounts.Summaries.WithoutThoseWhoMuted(said.Nickname, party.Members.Select(member => member.Id)));
    }

    /// <summary>The members' last phrases, oldest first, as the game receives them after a reconnect.</summary>
    public static IEnumerable<object> DescribePhrases(RequestContext context, ConquestParty party) => party.Phrases
        .Where(said => IsRecent(context, said) && !context.Account.Today.Unheard.Contains(said.Nickname))
        .Select(Describe);

    static object Describe(ConquestParty.Phrase said) =>
        new { nickname = said.Nickname, msg = $"{said.Number}", time = MessageTime.ToSeconds(said.Time) };

    /// <summary>
    /// Whether a phrase is younger than <see cref="phraseLifetime"/>. One from the future was said while the clock was
    /// ahead.
    /// </summary>
    static bool IsRecent(RequestContext context, ConquestParty.Phrase said) =>
        said.Time > context.Now - phraseLifetime && said.Time <= context.Now;
}
