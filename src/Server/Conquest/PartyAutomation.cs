using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Updates a party as time passes: bots join, chat and get ready, and the conquest begins and ends.</summary>
static class PartyAutomation
{
    /// <summary>Number of the kind of predefined chat phrases that can only be used in parties.</summary>
    public const int ForParties = 3;

    /// <summary>
    /// Number of greetings among the party phrases; they come first. The others are for use during the conquest.
    /// </summary>
    const int Greetings = 3;

    /// <summary>Average seconds between two fights of a bot, so that a bot earns the full reward.</summary>
    const int FightEvery = ConquestRanks.Length / ConquestRanks.WinsForFullReward;

    /// <summary>Time for which a disconnected member keeps the place before the conquest has begun.</summary>
    static readonly TimeSpan PlaceKeptFor = TimeSpan.FromSeconds(30);

    static readonly TimeSpan checkInterval = TimeSpan.FromSeconds(1); // Time between two checks of a party.

    /// <summary>Shortest time that a bot needs for a fight, with the way to the next place.</summary>
    static readonly TimeSpan shortestFight = TimeSpan.FromSeconds(45);

    /// <summary>Returns the party of an account after updating it; null if the account is in none.</summary>
    public static ConquestParty? FindParty(RequestContext context, long account)
    {
        if (Find(context, account) is not { } party) return null;
        AdvanceToNow(context, party);
        return Find(context, account);
    }

    /// <summary>
    /// Returns the party to which the sender has been invited, after updating it; null if there is none any more.
    /// </summary>
    /// <param name="host">Nickname of the player who has sent the invitation. He may have left the party since.</param>
    public static ConquestParty? FindInviting(RequestContext context, string host)
    {
        if (Find() is not { } party) return null;
        AdvanceToNow(context, party);
        return Find();

        ConquestParty? Find() => context.Accounts.Parties.Find(IsOpenFor) ?? context.Accounts.Parties.Find(IsOfHost);

        bool IsOpenFor(ConquestParty party) => party.OpenInvitations.Exists(invitation =>
            invitation.Guest == context.Account.Id
            && invitation.Sender.Equals(host, StringComparison.OrdinalIgnoreCase));

        bool IsOfHost(ConquestParty party) => party.Invited.Contains(context.Account.Id)
            && context.Find(host) is { } account && party.Find(account.Id) != null;
    }

    /// <summary>
    /// Whether a guest can be invited, see <see cref="FindGuests"/>, and hasn't muted the sender of the request.
    /// </summary>
    public static bool CanInvite(RequestContext context, ConquestParty party, Account guest) =>
        FindGuests(context, party, context.Connections.GetAccounts(ChannelKind.Party).ToHashSet()).Contains(guest.Id)
        && context.Accounts.Summaries.WithoutThoseWhoMuted(context.Account.Nickname, [guest.Id]).Count > 0;

    /// <summary>
    /// Updates a party every second for as long as a member is connected and belongs to it, until the conquest ends.
    /// </summary>
    public static void ScheduleUpdates(RequestContext context, ClientConnection connection, long party) =>
        connection.Timer = context.Schedule(checkInterval, later =>
        {
            if (connection.Socket.IsClosed || Find(later, connection.Account) is not { } here || here.Id != party
                || here.End <= later.Now)
            {
                return;
            }
            if (here.Begun != null) SimulateBotAction(later, here);
            else if (AdvanceToNow(later, here) | HasOtherGuests(later, here)) SendState(later, here);
            ScheduleUpdates(later, connection, party);
        });

    /// <summary>Sends the state of a party to all members.</summary>
    public static void SendState(RequestContext context, ConquestParty party, long except = 0) =>
        context.Connections.Send(ChannelKind.Party, "ConquestExile", new { info = DescribeParty(context, party) },
            party.Members.Select(member => member.Id).Where(id => id != except));

    public static object DescribeParty(RequestContext context, ConquestParty party)
    {
        var listeners = context.Connections.GetAccounts(ChannelKind.Party).ToHashSet();
        var accounts = party.Members.ConvertAll(member => Clans.FindAccount(context, member.Id)!);
        var clans = party.Members.ConvertAll(member => Clans.FindByMember(context, member.Id));
        int? left = party.End is { } end ? (int)Math.Max(0, (end - context.Now).TotalSeconds) : null;
        return new
        {
            rank = party.Rank,
            secret = party.IsSecret,
            master = Clans.NicknameOf(context, party.Leader),
            nickname = accounts.Select(account => account.Nickname),
            clanname = clans.Select(clan => clan?.Name ?? ""),
            line_up = accounts.Select(account => account.GetLineupIds(LineupKind.Conquest)),
            line_up_skin = accounts.Select(account => account.GetLineupSkins(LineupKind.Conquest)),
            contribute = accounts.Select(account => account.Records.TotalConquest),
            ready = party.Members.Select(member => member.IsReady),
            connect = party.Members.Select(member => member.Id < 0 || listeners.Contains(member.Id)),
            guests = FindGuests(context, party, listeners).Select(id => Clans.NicknameOf(context, id)),
            waits = party.IsWaitingForFriends,
            asked = party.OpenInvitations.Select(invitation => Clans.NicknameOf(context, invitation.Guest)),
            left,
        };
    }

    /// <summary>
    /// Picks the next bot for a party: an invited one, else any free one that is strong enough, else the strongest.
    /// Returns its account ID, or 0 if none is free.
    /// </summary>
    public static long PickBot(RequestContext context, ConquestParty party, Random dice)
    {
        HashSet<long> taken =
            [.. MembersOfAllParties(context), .. party.Members.Select(member => member.Id), .. party.SentHome];
        if (party.Invited.Find(id => id < 0 && !taken.Contains(id)) is not 0 and var invited) return invited;
        // A developer can play as a bot, who then doesn't join as well.
        var free = context.Content.Bots.All.Where(bot =>
            !taken.Contains(-bot.id) && context.Accounts.ByNickname(bot.nickname) == null);
        if (party.IsSecret)
            free = Clans.FindByMember(context, party.Leader) is { } clan
                ? free.Where(bot => clan.Find(-bot.id) != null)
                : [];
        Bots.Bot[] all = [.. free.OrderByDescending(Strength)];
        int able = all.Count(bot => Strength(bot) >= ConquestRanks.RequiredLevels[party.Rank]);
        return all.Length == 0 ? 0 : -all[able == 0 ? 0 : dice.Next(able)].id;

        static int Strength(Bots.Bot bot) => Math.Min(bot.rank, bot.tech);
    }

    static ConquestParty? Find(RequestContext context, long account) =>
        context.Accounts.Parties.Find(party => party.Find(account) != null);

    /// <summary>Account IDs of all players and bots who are in a party.</summary>
    static IEnumerable<long> MembersOfAllParties(RequestContext context) =>
        context.Accounts.Parties.Read(party => party.Members).SelectMany(members => members)
            .Select(member => member.Id);

    /// <summary>Makes up for the time since the party was last updated.</summary>
    /// <returns>Whether anything has changed.</returns>
    static bool AdvanceToNow(RequestContext context, ConquestParty party)
    {
        party.CorrectFutureTimes(context.Now);
        bool isChanged = RemoveMissing(context, party);
        EndInvitations(context, party, IsOver);
        bool isWaiting = party.Begun == null && context.Now < party.FriendsUntil && HasFriends(context, party);
        isChanged |= isWaiting != party.IsWaitingForFriends;
        party.IsWaitingForFriends = isWaiting;
        if (party.Begun == null) isChanged |= AddMember(context, party);
        if (!party.Members.Exists(member => member.Id > 0))
        {
            Remove(context, party);
            return false;
        }
        party.Ready = party.IsReady ? party.Ready ?? context.Now : null;
        if (party.Begun != null || !(party.Ready?.AddSeconds(ConquestRanks.Countdown) <= context.Now)) return isChanged;
        party.Begun = context.Now;
        party.Members.ForEach(member => member.LastFight = context.Now);
        EndInvitations(context, party, static _ => true);
        foreach (var member in party.Members)
            if (member.Id > 0 && context.Accounts.Get(member.Id).Conquest is { } march) march.End = party.End;
        return true;

        bool IsOver(ConquestParty.OpenInvitation invitation)
        {
            // An invitation that lasts longer than possible was sent while the clock was ahead.
            var latestEnd = context.Now + ConquestRanks.InvitationTime;
            return invitation.End <= context.Now || invitation.End > latestEnd
                || Find(context, invitation.Guest) != null;
        }
    }

    public static void Remove(RequestContext context, ConquestParty party)
    {
        EndInvitations(context, party, static _ => true);
        context.Accounts.Parties.Remove(party);
    }

    /// <summary>Withdraws the invitations that fulfil a condition, such as those to a party that is full.</summary>
    static void EndInvitations(RequestContext context, ConquestParty party,
        Predicate<ConquestParty.OpenInvitation> isOver)
    {
        foreach (var invitation in party.OpenInvitations.FindAll(isOver))
        {
            party.OpenInvitations.Remove(invitation);
            context.Connections.Send(ChannelKind.Party, nameof(ConquestPartyMessages.ConquestInvite),
                new { rank = party.Rank, sender = invitation.Sender,
                    receiver = Clans.NicknameOf(context, invitation.Guest), isOver = true }, invitation.Guest);
        }
    }

    /// <summary>Account IDs of players in the members' clans who can be invited now.</summary>
    static IEnumerable<long> FindGuests(RequestContext context, ConquestParty party, HashSet<long> listeners)
    {
        bool hasBot = party.Members.Exists(member => member.Id < 0); // A bot makes room for a player.
        if (party.Begun != null || !party.HasFreePlace && !hasBot) return [];
        var busy = MembersOfAllParties(context).ToHashSet();
        var clans = party.Members.Where(member => member.Id > 0)
            .Select(member => Clans.FindByMember(context, member.Id)).OfType<Clan>().Distinct();
        return clans.SelectMany(clan => clan.Members).Select(member => member.Id).Where(CanCome);

        bool CanCome(long id)
        {
            if (busy.Contains(id)) return false;
            if (id < 0) return party.HasFreePlace;
            return listeners.Contains(id)
                && ConquestPartyMessages.IsStrongEnough(context.Accounts.Get(id), party.Rank);
        }
    }

    /// <summary>
    /// Whether the party can still invite a real player. Bots, and players who have been invited before, don't count.
    /// </summary>
    public static bool HasFriends(RequestContext context, ConquestParty party) =>
        FindGuests(context, party, context.Connections.GetAccounts(ChannelKind.Party).ToHashSet())
            .Any(id => id > 0 && !party.Invited.Contains(id));

    /// <summary>
    /// Whether the players who can be invited, or those with an open invitation, have changed since the last call.
    /// Stores them for the next one.
    /// </summary>
    static bool HasOtherGuests(RequestContext context, ConquestParty party)
    {
        var listeners = context.Connections.GetAccounts(ChannelKind.Party).ToHashSet();
        List<long> guests = [.. FindGuests(context, party, listeners),
            .. party.OpenInvitations.Select(invitation => invitation.Guest)];
        if (guests.SequenceEqual(party.Guests)) return false;
        party.Guests = guests;
        return true;
    }

    /// <summary>
    /// Removes members who were disconnected for too long. During a conquest, they are removed only at its end.
    /// </summary>
    static bool RemoveMissing(RequestContext context, ConquestParty party)
    {
        var listeners = context.Connections.GetAccounts(ChannelKind.Party).ToHashSet();
        bool isChanged = false;
        foreach (var member in party.Members.ToArray())
        {
            if (member.Id < 0) continue;
            member.Gone = listeners.Contains(member.Id) ? null : member.Gone ?? context.Now;
            var keptUntil = party.Begun == null ? member.Gone + PlaceKeptFor : party.End;
            if (context.Accounts.Find(member.Id) != null && (member.Gone == null || keptUntil > context.Now)) continue;
            party.Leave(member);
            isChanged = true;
        }
        return isChanged;
    }

    static bool AddMember(RequestContext context, ConquestParty party)
    {
        var dice = new Random(context.Now.GetHashCode());
        if (party.IsWaitingForFriends || party.OpenInvitations.Count > 0)
        {
            var hasty = party.Members.FindAll(member => member.Id < 0 && member.IsReady);
            hasty.ForEach(member => member.IsReady = false);
            if (hasty.Count > 0) return true;
        }
        else if (!party.HasRoom)
        {
            if (party.Members.Find(member =>
                member.Id < 0 && !member.IsReady && member.Id != party.Leader) is not { } late)
            {
                return false;
            }
            return late.IsReady = true;
        }
        if (!party.HasFreePlace || party.IsWaitingForFriends && party.IsLastPlace || context.Now < party.NextStep
            || PickBot(context, party, dice) is not (< 0 and var guest))
        {
            return false;
        }
        party.Members.Add(new(guest));
        // Bots fill the party within half a minute. Players who are searching for one now can join before them.
        party.NextStep = context.Now.AddSeconds(dice.Next(5, 7));
        int[] phrases = [.. context.Content.Phrases.Where(pair => pair.Value == ForParties).Select(pair => pair.Key)
            .Order().Take(Greetings)];
        context.Schedule(checkInterval * 1.5, later => Say(later, guest, phrases[dice.Next(phrases.Length)]));
        return true;
    }

    /// <summary>
    /// Simulates one action of a bot during the conquest: it fights, or calls the other members to a place.
    /// </summary>
    static void SimulateBotAction(RequestContext context, ConquestParty party)
    {
        var bots = party.Members.FindAll(member => member.Id < 0);
        if (context.Now < party.NextStep || bots.Count == 0) return;
        var dice = new Random(context.Now.GetHashCode());
        party.NextStep = context.Now.AddSeconds(dice.Next(FightEvery / 2, FightEvery * 3 / 2) / bots.Count);
        bool isCall = dice.Next(4) == 0;
        if (!isCall) bots.RemoveAll(bot => bot.LastFight + shortestFight > context.Now);
        if (bots.Count == 0) return; // All are still fighting.
        var member = bots[dice.Next(bots.Count)];
        int place = PlaceOf(context.Content, member);
        if (isCall)
            Signal(context, party, member.Id, place,
                dice.Next(ConquestPartyMessages.ComeHere, ConquestPartyMessages.Help + 1));
        else
        {
            member.LastFight = context.Now;
            bool isWon = dice.Next(4) > 0;
            if (isWon) member.Won++;
            Report(context, party, member.Id, place, isWon);
        }
    }

    /// <summary>
    /// The place where a bot fights next. Each bot starts at a different place and moves on when the place is
    /// completed.
    /// </summary>
    static int PlaceOf(GameContent content, ConquestParty.PartyMember one)
    {
        int place = (int)(-one.Id % content.ConquestRows.Count), left = one.Won;
        while ((left -= content.ConquestRows[place + 1].Wins) >= 0) place = (place + 1) % content.ConquestRows.Count;
        return place + 1;
    }

    /// <summary>Tells the other members the result of a fight.</summary>
    public static void Report(RequestContext context, ConquestParty party, long who, int place, bool isWon) =>
        context.Connections.Send(ChannelKind.Party, "ConquestRecord",
            new { nickname = Clans.NicknameOf(context, who), place, won = isWon },
            party.Members.Select(member => member.Id).Where(id => id != who));

    /// <summary>Shows a member's call for company or help at a place on the maps of all members.</summary>
    public static void Signal(RequestContext context, ConquestParty party, long who, int place, int signal) =>
        context.Connections.Send(ChannelKind.Party, "ConquestSignal",
            new { nickname = Clans.NicknameOf(context, who), place, signal },
            party.Members.Select(member => member.Id));

    /// <summary>Sends a chat phrase to all members of the sender's party who haven't muted the sender.</summary>
    public static void Say(RequestContext context, long who, int phrase)
    {
        if (Find(context, who) is not { } party) return;
        string nickname = Clans.NicknameOf(context, who);
        context.Connections.Send(ChannelKind.Party, "ConquestMacroChat", new { nickname, msg = $"{phrase}" },
            context.Accounts.Summaries.WithoutThoseWhoMuted(nickname, party.Members.Select(member => member.Id)));
    }
}
