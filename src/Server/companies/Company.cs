using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who marches together. The invented ones begin with the people of content/world/people.json; from then on all live by the same rules.</summary>
sealed class Company : IShared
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
    public List<long> SentOff { get; set; } = [];

    /// <summary>Of how many days it is known who came by.</summary>
    public int DaysSeen { get; set; }

    /// <summary>The minute up to which the invented members have done what they do.</summary>
    public DateTime Seen { get; set; }

    public RollCall RollCall { get; set; } = new();
    public Errand Errand { get; set; } = new();
    public CompanyStudies Studies { get; set; } = new();
    public Garden Garden { get; set; } = new();

    /// <summary>Until then a clock that had run ahead has led it: of these days nobody is paid by letter again.</summary>
    public DateTime Lived { get; set; }

    /// <summary>The oldest first.</summary>
    public List<News> News { get; set; } = [];

    public bool HasRoom => Members.Count < CompanyLimits.Members;

    public Member Captain => Members.Find(one => one.Grade == Grade.Captain)!;

    public Member? Find(long account) => Members.Find(one => one.Id == account);

    /// <summary>The clock had run ahead: what was done there is done, and everybody goes on from now.</summary>
    public void TurnBack(DateTime now)
    {
        Lived = new[] { Lived, RollCall.Until, Errand.Until }.Max();
        (Founded, Seen) = (Earlier(Founded), default);
        foreach (var one in Members.Concat(Waiting)) one.Since = Earlier(one.Since);
        (RollCall.Until, Errand.Until, Studies.Until, Garden.Until) =
            (Earlier(RollCall.Until), Earlier(Errand.Until), Earlier(Studies.Until), Earlier(Garden.Until));
        Studies.Working = [.. Studies.Working.Select(one => one with { Begun = Earlier(one.Begun), Ends = Earlier(one.Begun) + (one.Ends - one.Begun) })];

        DateTime Earlier(DateTime time) => time > now ? now : time;
    }

    public void Admit(Call call, Member newcomer, string nickname)
    {
        Waiting.RemoveAll(one => one.Id == newcomer.Id);
        Members.Add(newcomer);
        Tell(call, newcomer.Since, Server.News.Of.Joined, nickname);
    }

    /// <summary>Pins it to the board, and tells it to whoever is there.</summary>
    public void Tell(Call call, DateTime time, News.Of kind, string first = "", string second = "")
    {
        News.Add(new(time, kind, first, second));
        CompanyLine.Tell(call, this, News[^1]);
        if (News.Count > Server.News.Most) News.RemoveAt(0);
    }
}
