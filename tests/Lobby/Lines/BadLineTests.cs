namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A bad line costs time, and nothing else. <c>LINE=all dotnet test tests/Lobby --filter BadLineTests</c> disturbs each
/// request of the recorded evenings in each way, <c>LINE=HeroMix</c> one of them.
/// </summary>
[InTimeZone("UTC")]
public sealed class BadLineTests : BadLineBed
{
    static readonly string? chosen = Environment.GetEnvironmentVariable("LINE");

    /// <summary>The requests of a normal run.</summary>
    static readonly TestCaseData[] important =
    [
        new("ClanInfo", LineFault.Undelivered), // This request changes nothing on the server.
        new("HeroMix", LineFault.ReplyLost),
        new("MessageRecvAll", LineFault.ReplyCut),
        new("TodayHeroPurchase", LineFault.Silence),
        new("StageStart", LineFault.Silence),
        new("BallOpen", LineFault.LateReply),
    ];

    /// <summary>The last undisturbed course. All faults of a request are compared with the same one.</summary>
    static (string Request, Moment Moment)? last;

    static IEnumerable<TestCaseData> Cases => chosen == null ? important
        : from request in FindRequests()
          where chosen == "all" || chosen == request.Name
          orderby request.Name
          from fault in Enum.GetValues<LineFault>()
          where fault != LineFault.None
          select new TestCaseData(request.Name, fault);

    [TestCaseSource(nameof(Cases))]
    public async Task Disturbed_request_costs_only_time(string name, LineFault fault)
    {
        var request = FindRequests().First(one => one.Name == name);
        if (last?.Request != name) last = (name, await Play(request, LineFault.None));
        var usual = last.Value.Moment;
        Assert.That(Compare(usual, await Play(request, fault, usual)), Is.Empty);
    }
}
