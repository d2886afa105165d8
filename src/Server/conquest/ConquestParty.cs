using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Up to five players who go on a conquest together. Its map and its fights exist only in their games.</summary>
sealed class ConquestParty : ISharedRecord
{
    public long Id { get; set; }

    /// <summary>Class of the conquest, from 0 for E.</summary>
    public int Rank { get; set; }

    /// <summary>Whether only invited players and members of the leader's clan can join.</summary>
    public bool IsSecret { get; set; }

    public long Leader { get; set; }

    /// <summary>In the order in which they joined.</summary>
    public List<PartyMember> Members { get; set; } = [];

    public List<long> Invited { get; set; } = [];

    /// <summary>Invitations that players have not answered yet. Simulated players leave a place for each, and aren't ready meanwhile.</summary>
    public List<OpenInvitation> OpenInvitations { get; set; } = [];

    /// <summary>Whom the members were last told that they can invite.</summary>
    public List<long> Guests { get; set; } = [];

    /// <summary>Members whom the leader has removed. They don't join this party again unless they are invited.</summary>
    public List<long> SentHome { get; set; } = [];

    /// <summary>Time at which the next bot joins, or fights during the conquest.</summary>
    public DateTime NextStep { get; set; }

    /// <summary>Time since which all members are ready; null while somebody isn't.</summary>
    public DateTime? Ready { get; set; }

    public DateTime? Begun { get; set; }

    public bool HasRoom => Begun == null && Members.Count < ConquestRanks.PartySize;

    /// <summary>Whether there is a place for somebody who is not invited.</summary>
    public bool HasFreePlace => Begun == null && Members.Count + OpenInvitations.Count < ConquestRanks.PartySize;

    /// <summary>Whether all members are ready. The leader doesn't have to confirm it: the countdown begins with the others.</summary>
    public bool IsReady => Members.Count > 1 && Members.TrueForAll(one => one.IsReady || one.Id == Leader);

    public DateTime? End => Begun?.AddSeconds(ConquestRanks.Length);

    public PartyMember? Find(long id) => Members.Find(one => one.Id == id);

    /// <summary>Corrects moments that lie in the future because the clock was set back. Otherwise the party would wait for them.</summary>
    public void TurnBack(DateTime now)
    {
        if (NextStep > now.AddMinutes(1)) NextStep = now;
        if (Ready > now) Ready = now;
        if (Begun > now) Begun = now;
        foreach (var one in Members)
            if (one.Gone > now) one.Gone = now;
    }

    /// <summary>Removes a member. After the leader, the member who has been there longest leads the party.</summary>
    public void Leave(PartyMember one)
    {
        Members.Remove(one);
        if (Leader == one.Id && Members.Count > 0) Leader = Members[0].Id;
    }

    /// <summary>Lets simulated players leave until there is a place for each invited player.</summary>
    public void MakeRoom()
    {
        while (!HasFreePlace && Begun == null && Members.FindLast(one => one.Id < 0 && one.Id != Leader) is { } last) Leave(last);
    }

    /// <param name="Sender">Nickname of the player who has sent it.</param>
    public sealed record OpenInvitation(long Guest, string Sender, DateTime End);

    /// <param name="Id">ID of the account, negative for a bot.</param>
    public sealed record PartyMember(long Id)
    {
        public bool IsReady { get; set; }

        /// <summary>Number of fights that a bot has won.</summary>
        public int Won { get; set; }

        /// <summary>Time since which the player is disconnected; null while connected.</summary>
        public DateTime? Gone { get; set; }
    }
}
