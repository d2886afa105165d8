using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Up to five players who go on a conquest together. Its map and its fights exist only in their games.
/// </summary>
sealed class ConquestParty : ISharedRecord
{
    /// <summary>Number of fights that are stored. The game's list shows fewer.</summary>
    const int MostFights = 20;

    public long Id { get; set; }

    /// <summary>Difficulty class of the conquest, from 0 for E to 5 for S.</summary>
    public int Rank { get; set; }

    /// <summary>Whether only invited players and members of the leader's clan can join.</summary>
    public bool IsSecret { get; set; }

    public long Leader { get; set; }

    /// <summary>In the order in which they joined.</summary>
    public List<PartyMember> Members { get; set; } = [];

    public List<long> Invited { get; set; } = [];

    /// <summary>
    /// Invitations without an answer yet. Each reserves a place that bots don't take. The conquest doesn't begin while
    /// it is open.
    /// </summary>
    public List<OpenInvitation> OpenInvitations { get; set; } = [];

    /// <summary>
    /// Account IDs of the players that members can invite, then of those who have been invited, as last sent to the
    /// members.
    /// </summary>
    public List<long> Guests { get; set; } = [];

    /// <summary>Account IDs of members whom the leader has removed. They can only return with an invitation.</summary>
    public List<long> SentHome { get; set; } = [];

    /// <summary>
    /// Time until which the party waits for players of the members' clans who are online and haven't been invited yet.
    /// Bots leave one place free for them, and don't get ready.
    /// </summary>
    public DateTime FriendsUntil { get; set; }

    /// <summary>Whether the party waits for such a player now. The countdown doesn't begin meanwhile.</summary>
    public bool IsWaitingForFriends { get; set; }

    /// <summary>Time at which the next bot joins, or fights during the conquest.</summary>
    public DateTime NextStep { get; set; }

    /// <summary>Time since which all members have been ready; null while a member isn't ready.</summary>
    public DateTime? Ready { get; set; }

    public DateTime? Begun { get; set; }

    /// <summary>The members' last fights in the conquest, oldest first.</summary>
    public List<Fight> Fights { get; set; } = [];

    /// <summary>The members' last calls, at most one for each place.</summary>
    public List<Signal> Signals { get; set; } = [];

    /// <summary>The members' last chat phrases, at most one of each member.</summary>
    public List<Phrase> Phrases { get; set; } = [];

    /// <summary>
    /// Timer for the next update, see <see cref="PartyAutomation.KeepUpdated"/>. Setting a new timer cancels the old
    /// one. Null if no update is due.
    /// </summary>
    [JsonIgnore] public IDisposable? Timer
    {
        get;
        set
        {
            field?.Dispose();
            field = value;
        }
    }

    public bool HasRoom => Begun == null && Members.Count < ConquestRanks.PartySize;

    /// <summary>Whether a player without an invitation can still join.</summary>
    public bool HasFreePlace => Begun == null && Members.Count + OpenInvitations.Count < ConquestRanks.PartySize;

    /// <summary>Whether the next player without an invitation fills the party.</summary>
    public bool IsLastPlace => Members.Count + OpenInvitations.Count == ConquestRanks.PartySize - 1;

    /// <summary>
    /// Whether all members except the leader are ready, and no further friend can be invited. The countdown then
    /// starts.
    /// </summary>
    public bool IsReady
    {
        get
        {
            if (Members.Count < 2 || IsWaitingForFriends || OpenInvitations.Count > 0) return false;
            return Members.TrueForAll(member => member.IsReady || member.Id == Leader);
        }
    }

    public DateTime? End => Begun?.AddSeconds(ConquestRanks.Length);

    public PartyMember? Find(long id) => Members.Find(one => one.Id == id);

    /// <summary>
    /// Corrects stored times that lie in the future because the clock was set back. The party would otherwise wait for
    /// them.
    /// </summary>
    public void CorrectFutureTimes(DateTime now)
    {
        if (NextStep > now.AddSeconds(PartyAutomation.LongestPause)) NextStep = now;
        if (FriendsUntil > now.AddMinutes(1)) FriendsUntil = now;
        if (Ready > now) Ready = now;
        if (Begun > now) Begun = now;
        foreach (var one in Members)
        {
            if (one.Gone > now) one.Gone = now;
            if (one.LastFight > now) one.LastFight = now;
        }
    }

    /// <summary>Removes a member. After the leader, the member who has been there longest leads the party.</summary>
    public void Leave(PartyMember one)
    {
        Members.Remove(one);
        if (Leader == one.Id && Members.Count > 0) Leader = Members[0].Id;
    }

    public void AddFight(Fight fight)
    {
        if (Fights.Count == MostFights) Fights.RemoveAt(0);
        Fights.Add(fight);
    }

    /// <summary>Removes bots until there is a place for each invited player.</summary>
    public void MakeRoom()
    {
        while (!HasFreePlace && Begun == null && Members.FindLast(one => one.Id < 0 && one.Id != Leader) is { } last)
            Leave(last);
    }

    /// <summary>An invitation that hasn't been answered yet.</summary>
    /// <param name="Sender">Nickname of the player who has sent it.</param>
    public sealed record OpenInvitation(long Guest, string Sender, DateTime End);

    /// <summary>A fight that a member has reported.</summary>
    /// <param name="Time">Time of the report.</param>
    public sealed record Fight(string Nickname, int Place, bool IsWon, DateTime Time);

    /// <summary>A member's call for company or help.</summary>
    /// <param name="End">Time until which the members' maps show it.</param>
    public sealed record Signal(string Nickname, int Place, int Kind, DateTime End);

    /// <summary>A chat phrase that a member has said.</summary>
    /// <param name="Number">Number of the phrase.</param>
    public sealed record Phrase(string Nickname, int Number, DateTime Time);

    /// <summary>A player or a bot in the party.</summary>
    /// <param name="Id">ID of the account, negative for a bot.</param>
    public sealed record PartyMember(long Id)
    {
        public bool IsReady { get; set; }

        /// <summary>Number of fights that this member has won in the conquest. It is only counted for bots.</summary>
        public int Won { get; set; }

        /// <summary>
        /// End of this member's last fight, or start of the conquest before the first one. It is only stored for bots.
        /// </summary>
        public DateTime LastFight { get; set; }

        /// <summary>Time since which this member has been disconnected; null while connected.</summary>
        public DateTime? Gone { get; set; }
    }
}
