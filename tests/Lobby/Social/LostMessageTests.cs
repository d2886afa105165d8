using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Sends messages over a connection that breaks, and compares the result with that of a good connection.
/// <c>LINE=all dotnet test tests/Lobby --filter LostMessageTests</c> sends each message in each way.
/// </summary>
public sealed class LostMessageTests : AccountBed
{
    const string Friend = "Momo";

    /// <summary>Messages of the player, and those that he receives when another player does something.</summary>
    static readonly Dictionary<string, Action<LostMessageTests>> all = new()
    {
        ["NormalChat"] = _ => Talk.Say("Hello?", toClan: false),
        ["NormalChatReport"] = _ => NormalChatReport.REQ(Friend, 0),
        ["ClanChat"] = _ => Talk.Say("Anybody here?", toClan: true),
        ["ClanExile to the player"] = test => test.friend.Ask("Game/ClanExile", ("nickname", "Ada")),
        ["ClanAnswer to the player"] = test => test.friend.Ask("Game/ClanAccept", ("nickname", "Ada")),
        ["NormalMacroChat"] = _ => NormalMacroChat.REQ(1),
        ["SystemChat"] = _ => Talk.AddItemInfo(HeroData.GET(1)!.Item!.ID),
        ["ClanMacroChat"] = _ => ClanMacroChat.REQ(1),
        ["NormalChat to the player"] = test => test.SendAsFriend("NormalChat", new { msg = "Tea?" }),
        ["ClanChat to the player"] = test => test.SendAsFriend("ClanChat", new { msg = "Tea?" }),
        ["ClanAppointment to the player"] = test => test.friend.Ask("Game/ClanAppointment", ("nickname", "Ada")),
        ["ExitMember to the player"] = test => test.friendConnections[1].Dispose(),
    };

    /// <summary>State after each message over a good connection.</summary>
    static readonly Dictionary<string, string> expected = [];

    readonly List<TestConnection> friendConnections = [];
    readonly List<string> told = [];
    ConnectionProxy proxy = null!;
    Player friend = null!;
    Popup? lastPopup;

    public enum Fault { None, Undelivered, ReplyLost, Silence }

    static ChattingPopupManager Talk => ChattingPopupManager.Instance;

    static IEnumerable<TestCaseData> Cases =>
        from message in Environment.GetEnvironmentVariable("LINE") == "all" ? all.Keys : all.Keys.Take(5)
        from fault in Environment.GetEnvironmentVariable("LINE") == "all"
            ? [Fault.Undelivered, Fault.ReplyLost, Fault.Silence]
            : new[] { Fault.Undelivered, Fault.ReplyLost }
        select new TestCaseData(message, fault);

    [TestCaseSource(nameof(Cases))]
    public async Task Broken_connection_changes_nothing_in_the_end(string message, Fault fault)
    {
        bool isApplicant = message.StartsWith("ClanAnswer", StringComparison.Ordinal);
        if (!expected.TryGetValue(message, out string? end))
        {
            await SignInWithFriend(isApplicant);
            all[message](this);
            WaitOnline(1);
            expected[message] = end = Describe();
            await EndConnections();
            Start();
        }
        await SignInWithFriend(isApplicant);
        proxy.LosesRequests = fault == Fault.Undelivered;
        proxy.LosesReplies = fault != Fault.Silence;
        proxy.IsSilent = fault == Fault.Silence;
        all[message](this);
        if (fault == Fault.Silence)
        {
            WaitOnline(15);
            Assert.That(Nets.IsOpenGameChatting || Nets.IsOpenClanChatting, Is.False, "the player is told");
            Seconds(45);
        }
        else WaitOnline(0.3f); // Time for the server to answer.
        proxy.LosesRequests = proxy.LosesReplies = proxy.IsSilent = false;
        if (fault != Fault.Silence) proxy.Cut();
        for (int i = 0; i < 200 && Describe() != end; i++) WaitOnline(0.1f);
        WaitOnline(0.5f);
        Assert.That(Describe(), Is.EqualTo(end));
    }

    [TearDown]
    public async Task EndConnections()
    {
        friendConnections.ForEach(one => one.Dispose());
        friendConnections.Clear();
        friend.Dispose();
        await proxy.DisposeAsync();
    }

    protected override void Frame()
    {
        base.Frame();
        if (Loop.Scenes.Get<PopupMessage>() is not { } box || box.Object.Get<Popup>() == lastPopup) return;
        lastPopup = box.Object.Get<Popup>();
        told.Add(box.Desc!.Text);
    }

    /// <summary>Signs in two players of a clan. The friend leads it.</summary>
    /// <param name="isApplicant">Whether the player still waits for the friend's answer to his application.</param>
    async Task SignInWithFriend(bool isApplicant)
    {
        await Begin();
        friend = new Player(Server, "there");
        friend.Register(Friend);
        using (var store = new AccountStore(Accounts))
            store.RunTransaction(() =>
            {
                Member player = new() { Id = store.FindSummary("ada")!.Id },
                    leader = new() { Id = store.FindSummary(Friend)!.Id, Grade = Grade.Captain };
                var clan = new Clan { Name = "OddSocks", Founded = Loop.Clock.Utc, Members = [leader] };
                (isApplicant ? clan.Waiting : clan.Members).Add(player);
                store.Clans.Add(clan);
                return true;
            });
        var login = friend.SignIn();
        foreach (string channel in (string[])["NormalConnect", "Connect"])
            friendConnections.Add(await TestConnection.Open(login, channel));
        proxy = new ConnectionProxy(Server.Address) { KeepsRequests = true };
        DiscardDataAndSignIn();
        Until(() => Nets.IsOpenGameChatting && (isApplicant || Nets.IsOpenClanChatting), "the connections");
        WaitOnline(1.1f); // Lines of the same second could have another order after a reconnect.
        told.Clear();
    }

    void SendAsFriend(string message, object payload) =>
        friendConnections[message.StartsWith("Clan", StringComparison.Ordinal) ? 1 : 0].SendMessage(message, payload)
            .Wait();

    /// <summary>Runs the game as fast as a real one.</summary>
    void WaitOnline(float seconds)
    {
        for (float left = seconds; left > 0; left -= FrameTime)
        {
            Thread.Sleep(TimeSpan.FromSeconds(FrameTime));
            Seconds(FrameTime);
            Time.Reach(Loop.Clock.Utc);
        }
    }

    /// <summary>What the player sees and what the server has stored.</summary>
    string Describe()
    {
        using var store = new AccountStore(Accounts);
        var (clan, player) = (ClanData.Instance, ReadAccount());
        return string.Join('\n', [
            $"clan: {clan.state} {clan.GetJoinedClanName()} {clan.clanGrade}",
            $"online: {string.Join(' ', clan.connect_member_list.Order())}",
            .. Describe("all", Talk.AllChatDataList), .. Describe("clan", Talk.ClanChatDataList),
            .. ChattingPopupManager.GetUnsent(toClan: false).Select(line => $"unsent: {line.contents}"),
            .. told.Select(text => $"told: {text}"),
            $"server: {store.RunTransaction(() => string.Join(' ', store.Clans.Find(_ => true)!.Members.Select(one => $"{one.Id} {one.Grade}")))}",
            $"muted: {string.Join(' ', player.Today.Unheard)}",
        ]);

        static IEnumerable<string> Describe(string list, IEnumerable<ChattingPopupManager.ChatData> lines) =>
            lines.Where(line => line.nickname is "Ada" or Friend || line.kind == ChattingPopupManager.Kind.ClanEventChat)
                .Select(line => $"{list}: {line.nickname} {line.contents}");
    }
}
