/*
 * Checks that a message has the same effect over a broken connection as over a good one. A case
 * first plays its Situation over a good line and keeps the text from Describe in expected. Then it
 * starts afresh, breaks the line through ConnectionProxy while the message is sent, mends it, and
 * waits until the description is equal again. Cases whose end may differ compare the party shown
 * with the party stored instead. Frame collects the texts of popups for the description, and
 * EndConnections cleans up between the two runs and after each test.
 */
using System.Text;
using System.Text.Json.Nodes;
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

    /// <summary>
    /// Factor for the times after which game and server notice a silent connection. It makes the tests shorter.
    /// </summary>
    const float QuickPings = 0.2f;

    /// <summary>
    /// Messages of the player, and those that he receives when another player does something. The most important ones
    /// come first.
    /// </summary>
    static readonly Dictionary<string, (Situation Before, Action<LostMessageTests> Act)> all = new()
    {
        ["NormalChat"] = (Situation.Alone, static _ => Talk.Say("Hello?", toClan: false)),
        ["NormalChatReport"] = (Situation.Alone, static _ => NormalChatReport.REQ(Friend, 0)),
        ["ClanExile to the player"] =
            (Situation.Alone, static test => test.friend.Ask("Game/ClanExile", ("nickname", "Ada"))),
        ["ClanAnswer to the player"] =
            (Situation.Applicant, static test => test.friend.Ask("Game/ClanAccept", ("nickname", "Ada"))),
        ["ConquestCreate"] = (Situation.Alone, static _ => Party.OnClickCreate(0, sceret: true)),
        ["ConquestInvite to the player"] =
            (Situation.FriendLeads, static test => test.SendAsFriend("ConquestInvite", new { nickname = "Ada" })),
        ["ConquestExit"] = (Situation.Together, static _ => Party.ExitParty()),

        ["NormalMacroChat"] = (Situation.Alone, static _ => NormalMacroChat.REQ(1)),
        ["NormalMacroChat to the player"] =
            (Situation.Alone, static test => test.SendAsFriend("NormalMacroChat", new { msg = 1 })),
        ["SystemChat"] = (Situation.Alone, static _ => Talk.AddItemInfo(HeroData.GET(1)!.Item!.ID)),
        ["SystemChat to the player"] = (Situation.Alone, static test => test.SendAsFriend("SystemChat",
            new { kind = $"{(int)ChattingPopupManager.Kind.Looting}", data = Encode(friendsFind) })),
        ["ClanChat"] = (Situation.Alone, static _ => Talk.Say("Anybody here?", toClan: true)),
        ["ClanMacroChat"] = (Situation.Alone, static _ => ClanMacroChat.REQ(1)),
        ["ClanMacroChat to the player"] =
            (Situation.Alone, static test => test.SendAsFriend("ClanMacroChat", new { msg = 1 })),
        ["ClanEventChat"] =
            (Situation.Alone, static _ => Talk.AddLooting(RewardPlace.Ball, new AddResourceData().AddHero(1), "")),
        ["ClanEventChat to the player"] =
            (Situation.Alone, static test => test.SendAsFriend("ClanEventChat", new { data = Encode(friendsFind) })),
        ["NormalChat to the player"] =
            (Situation.Alone, static test => test.SendAsFriend("NormalChat", new { msg = "Tea?" })),
        ["ClanChat to the player"] =
            (Situation.Alone, static test => test.SendAsFriend("ClanChat", new { msg = "Tea?" })),
        ["ClanAppointment to the player"] =
            (Situation.Alone, static test => test.friend.Ask("Game/ClanAppointment", ("nickname", "Ada"))),
        ["ExitMember to the player"] = (Situation.Alone, static test => test.friendConnections[1].Dispose()),
        ["Connect to the player"] = (Situation.FriendAway, static test => test.ConnectFriend("Connect")),

        ["ConquestJoin"] = (Situation.Alone, static test =>
        {
            // Joining takes two steps: the search, and then Yes in the box that it opens.
            Party.OnClickSearch(0);
            test.Tap("Answers/Yes");
        }),
        ["ConquestInvite"] = (Situation.Leading, static _ => ConquestInvite.REQ(Friend)),
        ["ConquestInviteJoin"] = (Situation.Invited, static _ => ConquestInviteJoin.REQ(Friend)),
        ["ConquestInviteJoin to the player"] =
            (Situation.Inviting, static test => test.SendAsFriend("ConquestInviteJoin", new { nickname = "Ada" })),
        ["ConquestInviteDecline"] = (Situation.Invited, static _ => ConquestInviteDecline.REQ(Friend)),
        ["ConquestInviteDecline to the player"] =
            (Situation.Inviting, static test => test.SendAsFriend("ConquestInviteDecline", new { nickname = "Ada" })),
        ["ConquestReady"] = (Situation.Guest, static _ => Party.OnClickReady()),
        ["ConquestReady to the player"] =
            (Situation.Together, static test => test.SendAsFriend("ConquestReady", new { ready = true })),
        ["ConquestSecret"] = (Situation.Leading, static _ => Party.ChangeSecret()),
        ["ConquestSecret to the player"] =
            (Situation.Guest, static test => test.SendAsFriend("ConquestSecret", new { secret = false })),
        ["ConquestMandate"] = (Situation.Together, static _ => ConquestMandate.REQ(Friend)),
        ["ConquestMandate to the player"] =
            (Situation.Guest, static test => test.SendAsFriend("ConquestMandate", new { nickname = "Ada" })),
        ["ConquestExile"] = (Situation.Together, static _ => ConquestExile.REQ(Friend)),
        ["ConquestExile to the player"] =
            (Situation.Guest, static test => test.SendAsFriend("ConquestExile", new { nickname = "Ada" })),
        ["ConquestExit to the player"] =
            (Situation.Together, static test => test.SendAsFriend("ConquestExit", new { })),
        ["ConquestMacroChat"] = (Situation.Together, static _ => ConquestMacroChat.REQ(1)),
        ["ConquestFight"] = (Situation.Marching, static _ =>
        {
            // AddRecord gets only the outcome as an argument, so the log and the place are set
            // before it, as after a fight that was really played.
            UIDataManager.Instance.battleLog = WriteVictory("Ada");
            March.SelectStageId = 1;
            March.AddRecord(isWin: true);
        }),
        ["ConquestRecord to the player"] = (Situation.Marching, static test => test.SendAsFriend("ConquestFight",
            new { place = 1, result = CompressedText.Pack(WriteVictory(Friend)) })),
        ["ConquestRest"] = (Situation.Marching, static _ => March.BuyActionPoint()),
        ["ConquestSignal"] =
            (Situation.Marching, static _ => March.SendSignal(1, ConquestGameManager.SignalKind.Help)),
        ["ConquestSignal to the player"] =
            (Situation.Marching, static test => test.SendAsFriend("ConquestSignal", new { place = 1, signal = 1 })),
    };

    /// <summary>
    /// Messages without a case: those that sign in over each connection, and those of spectators.
    /// </summary>
    static readonly string[] withoutCase = ["NormalConnect", "ConquestLogin", "CheckConnect", "BattleLog"];

    /// <summary>
    /// What the friend has found, as the looting messages carry it. Encode turns it into Base64
    /// before it is sent.
    /// </summary>
    const string friendsFind = """{"hero_id":1,"place":1,"data":""}""";

    /// <summary>Beginning of the messages of each channel, and the one that joins it.</summary>
    static readonly (string Prefix, string Join)[] channels =
        [("Conquest", "ConquestLogin"), ("Clan", "Connect"), ("", "NormalConnect")];

    /// <summary>State after each message over a good connection.</summary>
    static readonly Dictionary<string, string> expected = [];

    /// <summary>
    /// The first three are in the order of channels, so SendAsFriend can use the same index for
    /// both and index 1 is the clan chat. A closed connection stays in the list to keep these
    /// positions, and is disposed again at the end.
    /// </summary>
    readonly List<TestConnection> friendConnections = [];

    /// <summary>Texts of all popups that were shown, except those about a broken connection.</summary>
    readonly Dictionary<SceneObject, string> told = [];

    /// <summary>Whether a popup about a broken connection was shown.</summary>
    bool isCutTold;

    /// <summary>
    /// Null until SignInWithFriend has run for the first time, by which EndConnections recognises
    /// that there is nothing to close.
    /// </summary>
    ConnectionProxy proxy = null!;
    Player friend = null!;
    /// <summary>
    /// The friend's reply to the sign-in, with which the connections to all channels are opened.
    /// </summary>
    JsonNode loginOfFriend = null!;
    /// <summary>
    /// The popup that Frame has seen last. It isn't reset when the popup closes.
    /// </summary>
    SceneObject? lastBox;

    /// <summary>What the two players are doing when one of them sends the message.</summary>
    enum Situation
    {
        /// <summary>The player is a member of the friend's clan, and takes part in no conquest.</summary>
        Alone,

        /// <summary>As <see cref="Alone"/>, but the friend isn't connected to the clan chat.</summary>
        FriendAway,

        /// <summary>He has applied for membership in the friend's clan.</summary>
        Applicant,

        /// <summary>He leads a party.</summary>
        Leading,

        /// <summary>He leads a party, and has invited the friend.</summary>
        Inviting,

        /// <summary>He leads a party in which the friend is.</summary>
        Together,

        /// <summary>The conquest of this party has begun.</summary>
        Marching,

        /// <summary>The friend leads a party.</summary>
        FriendLeads,

        /// <summary>The friend leads a party, and has invited the player.</summary>
        Invited,

        /// <summary>The player is in the friend's party.</summary>
        Guest,
    }

    /// <summary>
    /// Undelivered drops the message and the replies. ReplyLost lets the message reach the server
    /// but drops the reply, so sending it again mustn't act twice. Silence cuts nothing: both sides
    /// have to notice by themselves that the other one no longer answers.
    /// </summary>
    public enum Fault { Undelivered, ReplyLost, Silence }

    /// <summary>
    /// Looked up at each use, as are the two below, because a test signs in more than once.
    /// </summary>
    static ConquestPartyManager Party => ConquestPartyManager.Instance;

    static ConquestGameManager March => ConquestGameManager.Instance;

    static ChattingPopupManager Talk => ChattingPopupManager.Instance;

    /// <summary>Whether the party's screen is open and says that the connection is broken.</summary>
    static bool IsCutShownInRoom =>
        Loop.Current.Scenes.Get<ConquestMainView>() is { Mask.Active: true } room
        && room.Mask.GetBelow<Label>()!.Key == "CONQUEST_CUT";

    /// <summary>
    /// With LINE=all, each message is combined with each of the three faults. Otherwise only the
    /// first seven entries run, with a lost reply, so the order of the dictionary decides what a
    /// normal run covers.
    /// </summary>
    static IEnumerable<TestCaseData> Cases => Environment.GetEnvironmentVariable("LINE") == "all"
        ? from message in all.Keys
          from fault in Enum.GetValues<Fault>()
          select new TestCaseData(message, fault)
        : all.Keys.Take(7).Select(static message => new TestCaseData(message, Fault.ReplyLost));

    /// <summary>
    /// Fails as soon as a kind of message is added without a case. The name up to the first space
    /// counts, so "ClanExile to the player" covers ClanExile, and a case in one direction is
    /// enough.
    /// </summary>
    [Test]
    public void Every_kind_of_message_has_a_case() =>
        Assert.That(Messages.All.Keys.Except(withoutCase).Except(all.Keys.Select(static name => name.Split(' ')[0])),
            Is.Empty);

    [TestCaseSource(nameof(Cases))]
    public async Task Broken_connection_changes_nothing_in_the_end(string message, Fault fault)
    {
        var (situation, act) = all[message];
        // Others have joined the party meanwhile, and the game may have given up sending the message.
        bool isParty = fault == Fault.Silence && message.StartsWith("Conquest", StringComparison.Ordinal)
            || message == "ConquestJoin";
        string end = "";
        // The run over a good line is needed once for each message: expected is static, so further
        // faults of the same message reuse its text.
        if (!isParty && !expected.TryGetValue(message, out end!))
        {
            await SignInWithFriend(situation);
            act(this);
            WaitOnline(4);
            expected[message] = end = Describe();
            // The second run has to begin from the same state as the first. The connections are
            // closed and the test is started anew, or the clan and the chat lines of the first run
            // would remain.
            await EndConnections();
            Start();
        }
        // Set before the connections are opened, so that it holds for them from the beginning.
        if (fault == Fault.Silence) PingTimes.Factor = QuickPings;
        await SignInWithFriend(situation);
        // The faults begin only after the situation is complete, and before the message is sent.
        // Replies are dropped in two of the three cases, requests in just one.
        proxy.LosesRequests = fault == Fault.Undelivered;
        proxy.LosesReplies = fault != Fault.Silence;
        proxy.IsSilent = fault == Fault.Silence;
        act(this);
        if (fault == Fault.Silence)
        {
            // With the shortened pings, 15 seconds of the game take 3 real seconds, which keeps
            // the proportion between both times.
            WaitOnline(15, realTime: QuickPings);
            Assert.That(Nets.IsOpenGameChatting || Nets.IsOpenClanChatting || Nets.IsOpenConquest, Is.False,
                "the chat says that the line is gone");
            // Passes without real time for the server: only the game's own waiting has to run out
            // here.
            Seconds(45);
            Time.Reach(Loop.Clock.Utc);
            // Told either by a popup, which Frame has noted, or by the mask over the party's
            // screen. Without a party there is nothing to tell.
            Assert.That(isCutTold || IsCutShownInRoom || !Party.HasParty, "members of a party are told");
        }
        else WaitOnline(1);
        proxy.LosesRequests = proxy.LosesReplies = proxy.IsSilent = false;
        // Drops the damaged connection, so that the game opens a new one over the mended line.
        // After a silence, the game has already given it up by itself.
        if (fault != Fault.Silence) proxy.Cut();
        if (message == "ConquestJoin") Until(() => Party.HasParty, "the party", step: 0.1f);
        // Waits up to 30 seconds of the game for the states to agree, and stops as soon as they
        // do.
        for (int i = 0; i < 60 && Now() != Aim(); i++) WaitOnline(0.5f);
        // The agreement has to last: a message that is delivered twice might change the state only
        // now.
        WaitOnline(2);
        Assert.That(Now(), Is.EqualTo(Aim()));

        string Now() => isParty ? DescribeShownParty() : Describe();

        // For a party, the aim is read from the server again at each comparison, since it can
        // still change. Otherwise it is the fixed text of the good run.
        string Aim() => isParty ? DescribeStoredParty() : end;
    }

    /// <summary>
    /// Runs after each test, and also in the middle of one, between the good and the broken run.
    /// </summary>
    [TearDown]
    public async Task EndConnections()
    {
        if (proxy is null) return; // No test has connected yet.
        // The factor is shared by all tests, so the shortened times must not outlast the case that
        // needs them.
        PingTimes.Factor = 1;
        friendConnections.ForEach(one => one.Dispose());
        friendConnections.Clear();
        friend.Dispose();
        await proxy.DisposeAsync();
    }

    /// <summary>
    /// Looks at the popup after each frame, because one may come and go between two steps of a
    /// test. The text is stored by box, so a box that changes its text is kept once, with the
    /// latest one.
    /// </summary>
    protected override void Frame()
    {
        base.Frame();
        // A message takes precedence over an alarm, so only one of them is noted in a frame.
        Component? shown = Loop.Scenes.Get<PopupMessage>();
        if (shown == null) shown = Loop.Scenes.Get<PopupAlarm>();
        if (shown == null) return;
        var box = shown.Object;
        bool isNew = box != lastBox;
        lastBox = box;
        var labels = new List<Label>();
        box.CollectBelow(labels);
        string text = string.Join(' ', labels.Select(label => label.Text));
        string[] aboutLine = [Lang.MSG("CONQUEST_NOBODY_THERE"), Lang.MSG("CONQUEST_CUT")];
        if (aboutLine.Any(text.Contains)) isCutTold = true;
        else if (isNew || told.ContainsKey(box)) told[box] = text;
    }

    /// <summary>Signs in two players of a clan, which the friend leads.</summary>
    async Task SignInWithFriend(Situation situation)
    {
        await Begin();
        friend = new Player(Server, "there");
        friend.Register(Friend);
        bool isApplicant = situation == Situation.Applicant;
        // Writes the clan and the accounts straight into the store, which spares the requests for
        // founding and joining. It has to happen before both players sign in, as they load this
        // state then.
        using (var store = new AccountStore(Accounts))
            store.RunTransaction(() =>
            {
                var (player, leader) = (store.ByNickname("Ada")!, store.ByNickname(Friend)!);
                foreach (var account in (Account[])[player, leader])
                {
                    account.Gold = 40_000;
                    account.Heroes.ForEach(hero => (hero.r, hero.t) = (80, 80));
                    // The first five heroes form the lineup for the conquest, which WriteVictory
                    // reads later.
                    account.Lineups[LineupKind.Conquest].line_up[0] =
                        string.Join(',', account.Heroes.Take(5).Select(hero => hero.id));
                }
                var clan = new Clan { Name = "OddSocks", Founded = Loop.Clock.Utc,
                    Members = [new() { Id = leader.Id, Grade = Grade.Captain }] };
                (isApplicant ? clan.Waiting : clan.Members).Add(new() { Id = player.Id });
                store.Clans.Add(clan);
                return true;
            });
        // One sign-in serves all of the friend's connections.
        loginOfFriend = friend.SignIn();
        // The friend connects before the proxy exists, so only the player's line breaks. The order
        // of channels fixes the positions in friendConnections.
        foreach (var (_, join) in channels) ConnectFriend(join);
        proxy = new ConnectionProxy(Server.Address) { KeepsRequests = true };
        // Comes after the proxy, so that the connections opened by the sign-in run over it.
        DiscardDataAndSignIn();
        Party.ConnectSocket();
        // An applicant isn't in the clan yet and has no clan chat, so waiting for it would fail.
        Until(() => Nets.IsOpenGameChatting && Nets.IsOpenConquest && (isApplicant || Nets.IsOpenClanChatting),
            "the connections");
        // The friend can invite the player only after this reply.
        Until(() => Nets.CONQUEST.Socket is { Handled: > 0 }, "the reply to the login");
        if (situation == Situation.FriendAway)
        {
            friendConnections[1].Dispose();
            Until(() => !ClanData.Instance.connect_member_list.Contains(Friend), "the friend is away");
        }
        // The situations in which the player leads. A leader alone invites nobody; the other three
        // invite the friend here.
        if (situation is Situation.Leading or Situation.Inviting or Situation.Together or Situation.Marching)
        {
            Party.OnClickCreate(0, sceret: true);
            Until(() => Party.HasParty, "the party");
            if (situation != Situation.Leading) ConquestInvite.REQ(Friend);
        }
        else if (situation is Situation.FriendLeads or Situation.Invited or Situation.Guest)
        {
            SendAsFriend("ConquestCreate", new { rank = 0, secret = true });
            if (situation != Situation.FriendLeads) SendAsFriend("ConquestInvite", new { nickname = "Ada" });
        }
        WaitOnline(1.1f); // Lines of the same second could have another order after a reconnect.
        if (situation is Situation.Together or Situation.Marching) SendAsFriend("ConquestInviteJoin", new { nickname = "Ada" });
        if (situation == Situation.Guest) ConquestInviteJoin.REQ(Friend);
        // The second member must have arrived at the player's side too, or the message under test
        // could overtake the join.
        if (situation is Situation.Together or Situation.Guest or Situation.Marching)
            Until(() => Party.UserList.Count == 2, "both players");
        if (situation == Situation.Marching)
        {
            // The player leads this party, so the friend's readiness is what is missing for the
            // start.
            SendAsFriend("ConquestReady", new { ready = true });
            Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.1f);
            WaitOnline(4); // The server refuses a victory that comes sooner.
        }
        // Popups of the preparation are no result of the message, and would differ between the
        // runs.
        told.Clear();
        isCutTold = false;
    }

    /// <summary>
    /// Blocks until the connection is open, so it can be used in the cases, which aren't
    /// asynchronous.
    /// </summary>
    void ConnectFriend(string join) => friendConnections.Add(TestConnection.Open(loginOfFriend, join).Result);

    /// <summary>
    /// Takes the first channel whose prefix fits: ConquestReady goes to index 0, ClanChat to 1, and
    /// SystemChat to 2. The empty prefix fits every name and must therefore stay last. Waits until
    /// the message is answered, so the friend's actions keep their order.
    /// </summary>
    void SendAsFriend(string message, object payload) =>
        friendConnections[Array.FindIndex(channels,
            channel => message.StartsWith(channel.Prefix, StringComparison.Ordinal))]
            .SendAndWait(message, payload).Wait();

    /// <summary>Lets game time pass, and gives the server real time to answer.</summary>
    /// <param name="realTime">Real time for each second of the game.</param>
    void WaitOnline(float seconds, float realTime = 0.15f)
    {
        // Goes frame by frame, so that the game can handle replies in between. At the default
        // ratio, 4 seconds of the game take about 0.6 real seconds.
        for (float left = seconds; left > 0; left -= FrameTime)
        {
            Thread.Sleep(TimeSpan.FromSeconds(FrameTime * realTime));
            Seconds(FrameTime);
            // Brings Time up to the game's clock after each frame, so that neither runs ahead.
            Time.Reach(Loop.Clock.Utc);
        }
    }

    /// <summary>Screen of the player, and his account on the server.</summary>
    string Describe()
    {
        using var store = new AccountStore(Accounts);
        var (clan, player) = (ClanData.Instance, ReadAccount());
        // SignInWithFriend has added the clan, so the first one found is taken as the clan of the
        // two players.
        var stored = store.RunTransaction(() => store.Clans.Find(_ => true)!);
        // Both the screen and the stored state are included, so a case fails if only one of them
        // is wrong. Names of those online are sorted, because their order may change with a
        // reconnect.
        return string.Join('\n', [
            $"clan: {clan.state} {clan.GetJoinedClanName()} {clan.clanGrade}",
            $"online: {string.Join(' ', clan.connect_member_list.Order())}",
            .. Describe("all", Talk.AllChatDataList), .. Describe("clan", Talk.ClanChatDataList),
            .. ChattingPopupManager.GetUnsent(toClan: false).Select(line => $"unsent: {line.contents}"),
            .. told.Values.Select(text => $"told: {text}"),
            $"party: {Party.isSecret} {DescribeShownParty()}",
            $"party on the server: {DescribeStoredParty()}",
            $"clan on the server: {string.Join(' ', stored.Members.Select(one => $"{one.Id} {one.Grade}"))}",
            $"muted: {string.Join(' ', player.Today.Unheard)}",
        ]);

        // Keeps the lines of the two players and the clan's events. Lines of others would depend
        // on the moment and not on the message.
        static IEnumerable<string> Describe(string list, IEnumerable<ChattingPopupManager.ChatData> lines) =>
            lines.Where(line => line.nickname is "Ada" or Friend || line.kind == ChattingPopupManager.Kind.ClanEventChat)
                .Select(line => $"{list}: {line.nickname} {line.contents}");
    }

    /// <summary>
    /// Has to give the same text as DescribeStoredParty for the same state, since the two are
    /// compared as strings. The details of the conquest are added only while it is running.
    /// </summary>
    static string DescribeShownParty()
    {
        string party = DescribeParty(UserData.Instance.Gold, Party.HasParty ? Party.masterNickname : "",
            Party.UserList.Select(one => (one.nickname, one.isReady)));
        return Party.NowState != ConquestPartyManager.State.Game ? party
            : party + DescribeMarch(March.Won, March.ActionPoint,
                March.Records.Select(fight => (fight.nickname, fight.id, fight.result)),
                March.StageData.Where(place => place.signal != ConquestGameManager.SignalKind.None)
                    .Select(place => (place.id, (int)place.signal)));
    }

    static string DescribeStoredParty()
    {
        using var store = new AccountStore(Accounts);
        return store.RunTransaction(() =>
        {
            var player = store.ByNickname("Ada")!;
            // Null if the player is in no party. The description then has an empty leader and no
            // members, as on the screen without a party.
            var party = store.Parties.Find(one => one.Find(player.Id) != null);
            string text = DescribeParty(player.Gold, NameOf(party?.Leader ?? 0),
                party?.Members.Select(one => (NameOf(one.Id), one.IsReady)) ?? []);
            // True without a party as well as for one that hasn't begun.
            return party?.Begun == null ? text
                : text + DescribeMarch(player.Conquest!.Wins.Sum(), player.Conquest.Feet,
                    party.Fights.Select(fight => (fight.Nickname, fight.Place, fight.IsWon)),
                    party.Signals.Where(call => call.End > Loop.Current.Clock.Utc)
                        .Select(call => (call.Place, call.Kind)));
        });

        // Positive numbers are players and the others are looked up among the bots. A number that
        // isn't found, such as the 0 for no party, gives an empty name.
        string NameOf(long id) =>
            (id > 0 ? store.Summaries.Find(id)?.Nickname : GameContent.Find().Bots.FindById(id)?.nickname) ?? "";
    }

    /// <summary>
    /// Shared by both descriptions, so a change of the format can't make them differ. Members are
    /// written in the given order, which thus has to agree too.
    /// </summary>
    static string DescribeParty(int gold, string leader, IEnumerable<(string Nickname, bool IsReady)> members) =>
        $"{gold} gold, led by {leader}: {string.Join(", ", members)}";

    static string DescribeMarch(int won, int actionPoints, IEnumerable<(string Nickname, int Place, bool IsWon)> fights,
        IEnumerable<(int Place, int Signal)> signals) =>
        $"; won {won}, {actionPoints} action points; {string.Join(", ", fights)}; {string.Join(", ", signals)}";

    /// <summary>Log of the shortest fight that a player can win at the first place of the map.</summary>
    static string WriteVictory(string nickname)
    {
        var content = GameContent.Find();
        var stage = content.Stages[content.ConquestRows[1].Stage];
        int[] foes = [.. content.EnemiesOf(stage, stage.Pages + 2)];
        using var store = new AccountStore(Accounts);
        // Copied to an array inside the transaction, so the lineup is read completely before it
        // ends.
        HeroInfo[] lineup = store.RunTransaction(() =>
            store.ByNickname(nickname)!.GetLineup(LineupKind.Conquest).ToArray());
        // One piece for each enemy, so all of them fall. They are numbered from 5, after the five
        // places of the lineup: the first enemy is 5, the second 6.
        string falls = string.Concat(foes.Select((_, i) => $"0,500,{i + 5},11:0,500,0,6&11,1:"));
        // Uses the first hero of the lineup, so the lineup must not be empty.
        return BattleLogText.WriteBattle(lineup, foes, $"0,0,0,39&{lineup[0].id},0,0,0:{falls}0,1200,run,13&0:");
    }

    static string Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));
}
