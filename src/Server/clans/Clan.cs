using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who marches together. The invented ones begin with the people of content/world/people.json; from then on all live by the same rules.</summary>
sealed class Clan : ISharedRecord
{
    public long Id { get; set; }
    public string Name { get; set; } = "";
    public string Language { get; set; } = "";
    public string Greeting { get; set; } = "";
    public string Notice { get; set; } = "";

    /// <summary>An open one takes whoever comes.</summary>
    public bool IsOpen { get; set; }

    public DateTime Founded { get; set; }
    public List<Member> Members { get; set; } = [];

    /// <summary>They have knocked, the first one first.</summary>
    public List<Member> Waiting { get; set; } = [];

    /// <summary>Invented people who were asked to leave: they do not come again.</summary>
    [JsonPropertyName("SentOff")] public List<long> DismissedBots { get; set; } = [];

    /// <summary>Of how many days it is known who came by.</summary>
    public int DaysSeen { get; set; }

    /// <summary>The minute up to which the invented members have done what they do.</summary>
    public DateTime Seen { get; set; }

    [JsonPropertyName("RollCall")] public ClanAttendanceProgress Attendance { get; set; } = new();
    [JsonPropertyName("Errand")] public ClanMissionProgress Mission { get; set; } = new();
    [JsonPropertyName("Studies")] public ClanResearchProgress Research { get; set; } = new();
    [JsonPropertyName("Garden")] public ClanFriendlyMatches FriendlyMatches { get; set; } = new();

    /// <summary>Until then a clock that had run ahead has led it: of these days nobody is paid by letter again.</summary>
    [JsonPropertyName("Lived")] public DateTime RewardedUntil { get; set; }

    /// <summary>The oldest first.</summary>
    public List<ClanNews> News { get; set; } = [];

    public bool HasRoom => Members.Count < ClanLimits.Members;

    public Member Captain => Members.Find(one => one.Grade == Grade.Captain)!;

    public Member? Find(long account) => Members.Find(one => one.Id == account);

    /// <summary>The clock had run ahead: what was done there is done, and everybody goes on from now.</summary>
    public void TurnBack(DateTime now)
    {
        RewardedUntil = new[] { RewardedUntil, Attendance.Until, Mission.Until }.Max();
        (Founded, Seen) = (Earlier(Founded), default);
        foreach (var one in Members.Concat(Waiting)) one.Since = Earlier(one.Since);
        (Attendance.Until, Mission.Until, Research.Until, FriendlyMatches.Until) =
            (Earlier(Attendance.Until), Earlier(Mission.Until), Earlier(Research.Until), Earlier(FriendlyMatches.Until));
        Research.Working = [.. Research.Working.Select(one => one with { Begun = Earlier(one.Begun), Ends = Earlier(one.Begun) + (one.Ends - one.Begun) })];

        DateTime Earlier(DateTime time) => time > now ? now : time;
    }

    public void Admit(RequestContext context, Member newcomer, string nickname)
    {
        Waiting.RemoveAll(one => one.Id == newcomer.Id);
        Members.Add(newcomer);
        AddNews(context, newcomer.Since, Server.ClanNews.ClanNewsKind.Joined, nickname);
    }

    /// <summary>Pins it to the board, and tells it to whoever is there.</summary>
    public void AddNews(RequestContext context, DateTime time, ClanNews.ClanNewsKind kind, string first = "", string second = "")
    {
        News.Add(new(time, kind, first, second));
        ClanChannel.Tell(context, this, News[^1]);
        if (News.Count > Server.ClanNews.Most) News.RemoveAt(0);
    }
}
