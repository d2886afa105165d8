using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Handles the messages by which players find a party for a conquest and leaders manage theirs.</summary>
static class ConquestPartyMessages
{
    const int ForEverybody = 1; // Kind of the phrases that can be sent in every chat.

    internal const int ComeHere = 1, Help = 2; // Signals that members of a party can send.

    /// <summary>
    /// ShortestSearch and LongestSearch: shortest and longest search for a party, in seconds. ShownSearchEstimate: the
    /// estimate that the game shows. FirstGuest: seconds until the first bot joins a new party.
    /// </summary>
    const int ShortestSearch = 5, LongestSearch = 20, ShownSearchEstimate = 12, FirstGuest = 8;

    /// <summary>
    /// Seconds until the first bot joins if only friends can join, or if a friend is online whom the leader can invite.
    /// </summary>
    const int FirstGuestAmongFriends = 20;

    const string Letter = "march"; // Kind of the letter with the rewards.

    /// <summary>Time without a request from the game after which a search for a party is cancelled.</summary>
    static readonly TimeSpan searchTimeout = TimeSpan.FromSeconds(4);

    /// <summary>
    /// Returns all that the game must know after a connection was broken. If the reply has a conquest but no party, the
    /// player has lost his place. He is paid when the game has sent the fights that the server doesn't know, and then
    /// "ConquestExit".
    /// </summary>
    public static object ConquestLogin(RequestContext context)
    {
        var party = PartyAutomation.FindParty(context, context.Account.Id);
        var reply = context.WithTotals(context.Account.Conquest?.State);
        if (party == null)
        {
            reply["calls"] = JsonSerializer.SerializeToNode(PartyInvitations.DescribeOpen(context));
            return reply;
        }
        PartyAutomation.KeepUpdated(context, party);
        if (context.Connections.TryCountChange(context.Account.Id, context.Now))
            PartyChannel.SendState(context, party, except: context.Account.Id);
        reply["info"] = JsonSerializer.SerializeToNode(PartyChannel.DescribeParty(context, party));
        reply["records"] = JsonSerializer.SerializeToNode(PartyChannel.DescribeFights(context, party));
        reply["signals"] = JsonSerializer.SerializeToNode(PartyChannel.DescribeSignals(context, party));
        reply["phrases"] = JsonSerializer.SerializeToNode(PartyChannel.DescribePhrases(context, party));
        return reply;
    }

    public static object ConquestCreate(RequestContext context)
    {
        int rank = context.Int("rank");
        bool secret = context.Flag("secret");
        if (PartyAutomation.FindParty(context, context.Account.Id) is { } current) return JoinReply(context, current);
        var party = new ConquestParty
        {
            Rank = CheckClass(context, rank), IsSecret = secret, Leader = context.Account.Id,
            FriendsUntil = context.Now + ConquestRanks.InvitationTime,
        };
        var reply = Enter(context, party);
        party.NextStep = context.Now.AddSeconds(
            secret || PartyInvitations.HasFriends(context, party) ? FirstGuestAmongFriends : FirstGuest);
        return reply;
    }

    public static object ConquestJoin(RequestContext context)
    {
        int rank = context.Int("rank");
        if (PartyAutomation.FindParty(context, context.Account.Id) is { } current) return JoinReply(context, current);
        CheckClass(context, rank);
        return ContinueSearch(context, rank)
            ? Enter(context, FindOpenParty(context, rank) ?? CreateBotParty(context, rank))
            : context.WithTotals(new { average_time = ShownSearchEstimate });
    }

    public static object ConquestInviteJoin(RequestContext context)
    {
        if (PartyAutomation.FindParty(context, context.Account.Id) is { } current) return JoinReply(context, current);
        var party = PartyInvitations.FindInviting(context, context.Text("nickname"))
            ?? throw new RequestRefusedException(ErrorCode.ConquestHasStarted); // Or it was dissolved.
        CheckRoom(party);
        CheckClass(context, party.Rank);
        return Enter(context, party);
    }

    public static object? ConquestInviteDecline(RequestContext context)
    {
        if (PartyInvitations.FindInviting(context, context.Text("nickname")) is { } party
            && party.OpenInvitations.RemoveAll(invitation => invitation.Guest == context.Account.Id) > 0)
        {
            // While the party waits for friends, the leader can invite him again.
            party.Invited.Remove(context.Account.Id);
            SendToParty(context, party, nameof(ConquestInviteDecline), new { nickname = context.Account.Nickname });
        }
        return null;
    }

    /// <summary>Invites a player. If the player can't come, only the sender is told.</summary>
    public static object? ConquestInvite(RequestContext context)
    {
        var party = GetOwnParty(context);
        var guest = context.Find(context.Text("nickname")) ?? throw new RequestRefusedException(ErrorCode.NobodyFound);
        // A simulated player makes room for a real one.
        if (guest.Id < 0 || party.Begun != null || !party.Members.Exists(member => member.Id < 0)) CheckRoom(party);
        if (!context.Connection!.TryCountMessage(context.Now)) throw new RequestRefusedException(ErrorCode.TooFast);
        if (PartyAutomation.FindParty(context, guest.Id) is { } other)
            return other.Id == party.Id ? null : throw new RequestRefusedException(ErrorCode.AtAnotherFire);
        // The error is the same for all reasons. Otherwise it would reveal that the guest has muted the player.
        if (!PartyInvitations.CanInvite(context, party, guest))
            throw new RequestRefusedException(ErrorCode.OutOfEarshot);
        if (!party.Invited.Contains(guest.Id)) party.Invited.Add(guest.Id);
        party.SentHome.Remove(guest.Id);
        if (guest.Id > 0)
        {
            party.OpenInvitations.RemoveAll(invitation => invitation.Guest == guest.Id);
            party.MakeRoom();
            party.OpenInvitations.Add(
                new(guest.Id, context.Account.Nickname, context.Now + ConquestRanks.InvitationTime));
            // Stops the countdown, because the party waits for the guest now.
            PartyAutomation.FindParty(context, context.Account.Id);
            PartyChannel.SendState(context, party);
        }
        context.Connections.Send(ChannelKind.Party, nameof(ConquestInvite),
            new { rank = party.Rank, sender = context.Account.Nickname, receiver = guest.Nickname },
            guest.Id);
        return null;
    }

    public static object? ConquestReady(RequestContext context)
    {
        var party = GetOwnParty(context);
        bool ready = context.Flag("ready");
        if (party.Begun != null) return null; // The conquest has begun.
        party.Find(context.Account.Id)!.IsReady = ready;
        SendToParty(context, party, nameof(ConquestReady), new { nickname = context.Account.Nickname, ready });
        PartyAutomation.FindParty(context, context.Account.Id); // Starts the countdown if all are ready.
        return null;
    }

    /// <summary>Calls the other members to a place on their maps.</summary>
    public static object? ConquestSignal(RequestContext context)
    {
        var party = GetOwnParty(context);
        int place = context.Int("place"), signal = context.Int("signal");
        if (party.Begun == null || !context.Content.ConquestRows.ContainsKey(place) || signal is not (ComeHere or Help))
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (!context.Connection!.TryCountMessage(context.Now)) throw new RequestRefusedException(ErrorCode.TooFast);
        PartyChannel.Signal(context, party, context.Account.Id, place, signal);
        return null;
    }

    public static object? ConquestSecret(RequestContext context)
    {
        var party = GetLedParty(context);
        party.IsSecret = context.Flag("secret");
        SendToParty(context, party, nameof(ConquestSecret), new { secret = party.IsSecret });
        return null;
    }

    public static object? ConquestMandate(RequestContext context)
    {
        var party = GetLedParty(context);
        party.Leader = GetNamedMember(context, party).Id;
        SendToParty(context, party, nameof(ConquestMandate),
            new { nickname = Clans.NicknameOf(context, party.Leader) });
        return null;
    }

    public static object? ConquestExile(RequestContext context)
    {
        var party = GetLedParty(context);
        var other = GetNamedMember(context, party);
        context.CountChange();
        party.Leave(other);
        party.Invited.Remove(other.Id);
        party.SentHome.Add(other.Id);
        if (other.Id > 0) TellExpelled(context, context.Accounts.Get(other.Id));
        PartyChannel.SendState(context, party);
        return null;
    }

    /// <summary>
    /// Tells a player that he was expelled. He is paid when his game sends "ConquestExit", because it first sends the
    /// fights that the server doesn't know yet. A player without a connection is told at the next one, see
    /// <see cref="ConquestLogin"/>.
    /// </summary>
    static void TellExpelled(RequestContext context, Account player)
    {
        if (player.Conquest is { } conquest)
        {
            double passed = conquest.End == null ? 0 : conquest.GetSecondsPassed(context);
            conquest.ExpelledAfter = (int)Math.Ceiling(Math.Min(ConquestRanks.Length, passed));
        }
        var news = PaidConquest.DescribeTotals(player);
        news["exile"] = true;
        context.Connections.Send(ChannelKind.Party, nameof(ConquestExile), news, player.Id);
    }

    public static object ConquestExit(RequestContext context)
    {
        if (PartyAutomation.FindParty(context, context.Account.Id) is { } party)
        {
            party.Leave(party.Find(context.Account.Id)!);
            if (party.Members.Exists(member => member.Id > 0)) PartyChannel.SendState(context, party);
            else PartyAutomation.Remove(context, party);
        }
        return PaidConquest.Settle(context, context.Account);
    }

    public static object? ConquestMacroChat(RequestContext context)
    {
        int phrase = context.Int("msg");
        GetOwnParty(context);
        if (context.Content.Phrases.GetValueOrDefault(phrase) is not (ForEverybody or PartyAutomation.ForParties))
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (!context.Connection!.TryCountMessage(context.Now)) throw new RequestRefusedException(ErrorCode.TooFast);
        PartyChannel.Say(context, context.Account.Id, phrase);
        return null;
    }

    internal static void HandleClosed(RequestContext context)
    {
        if (PartyAutomation.FindParty(context, context.Account.Id) is { } party
            && context.Connections.TryCountChange(context.Account.Id, context.Now))
        {
            PartyChannel.SendState(context, party);
        }
    }

    /// <summary>
    /// Part of the reply to a login: pays a conquest that ended while the player was away. If the game still has fights
    /// to send, it asks for the payment itself, see <see cref="ConquestLogin"/>.
    /// </summary>
    internal static object SettleFinished(RequestContext context)
    {
        if (PartyAutomation.FindParty(context, context.Account.Id) == null && !context.HasField("fights"))
            SettleByLetter(context);
        return new { gold = context.Account.Gold, record_info = context.Account.Records };
    }

    /// <summary>
    /// Pays the player's last conquest, if that hasn't happened. A letter tells him the reward and the number of
    /// victories.
    /// </summary>
    static void SettleByLetter(RequestContext context)
    {
        if (context.Account.Conquest == null) return;
        var paid = PaidConquest.Settle(context, context.Account);
        if (paid["won"] is { } won)
            context.Account.AddLetter(new(RewardPlace.MessageAdmin, Letter, $"{won},{paid["r_gold"]}"), context.Now);
    }

    internal static ConquestParty GetOwnParty(RequestContext context) =>
        PartyAutomation.FindParty(context, context.Account.Id)
            ?? throw new RequestRefusedException(ErrorCode.ConquestHasStarted);

    static ConquestParty GetLedParty(RequestContext context) =>
        GetOwnParty(context) is var party && party.Leader == context.Account.Id
            ? party
            : throw new RequestRefusedException(ErrorCode.NotYourOffice);

    /// <summary>Returns the member whom the message names. Refuses the leader.</summary>
    static ConquestParty.PartyMember GetNamedMember(RequestContext context, ConquestParty party)
    {
        long? named = context.Find(context.Text("nickname"))?.Id;
        var member = party.Members.Find(member => member.Id == named);
        return member != null && member.Id != context.Account.Id
            ? member
            : throw new RequestRefusedException(ErrorCode.NobodyFound);
    }

    /// <summary>Tells all members what the player has changed.</summary>
    static void SendToParty(RequestContext context, ConquestParty party, string message, object payload)
    {
        context.CountChange();
        context.Connections.Send(ChannelKind.Party, message, payload, party.Members.Select(member => member.Id));
    }

    /// <summary>
    /// Refuses a class that isn't open to the player, or for which one of the five heroes is too weak.
    /// </summary>
    static int CheckClass(RequestContext context, int rank)
    {
        var me = context.Account;
        if (rank < 0 || rank > ConquestRanks.Highest) throw new RequestRefusedException(ErrorCode.Unclear);
        return IsStrongEnough(me, rank) ? rank : throw new RequestRefusedException(ErrorCode.Missing);
    }

    /// <summary>Whether a class is open to a player, and all five heroes have the required rank and tech.</summary>
    internal static bool IsStrongEnough(Account player, int rank)
    {
        if (rank > player.Records.TotalConquestRank) return false;
        int level = ConquestRanks.RequiredLevels[rank];
        return Array.TrueForAll(player.GetLineupIds(LineupKind.Conquest), HasLevel);

        bool HasLevel(int id) =>
            player.Heroes.Find(hero => hero.id == id) is { } hero && hero.r >= level && hero.t >= level;
    }

    /// <summary>Continues the search. Returns whether it has lasted long enough to find a party.</summary>
    static bool ContinueSearch(RequestContext context, int rank)
    {
        var (wanted, found, asked) = context.Connection!.Search;
        if (wanted != rank || context.Now - asked > searchTimeout || asked > context.Now)
            found = context.Now.AddSeconds(context.Dice.Next(ShortestSearch, LongestSearch));
        context.Connection.Search = (rank, found, context.Now);
        return found <= context.Now;
    }

    static void CheckRoom(ConquestParty party)
    {
        if (!party.HasRoom)
            throw new RequestRefusedException(
                party.Begun == null ? ErrorCode.ConquestIsFull : ErrorCode.ConquestHasStarted);
    }

    /// <summary>
    /// An open party of other players, preferably one with members of the player's clan; null if there is none.
    /// </summary>
    static ConquestParty? FindOpenParty(RequestContext context, int rank)
    {
        var clan = Clans.FindByMember(context, context.Account.Id);
        return context.Accounts.Parties.FindAll(IsOpen)
            .MaxBy(party => party.Members.Count(member => IsConnected(member) && IsComrade(member.Id)));

        bool IsOpen(ConquestParty party)
        {
            if (party.Rank != rank || !party.HasFreePlace || party.SentHome.Contains(context.Account.Id)) return false;
            if (party.IsSecret && !IsComrade(party.Leader)) return false;
            return party.Members.Exists(IsConnected);
        }

        bool IsConnected(ConquestParty.PartyMember member) => PartyChannel.IsConnected(context, member);

        bool IsComrade(long id) => clan?.Find(id) != null;
    }

    static ConquestParty CreateBotParty(RequestContext context, int rank)
    {
        var party = new ConquestParty { Rank = rank, NextStep = context.Now.AddSeconds(ShortestSearch) };
        for (int i = 0; i < 2; i++)
            party.Members.Add(new(PartyAutomation.PickBot(context, party)));
        party.Leader = party.Members[0].Id;
        return party;
    }

    /// <summary>Adds the player to a party and takes the price.</summary>
    static JsonObject Enter(RequestContext context, ConquestParty party)
    {
        context.CountChange();
        SettleByLetter(context);
        var me = context.Account;
        int before = me.Gold;
        me.PayBattle(BattlePrices.Conquest(party.Rank), context.Now);
        if (party.Id == 0) context.Accounts.Parties.Add(party);
        me.Conquest = new(party.Rank, before - me.Gold) { Party = party.Id };
        party.Members.Add(new(me.Id));
        context.Connection!.Search = default;
        PartyChannel.SendState(context, party, except: me.Id);
        PartyAutomation.KeepUpdated(context, party);
        return JoinReply(context, party, before - me.Gold);
    }

    static JsonObject JoinReply(RequestContext context, ConquestParty party, int c_gold = 0) =>
        context.WithTotals(new { info = PartyChannel.DescribeParty(context, party), c_gold });
}
