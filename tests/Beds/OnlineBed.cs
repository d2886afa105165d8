using System.Collections.Concurrent;
using System.Diagnostics;
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Tests;

/// <summary>The game with its own server, for what is played through as a player would.</summary>
public abstract class OnlineBed : GameBed
{
    static readonly TimeSpan patience = TimeSpan.FromSeconds(5);

    protected GameServer Server { get; private set; } = null!;

    /// <summary>The server's: it follows the game's clock.</summary>
    protected ManualTimeProvider Time { get; private set; } = null!;

    protected static bool IsResultShown => BattleContext.IsOpen && BattleContext.Field.ResultUIManager is { Destroyed: false, Object.ActiveInScene: true };

    /// <summary>The faults that games have told the server of.</summary>
    protected List<string> Reports { get; } = [];

    /// <summary>What the server has logged: its own faults. A test that provokes one clears it.</summary>
    protected ConcurrentQueue<string> ServerLog { get; } = [];

    [SetUp]
    public Task Connect()
    {
        ServerLog.Clear();
        return ServeFrom(null);
    }

    /// <summary>Starts the server anew, from the accounts in this file.</summary>
    /// <param name="content">The folder of packs that it offers.</param>
    /// <param name="firstDay">Whether newcomers are led through their first day; else they have it behind them.</param>
    /// <param name="dice">The server's random numbers. By default they are seeded, so that a test has the same luck in each run.</param>
    protected async Task ServeFrom(string? accounts, int port = 0, string? content = null, bool firstDay = false, Random? dice = null)
    {
        if (Server != null) await Server.DisposeAsync();
        Time = new ManualTimeProvider(Loop.Clock.Utc);
        Server = await GameServer.Start(port, accounts, ServerLog.Enqueue, Reports.Add, Time, development: true, content, firstDay, dice ?? new(1));
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
    }

    [TearDown]
    public async Task Disconnect()
    {
        await Server.DisposeAsync();
        Assert.That(ServerLog, Is.Empty);
    }

    /// <summary>Exchanges keys and enters by that way.</summary>
    protected void SignIn(Action way)
    {
        if (!ScriptManager.IsCoreLoaded) UIDataManager.Instance.Init();
        bool entered = false;
        TestLogin.succeedCallback = () => entered = true;
        ReqKey.Request("99.99.99", _ => way());
        Until(() => entered && RecordManager.Instance.isLoginComplete, "the login");
    }

    /// <summary>By a name: somebody of content/world/people.json is as far as he is there, anybody else begins.</summary>
    protected void SignInAs(string nickname) => SignIn(() => new TestLoginHandler().login(nickname, null, false));

    /// <summary>The same guest, of whom the game remembers nothing.</summary>
    protected void SignInAnew()
    {
        foreach (Component manager in new Component[] { RecordManager.Instance, LineupManager.Instance, UserRecord.Instance, UserData.Instance })
            manager.Object.DestroyNow();
        SignIn(() => new GuestLoginHandler().login("", null, false));
    }

    /// <summary>Into the lobby, to a view of it, where nothing lies over it any more.</summary>
    /// <param name="data">What a jump hands over to it.</param>
    protected void EnterView(View view, string? data = null)
    {
        if (HttpAgent.SESSION.Count == 0) throw new InvalidOperationException("Nobody has signed in: begin with SignInAs(\"Aladdin\").");
        GameMaster.Instance.SceneToUIFlow(view, data);
        Until(() =>
            UIViewManager.IsOpen
                && GameMaster.Instance.isLoadingComplete
                && UIViewManager.Instance.NowView() == view
                && !UIViewManager.Instance.IsChangingView(),
            $"the view {view}", step: 0.1f);
        CloseGreetings();
    }

    /// <summary>Whoever comes to the square for the first time that day finds a board and a calendar over it, and closes them.</summary>
    protected void CloseGreetings()
    {
        for (int quiet = 0; quiet < 4; quiet++)
        {
            Pass(0.5f); // What is closed can go.
            if (!IgnoreClicks.isOn && PopupManager.Instance.ClosePopup()) quiet = 0;
        }
    }

    /// <summary>How much longer everything takes here than in other tests.</summary>
    protected virtual float Slowness => 1;

    /// <summary>Lets the game run until something holds: answers need real time.</summary>
    /// <param name="realSeconds">Only ends a hang: on a busy machine a battle alone takes many.</param>
    /// <param name="step">So many seconds of the game pass between two looks.</param>
    protected void Until(Func<bool> holds, string what, float realSeconds = 60, float step = FrameTime)
    {
        for (long start = Stopwatch.GetTimestamp(); !holds(); Breathe())
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > realSeconds * Slowness) Assert.Fail($"after {realSeconds * Slowness} seconds still not: {what}");
            TakeAnswers();
            Seconds(step);
            Time.Reach(Loop.Clock.Utc);
        }
    }

    /// <summary>Waits for whatever is asked: else a busy machine's server would seem slow to the game, whose time flies here.</summary>
    protected void TakeAnswers() => Loop.TakeExpected().Wait(patience);

    /// <summary>Lets the game run with a server that answers at once, however busy the machine is.</summary>
    protected void Pass(float seconds)
    {
        for (float left = seconds; left > 0; left -= 0.1f)
        {
            TakeAnswers();
            Seconds(Math.Min(left, 0.1f));
        }
    }

    /// <summary>Between two looks others get their turn, whom nobody expects.</summary>
    protected virtual void Breathe() => Thread.Sleep(1);

    /// <summary>By finger, from one cell of the camp's board to another.</summary>
    protected void Carry(int from, int to)
    {
        var cells = UIViewManager.Instance.GetUIView(View.lineup)!.Object.Get<LineupView>()!.FormationPanel.GridPanel.Object.Children;
        var way = cells[to].Transform.LocalPosition - cells[from].Transform.LocalPosition;
        cells[from].Name = "From";
        Ui.Drag("From", new(way.X, way.Y));
        cells[from].Name = "Cell";
    }
}
