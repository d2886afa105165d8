using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.UIPopupManager;

namespace Fablemarch.Lobby.Tests;

/// <summary>A player who clicks again and again until something has happened. This has the same effect as a single click.</summary>
public sealed class DoubleClickTests : InventoryBed
{
    /// <summary>How to get to a control, the control, and the requests that one click on it sends.</summary>
    sealed record Aim(Action<DoubleClickTests> Enter, string Control, string Sends = "");

    static readonly Dictionary<string, Aim> aims = new()
    {
        ["ramble offered"] = new(player => player.Ramble(), "DownPanels/0/Long"),
        ["ramble paid"] = new(player => player.Ramble("DownPanels/0/Long"), "DownPanels/1/Yes", "HeroExplorationStart"),
        ["ramble under way"] = new(player => player.Ramble("DownPanels/0/Long", "DownPanels/1/Yes"), "DownPanels/2/Stop"),
        ["ramble ended"] = new(player => player.Ramble("DownPanels/0/Long", "DownPanels/1/Yes", "DownPanels/2/Stop"), "DownPanels/3/Yes", "HeroExplorationStart"),
        ["research"] = new(player => player.Research(), "Start", "ResearchReward"),
        ["letters"] = new(player => player.Open(View.message, "message"), "Letters/ReceiveAll", "MessageRecvAll"),
        ["present of a guide"] = new(player => player.Map(), "EventStages/1", "StageReward"),
        ["clan created"] = new(player => player.NameClan("OddSocks"), "ClanListView/Left/Found/ClanCreateButton", "ClanCreate"),
        ["clan joined"] = new(player => player.Clans("ClanListView/Right/View/Content/TeaAndMaps/Info"), "MemberView/Left/JoinButton", "ClanJoin"),
        ["list of clans"] = new(player => player.Clans(), "ClanListView/Tabs/Row/List"),
        ["roll-call"] = new(player => player.Clans("ClanListView/Right/View/Content/TeaAndMaps/Info", "MemberView/Left/JoinButton", "Answers/Ok"),
            "MainView/Answer", "ClanAttendance"),
        ["review"] = new(player => player.Review(), "Sheet/Yes", "AnalyticsHeroReview"),
        ["reward"] = new(player => player.Reveal(), "Again/Ok"),
        ["calendar"] = new(player => player.Open(POP_UP_KIND.ATTENDANCE), "Attendance/Close"),
        ["goggles"] = new(player => player.Open(POP_UP_KIND.SMART_GOGGLE), "Close"),
        ["notes"] = new(player => player.Open(POP_UP_KIND.DR_SPARK_NOTE), "PopupDrSprakNote/Close"),
        ["event board"] = new(player => player.Open(POP_UP_KIND.EVENT), "EventPopup/Close"),
        ["snack box"] = new(player => player.Open(POP_UP_KIND.PACKAGE), "Close"),
    };

    static IEnumerable<string> Aims => aims.Keys;

    /// <summary>Seconds between two clicks, and until the server answers.</summary>
    static IEnumerable<(float Apart, float Delay)> Paces => Environment.GetEnvironmentVariable("PACES") == "all"
        ? from apart in (float[])[0.1f, 0.2f, 0.3f] from delay in (float[])[0, 0.3f, 2] select (apart, delay)
        : [(0.2f, 0.3f)];

    [Test]
    public async Task Impatient_clicks_do_what_one_click_does([ValueSource(nameof(Aims))] string name,
        [ValueSource(nameof(Paces))] (float Apart, float Delay) pace)
    {
        var aim = aims[name];
        await Begin();
        Change(FillInventory);
        DiscardDataAndSignIn();
        await using var server = new FakeServer { ForwardTo = Server.Address };
        EnterMainView();
        aim.Enter(this);
        Until(() => !IgnoreClicks.isOn && Ui.Reaches(aim.Control), aim.Control, 20, step: 0.1f);
        int before = Changes(server).Count;
        var view = Lobby.NowView();

        if (pace.Delay > 0) server.ReplyGate = new();
        Ui.Click(aim.Control);
        ClickAgain(server, pace.Apart, pace.Delay);
        Assert.That(string.Join(' ', Changes(server).Skip(before)), Is.EqualTo(aim.Sends));
        Assert.That((Lobby.NowView(), Lobby.IsChangingView()), Is.EqualTo((view, false)));
        CheckAccount();
    }

    /// <summary>Clicks at the same place until 0.7 s after the reply.</summary>
    void ClickAgain(FakeServer server, float apart, float delay)
    {
        var late = Task.CompletedTask;
        float next = apart;
        for (float passed = 0; passed < delay + 0.7f; passed += FrameTime)
        {
            if (passed >= next)
            {
                Ui.Pointer.Down(Ui.Pointer.At);
                Ui.Pointer.Up(Ui.Pointer.At);
                next += apart;
            }
            if (server.ReplyGate == null) WaitForReplies();
            else if (passed < delay) late = Task.WhenAll(late, Loop.TakeExpected());
            else
            {
                server.ReplyGate.SetResult();
                server.ReplyGate = null;
                late.Wait();
            }
            Frame();
        }
        SecondsOnline(1);
    }

    /// <summary>Names of the requests that have changed something.</summary>
    static List<string> Changes(FakeServer server)
    {
        lock (server.Requests)
            return [.. server.Requests.Select(request => request.Split(' ')[0].Split('/')[^1])
                .Where(name => typeof(HttpHandler).Assembly.GetType($"{typeof(HttpHandler).Namespace}.{name}")?.IsSubclassOf(typeof(BackgroundRequest)) == false)];
    }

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
        Loop.Scenes.Get<ResearchView>()!.HeroList.RowOf(0)!.Part("Study/ResearchButton").Name = "Start";
    }

    void Map()
    {
        Open(View.world);
        Loop.Scenes.Get<WorldView>()!.MapScroll.Offset = new(700, 0);
    }

    void Ramble(params string[] before)
    {
        var hero = HeroData.HEROES_LIST.First(hero => hero.IsOwn && !LineupManager.Instance.IsLineup(hero.ID, useSlot: false));
        (hero.Rank, hero.Tech) = (30, 30);
        Change(account => account.Heroes.ForEach(one => (one.r, one.t) = one.id == hero.ID ? (30, 30) : (one.r, one.t)));
        Open(View.world, WorldView.BuildInitData(WorldView.View.exploration, (int)hero.UNIT_SCRIPT.race));
        Ui.Click(Loop.Scenes.Get<WorldExplorationInfo>()!.Content.Object.Children[0]);
        SecondsOnline(1);
        TapAll(before);
    }

    void Clans(params string[] before)
    {
        Open(View.clan);
        TapAll(before);
    }

    void NameClan(string name)
    {
        Clans();
        Ui.Click("ClanListView/Left/Found/inputClanName");
        Ui.Type(name);
    }

    void Review()
    {
        Open(View.book, BookView.BuildInitData(HeroData.HEROES_LIST.First(hero => hero is { IsOwn: true, Rank: 60 }).ID, showCommentView: false, 0));
        TapAll("CommentRegisterButton");
        Loop.Scenes.Get<BookCommentRegisterPopup>()!.CommentText.Text = "Always on time, never in a hurry.";
    }

    void TapAll(params string[] buttons)
    {
        foreach (string button in buttons)
        {
            Tap(button);
            SecondsOnline(1);
        }
    }

    void Reveal()
    {
        PopupReward.OPEN(null, PopupReward.OpenKind.ball, PopupReward.OpenType.NormalOpen, "", PopupReward.ResourceType.gold, 100, 1, null, null);
        SecondsOnline(5);
    }
}
