/*
 * Clicks again and again on controls of the running game and checks that this does no more than
 * one click would. A test calls Enter, which prepares a rich account and returns a FakeServer, and
 * then brings the game to the control through one of the helpers at the end. Tests with a pace can
 * hold the server's replies back with ReplyGate, and Repeat goes on acting while it lets the
 * frames pass and opens the gate on time. The results are read from the requests that FakeServer
 * has listed, from the view or scene that is open, and from the stored account. The tables near
 * the top supply the cases, so a further control needs just a further entry.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;
using Fablemarch.Server;
using static Fablemarch.Game.UIPopupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A player who clicks again and again until something has happened. This has the same effect as a single click.
/// </summary>
public sealed class DoubleClickTests : InventoryBed
{
    /// <summary>
    /// How to get to a control, the control, the requests that one click on it sends, and what must then be visible.
    /// </summary>
    sealed record Aim(Action<DoubleClickTests> Enter, string Control, string Sends = "", string Shows = "");

    /// <summary>
    /// Beginnings of paths that several entries and helpers share. The one for a clan only leads to
    /// something after View.clan has been opened.
    /// </summary>
    const string Tea = "ClanListView/Right/View/Content/TeaAndMaps", Stones = "Stones/View";

    /// <summary>
    /// Each Enter stops just before the click under test. "ramble paid", for example, has already
    /// tapped Long, so that the click on Yes must send one HeroExplorationStart. An empty Sends
    /// isn't a gap: it demands that the clicks send no request that counts as a change. An empty
    /// Shows skips the check of what is visible.
    /// </summary>
    static readonly Dictionary<string, Aim> aims = new()
    {
        ["ramble offered"] = new(player => player.Ramble(), "DownPanels/0/Long"),
        ["ramble paid"] = new(player => player.Ramble("DownPanels/0/Long"), "DownPanels/1/Yes", "HeroExplorationStart"),
        ["ramble under way"] =
            new(player => player.Ramble("DownPanels/0/Long", "DownPanels/1/Yes"), "DownPanels/2/Stop"),
        ["ramble ended"] = new(player => player.Ramble("DownPanels/0/Long", "DownPanels/1/Yes", "DownPanels/2/Stop"),
            "DownPanels/3/Yes", "HeroExplorationStart"),
        ["ramble rewarded"] =
            new(player => player.ReturnFromRamble(), "DownPanels/4/RewardButton", "HeroExplorationEnd"),
        ["research"] = new(player => player.Research(), "Start", "ResearchReward"),
        ["letters"] = new(player => player.Open(View.message, "message"), "Letters/ReceiveAll", "MessageRecvAll"),
        ["present of a guide"] = new(player => player.Map(), "EventStages/1", "StageReward"),
        ["clan created"] =
            new(player => player.NameClan("OddSocks"), "ClanListView/Left/Found/ClanCreateButton", "ClanCreate"),
        ["clan joined"] = new(player => player.Clans($"{Tea}/Info"), "MemberView/Left/JoinButton", "ClanJoin"),
        ["clan joined from the list"] =
            new(player => player.Clans($"{Tea}/ShowGreeting", $"{Tea}/Join"), "Answers/Yes", "ClanJoin"),
        ["list of clans"] = new(player => player.Clans(), "ClanListView/Tabs/Row/List"),
        ["roll-call"] = new(player => player.Clans($"{Tea}/Info", "MemberView/Left/JoinButton", "Answers/Ok"),
            "MainView/Answer", "ClanAttendance"),
        ["review"] = new(player => player.Review(), "Sheet/Yes", "AnalyticsHeroReview"),
        ["reward"] = new(player => player.Reveal(), "Again/Ok"),
        ["calendar"] = new(player => player.Open(POP_UP_KIND.ATTENDANCE), "Attendance/Close"),
        ["goggles"] = new(player => player.Open(POP_UP_KIND.SMART_GOGGLE), "Close"),
        ["notes"] = new(player => player.Open(POP_UP_KIND.DR_SPARK_NOTE), "PopupDrSprakNote/Close"),
        ["event board"] = new(player => player.Open(POP_UP_KIND.EVENT), "EventPopup/Close"),
        ["snack box"] = new(player => player.Open(POP_UP_KIND.PACKAGE), "Close"),
        ["treasure ship"] = new(player => player.Board(), "Ashore"),
        ["trade"] = new(player => player.Stall(), "Wares/Ware1"),
        ["tip"] = new(static _ => { }, "Right/Gold", Shows: "GoldChipToolTip/Sheet"),
        ["menu"] = new(static _ => { }, "Row/ETC", Shows: "ETCContents"),
        ["panel of the lineup"] = new(player =>
            player.Open(View.lineup, LineupView.BuildInitData(LineupManager.KIND.DEFENCE)), "Signs/Formation",
            Shows: "FormationPanel"),
        ["vote"] = new(player => player.Read(HeroData.HEROES_LIST.First(static hero => hero.IsOwn)), "Note/VoteUp",
            "AnalyticsHeroReviewRecommend"),
        ["harder tale"] = new(player => player.Map("WorldStages/13"), "Info/UpgradeButton", "StageUpgrade",
            "WorldStageInfo/Info/DowngradeButton"),
        ["details after a defeat"] = new(player => player.Lose(), "Campfire/ToUnitButton"),
    };

    /// <summary>
    /// How to get to a pair of controls that change a number, both controls, and the label with the number.
    /// </summary>
    static readonly (Action<DoubleClickTests> Enter, string Plus, string Minus, string Number)[] counters =
    [
        (player => player.Open(View.world), "BattlePlusButton", "BattleMinusButton", "BattleCountText"),
        (player => player.Open(View.relayStation), "Till/PlusButton", "Till/MinusButton", "Till/AutoText/Label"),
        (player => player.TakeApart(), "ExceptCountPanel/Plus", "ExceptCountPanel/Minus",
            "ExceptCountPanel/ExceptCount"),
        (player => player.Upgrade(hero => hero.Rank < 10), "UpgradeUI/RankUp", "UpgradeUI/RankDown",
            "UpgradeUI/RankLevel"),
        (player => player.Stall("Wares/Ware1"), "Box/Plus", "Box/Minus", "Box/RewardCountText"),
        (player => player.Donate(), "Mod1/Plus", "Mod1/Minus", "Mod1/Chosen/SelectedCount"),
    ];

    /// <summary>Number of clicks in a series, and frames from one to the next: three clicks a second.</summary>
    const int Clicks = 12, FramesApart = 10;

    /// <summary>
    /// How to get to something that a player clicks again and again, the first control, what is left to do, and how
    /// much of it a series of clicks does. The game hands out a letter every 0.65 s.
    /// </summary>
    static readonly Dictionary<string, (Action<DoubleClickTests> Enter, string Control, Func<int> Left, int Steps)>
        series = new()
        {
            ["letters"] =
                (player => player.ReadLetters(), "First/GetButton", static () => ReadMail().Count, Clicks / 2),
            ["message boxes"] = (static _ =>
            {
                // One box for each click of the series, so that twelve clicks must answer all
                // twelve. With fewer boxes the last clicks would have nothing left to close.
                for (int i = 0; i < Clicks; i++) PopupMessage.MSG(null, "", $"{i}", modal: true, null);
            }, "Answers/Ok", CountBoxes, Clicks),
            ["pages"] = (player => player.TakeApart(), "TopBar/Back", static () => Lobby.IsMain() ? 0 : 1, 1),
            ["ramble"] = (player => player.Ramble("DownPanels/0/Long"), "DownPanels/1/Yes",
                static () => Enumerable.Range(0, HeroData.EXPLORATION_MAX)
                    .Count(static slot => HeroData.GET_EXPLORATION_HERO(slot) == 0), 1),
        };

    /// <summary>
    /// Gives NUnit the names only, which makes the cases readable. The test looks up the delegates
    /// by name.
    /// </summary>
    static IEnumerable<string> Aims => aims.Keys;

    /// <summary>
    /// As with Aims, each key becomes a case of its own.
    /// </summary>
    static IEnumerable<string> Series => series.Keys;

    /// <summary>Seconds between two clicks, and until the server answers.</summary>
    static IEnumerable<(float Apart, float Delay)> Paces => Environment.GetEnvironmentVariable("PACES") == "all"
        ? from apart in (float[])[0.1f, 0.2f, 0.3f] from delay in (float[])[0, 0.3f, 2] select (apart, delay)
        : [(0.2f, 0.3f)];

    /// <summary>
    /// Runs once for each pair of an aim and a pace. That is one pace by default and nine with
    /// PACES=all, from three intervals and three delays.
    /// </summary>
    [Test]
    public async Task Impatient_clicks_do_what_one_click_does([ValueSource(nameof(Aims))] string name,
        [ValueSource(nameof(Paces))] (float Apart, float Delay) pace)
    {
        var aim = aims[name];
        await using var server = await Enter();
        aim.Enter(this);
        // While clicks are ignored or something covers the control, the first click would be lost,
        // and one of the repeated clicks would take its place unnoticed.
        Until(() => !IgnoreClicks.isOn && Ui.Reaches(aim.Control), aim.Control, 20, step: 0.1f);
        // Entering can send requests too, for example when a ramble is started in order to end it.
        // Only those after this count are compared.
        int before = Changes(server).Count;
        string place = Place;

        // The gate has to be there before the click, or the reply to the first request could
        // arrive before any repeated click.
        if (pace.Delay > 0) server.ReplyGate = new();
        Ui.Click(aim.Control);
        // The first click is already done, so the next one follows after the usual interval. At
        // the default pace four more come, at about 0.2, 0.4, 0.6 and 0.8 s.
        Repeat(Click, server, pace, pace.Apart);
        // The names are joined in the order of the requests. A clan joined twice would give
        // "ClanJoin ClanJoin" and fail, as would a request of another kind.
        Assert.That(string.Join(' ', Changes(server).Skip(before)), Is.EqualTo(aim.Sends));
        // Once a popup has closed, the remaining clicks land on whatever lies below it. They must
        // not lead to another view or scene.
        Assert.That(Place, Is.EqualTo(place));
        // A second click could close again what the first one has opened, such as the menu, so it
        // must still be visible after the last one.
        if (aim.Shows != "") Assert.That(IsVisible(Loop.Scenes.Find(aim.Shows)), aim.Shows);
        if (Loop.Scenes.Get<ClanGuestView>() is { Destroyed: false } clans)
        {
            // If repeated clicks filled the list of clans more than once, active cells with the
            // same name would stand in it. Inactive cells are passed over, as they aren't shown.
            var names = new List<string>();
            foreach (var cell in clans.Content.Object.Children)
                if (cell.Active) names.Add(cell.Name);
            Assert.That(names, Is.Unique);
        }
        CheckAccount();
    }

    /// <summary>Opens the main view of a rich player whose second hero can be upgraded at a risk.</summary>
    async Task<FakeServer> Enter()
    {
        // The order matters: the account is changed first, then the game signs in and loads it,
        // and the main view opens last. The caller owns the returned server and disposes of it.
        await Begin();
        Change(account =>
        {
            FillInventory(account);
            (account.Heroes[1].r, account.Heroes[1].t) = (50, 50);
            // The trade has to be running by the game's own clock, otherwise Stall would have no
            // event to open.
            var today = DateOnly.FromDateTime(Loop.Clock.Utc);
            account.Events.Running = [new(EVENT_KIND.JOE_TRADE, today, today.AddDays(9))];
            account.Events.JoeTrade.Spent = 900_000;
        });
        DiscardDataAndSignIn();
        // Requests are passed on to the real server of the test bed, so they have their true
        // effect, while this one lists them and can delay the replies.
        var server = new FakeServer { ForwardTo = Server.Address };
        EnterMainView();
        return server;
    }

    /// <summary>Whether the middle of an object is visible and nothing covers it.</summary>
    bool IsVisible(SceneObject? thing) =>
        thing.OrNull() is { ActiveInScene: true }
        && Ui.At(thing!.Get<Rect>()!.ScreenBox().Center)?.IsBelow(thing) == true;

    /// <summary>
    /// Describes where the player is, as text to compare before and after the clicks. It includes
    /// whether a change is under way, so a view that is just being left counts as a difference too.
    /// </summary>
    static string Place => UIViewManager.IsOpen
        ? $"{Lobby.NowView()}, changing: {Lobby.IsChangingView()}"
        : $"{GameMaster.Instance.LoadedScene}, ready: {GameMaster.Instance.isLoadingComplete}";

    /// <summary>
    /// The number is read straight after each click, before another frame passes, so a label that
    /// is updated later fails. Each counter needs room for ten steps above its first number.
    /// </summary>
    [Test]
    public async Task Ten_quick_clicks_on_plus_or_minus_count_ten_and_each_is_visible_at_once()
    {
        await using var server = await Enter();
        var screen = new ScreenReader(Loop);
        foreach (var (enter, plus, minus, number) in counters)
        {
            enter(this);
            int first = screen.Number(number);
            foreach (var (button, way) in ((string, int)[])[(plus, 1), (minus, -1)])
            {
                Until(() => !IgnoreClicks.isOn && screen.Find(button) != null, button, 20, step: 0.1f);
                // Read anew for each button: a counter that begins at 1 stands at 11 when the turn
                // of minus comes, and must then go down to 1.
                int before = screen.Number(number);
                // The pointer stays here for all ten clicks, because Click presses wherever the
                // pointer is.
                Ui.Pointer.Move(screen.Find(button)!.At);
                for (int i = 1; i <= 10; i++)
                {
                    Click();
                    Assert.That(screen.Number(number), Is.EqualTo(before + i * way), $"click {i} on {button}");
                    SecondsOnline(0.1f);
                }
            }
            // Ten up and ten down must cancel out. Afterwards all popups are closed, until
            // ClosePopup finds none, so that the next counter isn't covered.
            Assert.That(screen.Number(number), Is.EqualTo(first));
            while (PopupManager.Instance.ClosePopup()) SecondsOnline(0.5f);
        }
    }

    /// <summary>
    /// Here, unlike with the aims, several clicks may count, but each only once the step before is
    /// done.
    /// </summary>
    [Test]
    public async Task Series_of_clicks_takes_one_step_after_the_other([ValueSource(nameof(Series))] string name)
    {
        var (enter, control, left, steps) = series[name];
        await using var server = await Enter();
        enter(this);
        SecondsOnline(1);
        // The tables count what is left to do, so the difference to the count at the end is the
        // number of steps done.
        int before = left();
        Ui.Click(control);
        // The first click is already made, so eleven follow. With letters, clicks come every 0.33
        // s but a letter takes 0.65 s, so every second click counts: the 1st, 3rd, 5th, 7th, 9th
        // and 11th, which makes six.
        for (int clicks = 1; clicks < Clicks; clicks++)
        {
            for (int frame = 0; frame < FramesApart; frame++)
            {
                // Replies are awaited before each frame, so the result depends on the game's own
                // pace and not on how fast the server happens to be.
                WaitForReplies();
                Frame();
            }
            Click();
        }
        SecondsOnline(1);
        Assert.That(before - left(), Is.EqualTo(steps));
    }

    /// <summary>
    /// Needs at least four kinds of rewards, since the first page and those after three clicks must
    /// all differ.
    /// </summary>
    [Test]
    public async Task Each_quick_click_turns_a_page_at_once()
    {
        await using var server = await Enter();
        Open(View.weekly_reward);
        // The set holds the first page from the start. A click that is ignored, or leads back to a
        // page already seen, leaves the set too small.
        var (screen, seen) = (new ScreenReader(Loop), new HashSet<string> { Page() });
        Ui.Pointer.Move(screen.Find("Kinds/Next")!.At);
        for (int pages = 2; pages < 5; pages++)
        {
            Click();
            seen.Add(Page());
            Assert.That(seen, Has.Count.EqualTo(pages));
            SecondsOnline(0.1f);
        }

        // Reads the text that the label displays, not the selected index, because the player must
        // see the new page at once.
        string Page() => Loop.Scenes.Find("Kinds/SelectedContentKindText")!.Get<Label>()!.DisplayedText;
    }

    /// <summary>
    /// The battle begins against the heroes at the selected tombstone, even if the player clicks another one while the
    /// server begins it.
    /// </summary>
    [Test]
    public async Task Battle_is_fought_at_the_tombstone_for_which_it_was_started(
        [ValueSource(nameof(Paces))] (float Apart, float Delay) pace)
    {
        await using var server = await Enter();
        Open(View.world, WorldView.BuildInitData(WorldView.View.tombsone, -1));
        TapAll($"{Stones}/UserDatas/User2");
        // Noted before the battle begins, as the later clicks on the other tombstone might change
        // the selection.
        string rival = LineupManager.Instance.GetTombstoneEnemyNickname()!;
        // The place has to be measured while the tombstones are shown. The pointer moves there
        // after the click on the battle button, and each repeated click hits that spot.
        var other = Loop.Scenes.Find($"{Stones}/UserDatas/User1")!.Get<Rect>()!.ScreenBox().Center;
        if (pace.Delay > 0) server.ReplyGate = new();
        Ui.Click($"{Stones}/HeroLineupController/BattlePanel/BattleButton");
        Ui.Pointer.Move(other);
        Repeat(Click, server, pace, pace.Apart);
        Until(() => BattleContext.IsOpen && BattleContext.Controller?.isStart == true, "the battle");
        // Compares both sides, as the game and the stored battle could each have taken the other
        // player.
        Assert.That((LineupManager.Instance.GetTombstoneEnemyNickname(), ReadAccount().Battle?.Rival),
            Is.EqualTo((rival, rival)));
    }

    /// <summary>
    /// Escape ends a series of upgrades that can fail after the present try, however often it is pressed and whatever
    /// the game is doing.
    /// </summary>
    [Test]
    public async Task Escape_ends_a_series_of_upgrades_after_the_present_try([Values(0.1f, 0.7f, 1.5f)] float begins,
        [ValueSource(nameof(Paces))] (float Apart, float Delay) pace)
    {
        // At the default pace the reply is due after 0.3 s. Escape at 0.1 s therefore comes while
        // the game still waits for it, and at 0.7 or 1.5 s after it.
        await using var server = await Enter();
        Upgrade(static hero => hero.Rank == 50);
        TapAll("RankOverclock", "RankOverclock", "RankOverclock");
        var screen = Loop.Scenes.Get<HeroBookView>()!;
        // Noted before the series starts, since the price of a single try is the measure of how
        // many were made.
        int gold = UserData.Instance.Gold;
        if (pace.Delay > 0) server.ReplyGate = new();
        Ui.Click("UpgradePanel/Buttons/Apply");
        Repeat(() => Ui.Press(Key.Back), server, pace, begins);
        Until(() => screen.Overclock.Hero == null, "the end of the series", step: 0.1f);
        SecondsOnline(1);
        // Exactly one try from 50 to 51 may be paid, whether it succeeds or not. The panel must
        // still be open, so the further presses of Escape must not close it.
        Assert.That((gold - UserData.Instance.Gold, screen.UpgradePanel.Object.ActiveInScene),
            Is.EqualTo((HeroUpgradeScript.GOODS_FOR_RANK(50, 51), true)));
        CheckAccount();
    }

    /// <summary>
    /// Presses at the present position without looking for a control, so it hits whatever is there
    /// by now. The pointer has to be placed beforehand, by Ui.Click or Pointer.Move.
    /// </summary>
    void Click()
    {
        Ui.Pointer.Down(Ui.Pointer.At);
        Ui.Pointer.Up(Ui.Pointer.At);
    }

    /// <summary>Acts again and again, until at least 0.7 s after the reply.</summary>
    /// <param name="next">Seconds until the first time.</param>
    void Repeat(Action act, FakeServer server, (float Apart, float Delay) pace, float next)
    {
        // Gathers the tasks that are expected while the gate is closed. Waiting for them at once
        // would block for ever, as their replies can't come before this same loop opens the gate.
        var late = Task.CompletedTask;
        // With a first action at 0.2 s and a delay of 0.3 s, the loop ends at 1 s. The later of
        // the two counts, so there is time to act both before and after the reply.
        float delay = pace.Delay, end = MathF.Max(next, delay) + 0.7f;
        for (float passed = 0; passed < end; passed += FrameTime)
        {
            if (passed >= next)
            {
                act();
                // Adds to the planned time and not to the time passed, so that rounding up to
                // whole frames doesn't add up.
                next += pace.Apart;
            }
            // Without a gate, replies are awaited in each frame. With one, they are gathered until
            // the delay is over, and then the gate is opened.
            if (server.ReplyGate == null) WaitForReplies();
            else if (passed < delay) late = Task.WhenAll(late, Loop.TakeExpected());
            else
            {
                // The gate must open before the wait, which would otherwise never end. Setting it
                // to null sends the following frames to the first branch.
                server.ReplyGate.SetResult();
                server.ReplyGate = null;
                late.Wait();
            }
            Frame();
        }
        // Leaves time for what the last action has started, so that the caller checks a settled
        // state.
        SecondsOnline(1);
    }

    /// <summary>Names of the requests that have changed something.</summary>
    static List<string> Changes(FakeServer server)
    {
        // The server can add requests meanwhile, so the list is completed inside the lock. The
        // name is what stands between the last slash and the first space. Names without a type
        // beside HttpHandler yield null and are left out, like those of background requests.
        lock (server.Requests)
            return [.. server.Requests.Select(request => request.Split(' ')[0].Split('/')[^1])
                .Where(name =>
                    typeof(HttpHandler).Assembly.GetType($"{typeof(HttpHandler).Namespace}.{name}")?.IsSubclassOf(
                        typeof(BackgroundRequest)) == false)];
    }

    /// <summary>
    /// Waits one more second after the view has come, so that a helper can go on to tap in it
    /// directly.
    /// </summary>
    void Open(View view, string? data = null)
    {
        Lobby.PushView(view, data);
        WaitForView(view);
        SecondsOnline(1);
    }

    void Open(POP_UP_KIND kind)
    {
        GET_POPUP(kind)!.Active = true;
        SecondsOnline(1);
    }

    void Research()
    {
        Open(View.research, "MOD");
        // Controls are found by name, and the rows are built alike. Renaming the button in the
        // first row makes "Start" unambiguous, which is possible only once the view has built its
        // rows.
        Loop.Scenes.Get<ResearchView>()!.HeroList.RowOf(0)!.Part("Study/ResearchButton").Name = "Start";
    }

    void Map(params string[] before)
    {
        Open(View.world);
        // Scrolls before any tap, as the stages that the callers want must be within reach on the
        // map.
        Loop.Scenes.Get<WorldView>()!.MapScroll.Offset = new(700, 0);
        TapAll(before);
    }

    void Ramble(params string[] before)
    {
        // A hero in the lineup is passed over. First throws if no other one is owned.
        var hero =
            HeroData.HEROES_LIST.First(hero => hero.IsOwn && !LineupManager.Instance.IsLineup(hero.ID, useSlot: false));
        (hero.Rank, hero.Tech) = (30, 30);
        // The game has already loaded its heroes, so the same values go into the stored account as
        // well. Otherwise the server would judge the ramble by other values than the game shows.
        Change(account =>
            account.Heroes.ForEach(one => (one.r, one.t) = one.id == hero.ID ? (30, 30) : (one.r, one.t)));
        Open(View.world, WorldView.BuildInitData(WorldView.View.exploration, (int)hero.UNIT_SCRIPT.race));
        Ui.Click(Loop.Scenes.Get<WorldExplorationInfo>()!.Content.Object.Children[0]);
        SecondsOnline(1);
        TapAll(before);
    }

    void ReturnFromRamble()
    {
        Ramble("DownPanels/0/Short", "DownPanels/1/Yes");
        // Both clocks must reach the same time: the game's decides what is shown, and the other
        // one follows it.
        Loop.Clock.Utc += TimeSpan.FromHours(1);
        Time.Reach(Loop.Clock.Utc);
    }

    void Clans(params string[] before)
    {
        Open(View.clan);
        TapAll(before);
    }

    void NameClan(string name)
    {
        Clans();
        // The click selects the field, without which the typed letters would go nowhere.
        Ui.Click("ClanListView/Left/Found/inputClanName");
        Ui.Type(name);
    }

    /// <summary>Opens the page of a hero in the book.</summary>
    void Read(HeroData hero) => Open(View.book, BookView.BuildInitData(hero.ID, showCommentView: false, 0));

    void Review()
    {
        Read(HeroData.HEROES_LIST.First(hero => hero is { IsOwn: true, Rank: 60 }));
        TapAll("CommentRegisterButton");
        // Filled in directly, because the test is about the button that sends the review and not
        // about typing.
        Loop.Scenes.Get<BookCommentRegisterPopup>()!.CommentText.Text = "Always on time, never in a hurry.";
    }

    void TapAll(params string[] buttons)
    {
        // The order counts, as a button may appear only through the tap before it. The second in
        // between gives it time to do so.
        foreach (string button in buttons)
        {
            Tap(button);
            SecondsOnline(1);
        }
    }

    void Reveal()
    {
        // Opened by the test itself without asking the server, which is why the aim "reward"
        // expects no request.
        PopupReward.OPEN(null, PopupReward.OpenKind.ball, PopupReward.OpenType.NormalOpen, "",
            PopupReward.ResourceType.gold, 100, 1, null, null);
        SecondsOnline(5);
    }

    void Board()
    {
        JoeTreasureShip.Open(null);
        SecondsOnline(1);
    }

    /// <summary>
    /// Relies on Enter having made the trade one of the running events.
    /// </summary>
    void Stall(params string[] before)
    {
        EventPopupManager.SetEvent(EVENT_KIND.JOE_TRADE);
        SecondsOnline(1);
        TapAll(before);
    }

    /// <summary>
    /// Adds everything from the filled inventory, so that the counter in the panel has enough to
    /// count. The series "pages" uses the same page to go back from.
    /// </summary>
    void TakeApart()
    {
        Open(View.mod);
        TapAll("Shelf/Right/ToChips", "Source/AddAll");
    }

    static int CountBoxes()
    {
        List<PopupMessage> boxes = [];
        MessageBox.GetParent()!.CollectBelow(boxes);
        return boxes.Count;
    }

    void ReadLetters()
    {
        // As many letters as clicks, so the series is limited by the pace of the game and can't
        // run out of letters.
        Change(account =>
        {
            for (int i = 0; i < Clicks; i++)
                account.AddLetter(new(RewardPlace.StageRandomBall), Loop.Clock.Utc).gold = 10;
        });
        Open(View.message, "message");
        // Gives the first row a name of its own, by which the series finds its button.
        Loop.Scenes.Get<MailList>()!.View.RowOf(0)!.Name = "First";
    }

    /// <summary>Selects something of which the clan's research needs more than ten.</summary>
    void Donate() =>
        Clans($"{Tea}/Info", "MemberView/Left/JoinButton", "Answers/Ok", "MainView/Tabs/Row/Research",
            "ResearchView/Left/Cloth/112", "Detail/TraceButton");

    void Upgrade(Func<HeroData, bool> isWanted)
    {
        // Takes the first owned hero that fits, and throws if there is none. The callers'
        // conditions therefore depend on the heroes that Enter provides.
        int hero = HeroData.HEROES_LIST.First(hero => hero.IsOwn && isWanted(hero)).ID;
        Open(View.hero, HeroBookView.BuildInitData(hero, LineupManager.KIND.MAX, main_to_hero: false));
        TapAll("MenusPanel/Upgrade");
    }

    /// <summary>Loses a battle with weak heroes.</summary>
    void Lose()
    {
        // The heroes are weakened twice, in the stored account and in the game's loaded data, so
        // that both sides agree on them.
        Change(account => account.Heroes.ForEach(hero => (hero.r, hero.t) = (1, 1)));
        foreach (var hero in HeroData.HEROES_LIST.Where(hero => hero.IsOwn)) (hero.Rank, hero.Tech) = (1, 1);
        GameMaster.Instance.SetSelectedStage(15);
        GameMaster.Instance.SceneToWorldWithQuestion();
        // The battle is really fought to its end, hence the far longer limit than for a control to
        // appear.
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        SecondsOnline(5);
    }
}
