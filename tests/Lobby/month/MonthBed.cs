using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>Somebody who comes each day, looks at the screen and presses what he sees there; he knows nothing else of the game.</summary>
public abstract partial class MonthBed : TutorialBed
{
    /// <summary>Whoever has pressed the back key so often and is not in the square is caught.</summary>
    const int FarthestBack = 12;

    /// <summary>He looks only at each so many frames: whatever nobody sees need not be drawn.</summary>
    const int Blink = 6;

    readonly Dictionary<string, string> complaints = [];
    readonly Queue<string> way = [];

    /// <summary>Leads his fights; most only watch them.</summary>
    readonly SimulatedPlayer? player = Environment.GetEnvironmentVariable("HAND") == "acts"
        ? new() { Things = SimulatedPlayer.PickupUse.Kept, ChainAttackUse = SimulatedPlayer.ChainAttackTiming.Well } : null;

    Eye eye = null!;
    Display? display;

    internal Eye Eye => eye;

    /// <summary>What was wrong, and how he came there.</summary>
    protected IReadOnlyDictionary<string, string> Complaints => complaints;

    protected int Day { get; private set; }

    static GameMaster Master => GameMaster.Instance;

    protected static bool IsInSquare => UIViewManager.IsOpen && Master.LoadedScene == GameMaster.SceneType.UIFLOW && Master.isLoadingComplete
        && UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView();

    protected string Way => string.Join(" > ", way);

    /// <summary>With nothing over it.</summary>
    protected bool StandsInSquare => IsInSquare && Ui.Reaches("Middle/World");

    [SetUp]
    public void Look()
    {
        eye = new(Loop);
        complaints.Clear();
        way.Clear();
        Day = 1;
    }

    /// <summary>The game is opened for the first time, and shows its first day.</summary>
    /// <param name="seed">The same seed gives the same life.</param>
    /// <param name="accounts">The server's file; none ends with it.</param>
    protected async Task Arrive(string language, int seed, string? accounts = null)
    {
        Loop.Clock.Utc = new(2026, 5, 4, 17, 0, 0, DateTimeKind.Utc);
        await ServeFrom(accounts ?? KeptBed.Accounts, firstDay: true, dice: new(seed));
        if (Environment.GetEnvironmentVariable("DRAWN") != null) display = new(Loop);
        EnterByGate(language);
        Live(() => IsOver, "to the end of the first day");
        Rest();
    }

    /// <summary>Each answer is there with the next frame, however busy the machine is: so the same dice bring the same life, and nobody has to wait.</summary>
    protected override void Frame()
    {
        TakeAnswers();
        bool isSeen = Loop.Clock.Frame % Blink == 0;
        if (isSeen) player?.Reach().OrNull()?.Tap();
        if (display != null)
        {
            if (display.Frame(FrameTime, isSeen) is { } late) Note($"{late}   (day {Day}: {Way})");
            return;
        }
        Loop.Advance(FrameTime);
        if (isSeen) Draw();
    }

    /// <summary>He gets up for a tea, and the game gives back what the day has left behind. Answers how many bytes the whole of it takes then.</summary>
    protected long Pause()
    {
        eye = new(Loop); // The old one remembers what it has seen.
        for (float passed = 0; display != null && passed < 90; passed += FrameTime)
        {
            TakeAnswers();
            display.Frame(FrameTime, isSeen: true);
        }
        return Environment.WorkingSet;
    }

    [TearDown]
    public void Close()
    {
        display?.Dispose();
        display = null;
    }

    protected override void Breathe() { }

    /// <summary>What is drawn takes its time.</summary>
    protected override float Slowness => display == null ? 1 : 10;

    protected void Complain(string fault)
    {
        if (complaints.TryAdd(fault, $"day {Day}: {string.Join(" > ", way)}")) Note($"! {fault}   ({complaints[fault]})");
    }

    protected static void Note(string text) => TestContext.Progress.WriteLine(text);

    /// <summary>The night passes; the game stays open.</summary>
    protected void Sleep()
    {
        Day++;
        ComeBack(Loop.Clock.Utc.Date.AddDays(1).AddHours(8));
    }

    protected void ComeBack(DateTime at)
    {
        Loop.Clock.Utc = at;
        Time.Reach(at);
        way.Clear();
        for (int i = 0; i < 3; i++) // The morning's greetings come one after the other.
        {
            Seconds(2);
            Rest();
            GoHome();
        }
    }

    /// <summary>Presses a thing, and waits until what comes of it has come.</summary>
    internal void Press(Control control)
    {
        Step($"{control.Object.Name}");
        Ui.Pointer.Down(control.At);
        Ui.Pointer.Up(control.At);
        Rest();
    }

    /// <summary>Turns the wheel there.</summary>
    internal void Scroll(Vector2 at, float notches)
    {
        Ui.Pointer.Move(at);
        Ui.Pointer.Wheel(notches);
        Rest();
    }

    /// <summary>Presses what has that name, if a finger could.</summary>
    protected bool Press(string name)
    {
        if (Eye.Find(name) is not { IsUsable: true } control) return false;
        Press(control);
        return true;
    }

    /// <summary>Something is opened, and no box lies over it.</summary>
    bool IsOpening => PopupReward.IsOn() && Loop.Scenes.Get<PopupMessage>() == null;

    /// <summary>One reward after the other comes by itself, unless somebody speaks over it.</summary>
    bool IsRevealing => IsOpening && WayOn == null && !CanTouch;

    /// <summary>From what was opened; where there would be more, he leaves it for later.</summary>
    Control? WayOn => Eye.Find("Again/Ok") ?? Eye.Find("More/Leave");

    /// <summary>Until nothing moves, nobody speaks and no box is open; what is asked is answered, and what is shown is looked at.</summary>
    protected void Rest(Func<bool>? until = null)
    {
        int quiet = 0, answers = 0;
        Until(() =>
        {
            HearOfRoad();
            if (until?.Invoke() == true) return true;
            if (!Master.isLoadingComplete || IgnoreClicks.isOn || IsRevealing || (UIViewManager.IsOpen && UIViewManager.Instance.IsChangingView())) quiet = 0;
            else if (IsAtGate)
            {
                quiet = 0;
                ComeIn();
            }
            else if (Answer())
            {
                quiet = 0;
                if (++answers > 60) Assert.Fail($"it never ends: {string.Join(" > ", way)}; he can press {string.Join(", ", Eye.Controls())}");
            }
            else quiet = Guide.isPlayTutorial() && !Guide.isPause ? 0 : quiet + 1;
            return quiet > 3;
        }, $"rest after {string.Join(" > ", way)}", step: 0.2f);
        if (!BattleContext.IsOpen || IsResultShown)
            foreach (string fault in Eye.Faults()) Complain(fault);
    }

    /// <summary>Back to the square, the way that a player goes.</summary>
    protected void GoHome()
    {
        string from = UIViewManager.IsOpen ? $"{UIViewManager.Instance.NowView()}" : $"{Master.LoadedScene}";
        for (int steps = 0; !StandsInSquare; steps++)
        {
            if (steps > FarthestBack)
                Assert.Fail(
                    $"no way back from {from}: {string.Join(" > ", way)}; he can press {string.Join(", ", Eye.Controls())}, and touches {Ui.At(Ui.Size / 2)}");
            GoBack();
        }
    }

    protected void GoBack()
    {
        Step("back");
        Ui.Press(Key.Back);
        Rest();
    }

    protected void Step(string what)
    {
        way.Enqueue(what);
        if (way.Count > 12) way.Dequeue();
    }

    /// <summary>Puts away what lies over the screen; false when nothing does.</summary>
    bool Answer()
    {
        if (Listen()) return true;
        if (Eye.Controls() is not [{ IsUsable: true, Object.Name: not ("Unfinished" or "Okbutton") } only]) return false;
        Step($"{only.Object.Name}"); // A sheet that is only read.
        foreach (string fault in Eye.Faults()) Complain(fault);
        Tap(only);
        return true;
    }

    /// <summary>Does what somebody does who is spoken to, asked or given something; false when nobody wants anything.</summary>
    protected bool Listen()
    {
        if (GameEnd.IsAsked && Eye.Find("Panel/Cancel") is { } stay)
        {
            Tap(stay);
            return true;
        }
        if (CanTouch)
        {
            Step($"lesson {Row}");
            Touch();
            return true;
        }
        if (IsOpening)
        {
            if (WayOn is { } on) Tap(on);
            return true;
        }
        if (Loop.Scenes.Get<PopupMessage>() is { Destroyed: false } box)
        {
            Step($"\"{box.Desc.OrNull()?.Shows}\"");
            if (box.Desc.OrNull()?.Shows.Contains(Lang.ERROR_MSG(ErrorCode.Unclear), StringComparison.Ordinal) == true)
                Complain("the server cannot make sense of what he does");
            foreach (string fault in Eye.Faults()) Complain(fault);
            var answers = Eye.Controls().FindAll(control => control.IsUsable && $"{control}".Contains("/Answers/", StringComparison.Ordinal));
            if ((answers.Find(answer => answer.Object.Name != "No") ?? answers.FirstOrDefault()) is { } answer) Tap(answer); // Who can't pay says no.
            return true;
        }
        return TryIt();
    }

    /// <summary>Without waiting for what comes of it.</summary>
    internal void Tap(Control control)
    {
        Ui.Pointer.Down(control.At);
        Ui.Pointer.Up(control.At);
        Seconds(0.2f);
    }
}
