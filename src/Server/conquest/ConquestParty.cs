using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Up to five who meet at a fire and march together. What happens on their way only their games know.</summary>
sealed class ConquestParty : ISharedRecord
{
    public long Id { get; set; }

    /// <summary>Its class, from 0 for E.</summary>
    public int Rank { get; set; }

    /// <summary>Only who is invited comes in, and who marches with the leader's company.</summary>
    public bool IsSecret { get; set; }

    public long Leader { get; set; }

    /// <summary>In the order in which they came.</summary>
    public List<PartyMember> Members { get; set; } = [];

    public List<long> Invited { get; set; } = [];

    /// <summary>Invitations that players have not answered yet. Simulated players leave a place for each, and aren't ready meanwhile.</summary>
    public List<OpenInvitation> OpenInvitations { get; set; } = [];

    /// <summary>Whom the members were last told that they can invite.</summary>
    public List<long> Guests { get; set; } = [];

    /// <summary>Invented people who were asked to go: they do not come again.</summary>
    public List<long> SentHome { get; set; } = [];

    /// <summary>When the next invented player comes along, or does something on the way.</summary>
    public DateTime NextStep { get; set; }

    /// <summary>Since when everybody is.</summary>
    public DateTime? Ready { get; set; }

    public DateTime? Begun { get; set; }

    public bool HasRoom => Begun == null && Members.Count < ConquestRanks.PartySize;

    /// <summary>Whether there is a place for somebody who is not invited.</summary>
    public bool HasFreePlace => Begun == null && Members.Count + OpenInvitations.Count < ConquestRanks.PartySize;

    /// <summary>Nobody waits for the leader's word: he counts down with the others.</summary>
    public bool IsReady => Members.Count > 1 && Members.TrueForAll(one => one.IsReady || one.Id == Leader);

    public DateTime? End => Begun?.AddSeconds(ConquestRanks.Length);

    public PartyMember? Find(long id) => Members.Find(one => one.Id == id);

    /// <summary>Nobody waits at the fire until a clock that was set back is there again.</summary>
    public void TurnBack(DateTime now)
    {
        if (NextStep > now.AddMinutes(1)) NextStep = now;
        if (Ready > now) Ready = now;
        if (Begun > now) Begun = now;
        foreach (var one in Members)
            if (one.Gone > now) one.Gone = now;
    }

    /// <summary>Whoever has been there longest leads on.</summary>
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

    /// <param name="Id">Below 0 for an invented player.</param>
    public sealed record PartyMember(long Id)
    {
        public bool IsReady { get; set; }

        /// <summary>Fights of an invented player on the way.</summary>
        public int Won { get; set; }

        /// <summary>Since when his line is cut.</summary>
        public DateTime? Gone { get; set; }
    }
}
