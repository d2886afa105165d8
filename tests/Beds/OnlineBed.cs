using System.Collections.Concurrent;
using System.Diagnostics;
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Tests;

/// <summary>Starts the game with its own server for each test.</summary>
public abstract class OnlineBed : GameBed
{
    static readonly TimeSpan replyTimeout = TimeSpan.FromSeconds(5);

    protected GameServer Server { get; private set; } = null!;

    /// <summary>The clock of the server. It follows the clock of the game.</summary>
    protected ManualTimeProvider Time { get; private set; } = null!;

    protected static bool IsResultShown =>
        BattleContext.IsOpen && BattleContext.Field.ResultUIManager is { Destroyed: false, Object.ActiveInScene: true };

    /// <summary>Faults that games have reported to the server.</summary>
    protected List<string> Reports { get; } = [];

    /// <summary>Faults that the server has logged. A test that causes one on purpose clears the list.</summary>
    protected ConcurrentQueue<string> ServerLog { get; } = [];

    [SetUp]
    public Task Connect()
    {
        ServerLog.Clear();
        return StartServer(null);
    }

    /// <summary>Restarts the server with the accounts in a file, or with none.</summary>
    /// <param name="content">Folder of the packs that the server offers.</param>
    /// <param name="firstDay">Whether new accounts begin with the tutorial.</param>
    /// <param name="dice">Random numbers of the server. By default they have a fixed seed, so that each run of a test
    /// gives the same results.</param>
    protected async Task StartServer(string? accounts, int port = 0, string? content = null, bool firstDay = false,
        Random? dice = null)
    {
        if (Server != null) await Server.DisposeAsync();
        Time = new ManualTimeProvider(Loop.Clock.Utc);
        Server = await GameServer.Start(port, accounts, ServerLog.Enqueue, Reports.Add, Time, development: true,
            content, firstDay, dice ?? new(1));
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
    }

    [TearDown]
    public async Task Disconnect()
    {
        await Server.DisposeAsync();
        Assert.That(ServerLog, Is.Empty);
    }

    /// <summary>Exchanges keys and signs in by one of the login methods.</summary>
    protected void SignIn(Action login)
    {
        if (!ScriptManager.IsCoreLoaded) UIDataManager.Instance.Init();
        bool isSignedIn = false;
        TestLogin.succeedCallback = () => isSignedIn = true;
        ReqKey.Request(ReqKey.DeveloperVersion, _ => login());
        Until(() => isSignedIn && RecordManager.Instance.isLoginComplete, "the login");
    }

    /// <summary>
    /// Signs in by name. A bot of content/world/people.json has its progress, any other name is a new account.
    /// </summary>
    protected void SignInAs(string nickname) => SignIn(() => new TestLoginHandler().login(nickname, null, false));

    /// <summary>Signs in to the same guest account after the game has discarded all its data.</summary>
    protected void DiscardDataAndSignIn()
    {
        CheckRecordsAreSaved();
        foreach (Component manager in new Component[] { RecordManager.Instance, LineupManager.Instance,
            UserRecord.Instance, UserData.Instance })
            manager.Object.DestroyNow();
        SignIn(() => new GuestLoginHandler().login("", null, false));
    }

    /// <summary>Opens a view of the lobby and closes everything above it.</summary>
    /// <param name="data">Data that is passed to the view.</param>
    protected void EnterView(View view, string? data = null)
    {
        if (HttpAgent.SESSION.Count == 0)
            throw new InvalidOperationException("Nobody is signed in. Call SignInAs(\"Aladdin\") first.");
        GameMaster.Instance.SceneToUIFlow(view, data);
        Until(() =>
            UIViewManager.IsOpen
                && GameMaster.Instance.isLoadingComplete
                && UIViewManager.Instance.NowView() == view
                && !UIViewManager.Instance.IsChangingView(),
            $"the view {view}", step: 0.1f);
        CloseDailyPopups();
    }

    /// <summary>Closes the event board and the calendar, which appear on the first visit of a day.</summary>
    protected void CloseDailyPopups()
    {
        for (int quiet = 0; quiet < 4; quiet++)
        {
            SecondsOnline(0.5f); // Time for closed panels to disappear.
            if (!IgnoreClicks.isOn && PopupManager.Instance.ClosePopup()) quiet = 0;
        }
    }

    /// <summary>Factor for all time limits.</summary>
    protected virtual float TimeLimitFactor => 1;

    /// <summary>Runs the game until a condition is true. Replies take real time.</summary>
    /// <param name="realSeconds">Time limit against an endless wait. On a busy machine a single battle takes many
    /// seconds.</param>
    /// <param name="step">Seconds of game time between two checks.</param>
    protected void Until(Func<bool> condition, string what, float realSeconds = 60, float step = FrameTime)
    {
        for (long start = Stopwatch.GetTimestamp(); !condition(); WaitForBackground())
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > realSeconds * TimeLimitFactor)
                Assert.Fail($"after {realSeconds * TimeLimitFactor} seconds this hasn't happened: {what}");
            WaitForReplies();
            Seconds(step);
            // Otherwise the speed of the machine would decide whether the server handles a request before its clock is
            // moved.
            WaitForReplies();
            MoveServerClock();
        }
    }

    /// <summary>Moves the clock of the server to the time of the game.</summary>
    protected virtual void MoveServerClock() => Time.Reach(Loop.Clock.Utc);

    /// <summary>
    /// Waits for the replies to all requests. Without this the game would report a slow server, because game time runs
    /// faster than real time.
    /// </summary>
    protected virtual void WaitForReplies() => Loop.TakeExpected().Wait(replyTimeout);

    /// <summary>
    /// Runs the game for some seconds with a server that seems to reply at once, even if the machine is busy.
    /// </summary>
    protected void SecondsOnline(float seconds)
    {
        for (float left = seconds; left > 0; left -= 0.1f)
        {
            WaitForReplies();
            Seconds(Math.Min(left, 0.1f));
        }
    }

    /// <summary>Gives background work time to run that <see cref="WaitForReplies"/> doesn't wait for.</summary>
    protected virtual void WaitForBackground() => Thread.Sleep(1);

    /// <summary>Clicks a button as soon as clicks aren't blocked.</summary>
    protected void Tap(string button)
    {
        Until(() => !IgnoreClicks.isOn && Ui.Blocks?.Invoke(Loop.Scenes.Find(button)) != true,
            $"{button} can be clicked", step: 0.1f);
        Ui.Click(button);
        Seconds(0.2f);
    }

    /// <summary>Drags a hero from one cell of the lineup grid to another.</summary>
    protected void DragHero(int from, int to)
    {
        var distance = LineupCells[to].Transform.LocalPosition - LineupCells[from].Transform.LocalPosition;
        DragHero(from, new Vector2(distance.X, distance.Y));
    }

    /// <summary>Drags a hero of the lineup grid by a distance in interface units.</summary>
    protected void DragHero(int from, Vector2 way)
    {
        var cell = LineupCells[from];
        cell.Name = "From";
        Ui.Drag("From", way);
        cell.Name = "Cell";
    }

    static SceneObject.ChildList LineupCells =>
        UIViewManager.Instance.GetUIView(View.lineup)!.Object.Get<LineupView>()!.FormationPanel.GridPanel.Object
            .Children;
}
