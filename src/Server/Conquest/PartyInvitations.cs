using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Finds out whom the members of a party can invite, and ends invitations.</summary>
static class PartyInvitations
{
    /// <summary>
    /// Returns the party to which the sender has been invited, after updating it; null if there is none any more.
    /// </summary>
    /// <param name="host">Nickname of the player who has sent the invitation. He may have left the party since.</param>
    public static ConquestParty? FindInviting(RequestContext context, string host)
    {
        if (Find() is not { } party) return null;
        PartyAutomation.AdvanceToNow(context, party);
        return Find();

        ConquestParty? Find() => context.Accounts.Parties.Find(IsOpenFor) ?? context.Accounts.Parties.Find(IsOfHost);

        bool IsOpenFor(ConquestParty party) => party.OpenInvitations.Exists(invitation =>
            invitation.Guest == context.Account.Id
            && invitation.Sender.Equals(host, StringComparison.OrdinalIgnoreCase));

        bool IsOfHost(ConquestParty party) => party.Invited.Contains(context.Account.Id)
            && context.Find(host) is { } account && party.Find(account.Id) != null;
    }

    /// <summary>Invitations that the player hasn't answered yet, as the game receives them after a reconnect.</summary>
    public static IEnumerable<object> DescribeOpen(RequestContext context)
    {
        foreach (var party in context.Accounts.Parties.FindAll(static party => party.OpenInvitations.Count > 0))
            foreach (var invitation in party.OpenInvitations)
                if (invitation.Guest == context.Account.Id && invitation.End > context.Now)
                    yield return new { rank = party.Rank, sender = invitation.Sender,
                        receiver = context.Account.Nickname, left = (invitation.End - context.Now).TotalSeconds };
    }

    /// <summary>
    /// Whether a guest can be invited, see <see cref="FindGuests"/>, and hasn't muted the sender of the request.
    /// </summary>
    public static bool CanInvite(RequestContext context, ConquestParty party, Account guest) =>
        FindGuests(context, party).Contains(guest.Id)
        && context.Accounts.Summaries.WithoutThoseWhoMuted(context.Account.Nickname, [guest.Id]).Count > 0;

    /// <summary>
    /// Whether the party can still invite a real player. Bots, and players who have been invited before, don't count.
    /// </summary>
    public static bool HasFriends(RequestContext context, ConquestParty party) =>
        FindGuests(context, party).Any(id => id > 0 && !party.Invited.Contains(id));

    /// <summary>
    /// Updates the list of players who can be invited or have an open invitation.
    /// </summary>
    /// <returns>Whether the list has changed.</returns>
    public static bool UpdateGuests(RequestContext context, ConquestParty party)
    {
        List<long> guests = [.. FindGuests(context, party),
            .. party.OpenInvitations.Select(invitation => invitation.Guest)];
        if (guests.SequenceEqual(party.Guests)) return false;
        party.Guests = guests;
        return true;
    }

    /// <summary>Withdraws the invitations that fulfil a condition, such as those to a party that is full.</summary>
    public static void End(RequestContext context, ConquestParty party,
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
    public static IEnumerable<long> FindGuests(RequestContext context, ConquestParty party)
    {
        bool hasBot = party.Members.Exists(member => member.Id < 0); // A bot makes room for a player.
        if (party.Begun != null || !party.HasFreePlace && !hasBot) return [];
        var clans = party.Members.Where(member => member.Id > 0)
            .Select(member => Clans.FindByMember(context, member.Id)).OfType<Clan>().Distinct();
        return clans.SelectMany(clan => clan.Members).Select(member => member.Id).Where(CanCome);

        bool CanCome(long id)
        {
            if (context.Accounts.Parties.HasAny(id)) return false;
            if (id < 0) return party.HasFreePlace;
            return context.Connections.IsConnected(ChannelKind.Party, id) && context.Accounts.Read(id) is { } player
                && ConquestPartyMessages.IsStrongEnough(player, party.Rank);
        }
    }
}
