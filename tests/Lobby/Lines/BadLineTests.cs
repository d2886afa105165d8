namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A bad line costs time, and nothing else. <c>LINE=all dotnet test tests/Lobby --filter BadLineTests</c> disturbs each
/// request that a player's game sends in each way, <c>LINE=HeroMix,StageEnd</c> these two.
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
        new("DefenceEnd", LineFault.ReplyLost),
    ];

    static readonly string[] signInRequests =
        ["New", "ReqKey", "ServerList", "CheckAccount", "GuestRegister", "GuestLogin", "Login"];

    /// <summary>The last undisturbed course. All faults of a request are compared with the same one.</summary>
    static (string Request, Moment Moment)? last;

    static IEnumerable<TestCaseData> Cases =>
        chosen == null ? important : Choose(FindRequests().Select(request => request.Name));

    static IEnumerable<TestCaseData> SignInCases =>
        chosen == null ? [new("GuestRegister", LineFault.ReplyLost)] : Choose(signInRequests);

    static IEnumerable<TestCaseData> Choose(IEnumerable<string> requests) =>
        from request in requests
        where chosen == "all" || chosen!.Split(',').Contains(request)
        orderby request
        from fault in Enum.GetValues<LineFault>()
        where fault != LineFault.None
        select new TestCaseData(request, fault);

    [TestCaseSource(nameof(Cases))]
    public async Task Disturbed_request_costs_only_time(string name, LineFault fault)
    {
        var request = FindRequests().First(one => one.Name == name);
        if (last?.Request != name) last = (name, await Play(request, LineFault.None));
        var usual = last.Value.Moment;
        Assert.That(Compare(usual, await Play(request, fault, usual)), Is.Empty);
    }

    [TestCaseSource(nameof(SignInCases))]
    public async Task Disturbed_sign_in_costs_only_time(string name, LineFault fault)
    {
        var (_, usual) = await SignIn(name, LineFault.None);
        var (messages, stored) = await SignIn(name, fault);
        Assert.That(messages + StoredValues.DescribeChanges(usual, stored, "Ada", Loop.Clock.Utc), Is.Empty);
    }
}
