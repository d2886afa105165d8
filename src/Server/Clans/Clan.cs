using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// A clan. Bots' clans start with the members listed in content/world/people.json and then follow the same rules as
/// those of players.
/// </summary>
sealed class Clan : ISharedRecord
{
    /// <summary>Minute of the last update since the server was started.</summary>
    DateTime updated;

    public long Id { get; set; }
    public string Name { get; set; } = "";

    /// <inheritdoc cref="AccountSummary.NameShape"/>
    [JsonIgnore] public string NameShape => field ??= NameLetters.ShapeOf(Name);

    public string Language { get; set; } = "";
    public string Greeting { get; set; } = "";
    public string Notice { get; set; } = "";

    /// <summary>Whether new members join at once. Otherwise they must be accepted.</summary>
    public bool IsOpen { get; set; }

    public DateTime Founded { get; set; }
    public List<Member> Members { get; set; } = [];

    /// <summary>Players and bots who have applied, oldest application first.</summary>
    public List<Member> Waiting { get; set; } = [];

    /// <summary>IDs of bots who were rejected or expelled. They don't apply again.</summary>
    [JsonPropertyName("SentOff")] public List<long> DismissedBots { get; set; } = [];

    /// <summary>Number of days since the foundation for which the server has decided whether a bot joins.</summary>
    public int DaysSeen { get; set; }

    /// <summary>Time up to which the actions of bots were simulated.</summary>
    public DateTime Seen { get; set; }

    [JsonPropertyName("RollCall")] public ClanAttendanceProgress Attendance { get; set; } = new();
    [JsonPropertyName("Errand")] public ClanMissionProgress Mission { get; set; } = new();
    [JsonPropertyName("Studies")] public ClanResearchProgress Research { get; set; } = new();
    [JsonPropertyName("Garden")] public ClanFriendlyMatches FriendlyMatches { get; set; } = new();

    /// <summary>
    /// Time up to which the clan was simulated while the clock ran ahead. Rewards for these days aren't sent a second
    /// time.
    /// </summary>
    [JsonPropertyName("Lived")] public DateTime RewardedUntil { get; set; }

    /// <summary>News of the clan, oldest first.</summary>
    public List<ClanNews> News { get; set; } = [];

    public bool HasRoom => Members.Count < ClanLimits.MostMembers;

    /// <summary>
    /// Whether another player can apply. Each applicant makes the clan longer, which every request of a member reads.
    /// </summary>
    public bool HasRoomForApplicant => Waiting.Count < ClanLimits.MostMembers;

    public Member Captain => Members.Find(member => member.Grade == Grade.Captain)!;

    public Member? Find(long account) => Members.Find(member => member.Id == account);

    public bool HasApplicant(long account) => Waiting.Exists(guest => guest.Id == account);

    /// <summary>The members who are bots.</summary>
    public IEnumerable<Bots.Bot> GetBots(GameContent content) =>
        Members.Select(member => content.Bots.FindById(member.Id)).OfType<Bots.Bot>();

    /// <summary>Number of applicants whom a member can accept: 0 if his grade is below mate.</summary>
    public int CountApplicantsFor(long member) => Find(member)!.Grade < Grade.Mate ? 0 : Waiting.Count;

    /// <summary>Begins the update of a minute.</summary>
    /// <returns>False if the clan was already updated in this minute.</returns>
    public bool TryBeginUpdate(DateTime minute)
    {
        if (updated == minute) return false;
        updated = minute;
        return true;
    }

    /// <summary>Corrects the simulated times after the clock ran ahead. What has happened meanwhile stays.</summary>
    public void CorrectFutureTimes(DateTime now)
    {
        RewardedUntil = new[] { RewardedUntil, Attendance.Until, Mission.Until }.Max();
        (Founded, Seen) = (Earlier(Founded), default);
        foreach (var member in Members.Concat(Waiting)) member.Since = Earlier(member.Since);
        Attendance.Until = Earlier(Attendance.Until);
        Mission.Until = Earlier(Mission.Until);
        Research.Until = Earlier(Research.Until);
        FriendlyMatches.Until = Earlier(FriendlyMatches.Until);
        Research.Working = [.. Research.Working.Select(research =>
            research with { Begun = Earlier(research.Begun),
                Ends = Earlier(research.Begun) + (research.Ends - research.Begun) })];

        DateTime Earlier(DateTime time) => time > now ? now : time;
    }

    public void Admit(RequestContext context, Member newcomer, string nickname)
    {
        bool isApplicant = Waiting.RemoveAll(member => member.Id == newcomer.Id) > 0;
        Members.Add(newcomer);
        if (isApplicant) ClanChannel.NotifyApplicant(context, this, newcomer.Id, joined: true);
        AddNews(context, newcomer.Since, ClanNewsKind.Joined, nickname);
    }

    /// <summary>Adds news and sends them to the members who are connected.</summary>
    public void AddNews(RequestContext context, DateTime time, ClanNewsKind kind, string first = "",
        string second = "")
    {
        News.Add(new(time, kind, first, second));
        ClanChannel.SendNews(context, this, News[^1]);
        if (News.Count > Server.ClanNews.MostEntries) News.RemoveAt(0);
    }
}
