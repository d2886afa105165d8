using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>A player who comes each day and knows only what is visible on the screen.</summary>
public abstract partial class MonthBed : BattleStartBed
{
    /// <summary>If the main view isn't reached after this many presses of the back key, the player is stuck.</summary>
    const int MaxSteps = 12;

    /// <summary>
    /// Without a window, this many frames are run as one, to save time. Not so in battles: units decide once per frame,
    /// and heroes would win 75 instead of 80 of 100.
    /// </summary>
    const int FramesAtOnce = 2;

    /// <summary>The screen is drawn and read only every this many frames, to save time.</summary>
    const int FramesPerDraw = 6;

    readonly Dictionary<string, string> complaints = [];
    readonly Queue<string> way = [];

    /// <summary>Controls the battles. Null if they run by themselves.</summary>
    readonly SimulatedPlayer? player = IsLeading
        ? new() { Things = SimulatedPlayer.PickupUse.Kept, ChainAttackUse = SimulatedPlayer.ChainAttackTiming.Well }
        : null;

    ScreenReader screenReader = null!;
    Display? display;
    int frames;

    internal ScreenReader ScreenReader => screenReader;

    /// <summary>The faults found so far, each with the last steps before it.</summary>
    protected IReadOnlyDictionary<string, string> ReportedFaults => complaints;

    /// <summary>Whether the player controls the battles, with <c>HAND=acts</c>.</summary>
    protected static bool IsLeading => Environment.GetEnvironmentVariable("HAND") == "acts";

    protected int Day { get; private set; }

    protected static bool IsMainViewOpen =>
        UIViewManager.IsOpen && Master.LoadedScene == GameMaster.SceneType.UIFLOW && Master.isLoadingComplete
        && UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView();

    protected string Way => string.Join(" > ", way);

    /// <summary>Whether the main view is open and nothing covers it.</summary>
    protected bool IsMainViewFree => IsMainViewOpen && Ui.Reaches("Middle/World");

    /// <summary>Line that disturbs requests; null for a good one.</summary>
    protected virtual BadLine? Line => proxy?.Line;

    [SetUp]
    public void Look()
    {
        screenReader = new(Loop);
        complaints.Clear();
        way.Clear();
        (Day, frames) = (1, 0); // The number decides which frames run as one, so each test begins with the same.
    }

    /// <summary>Starts the game for the first time and plays the tutorial.</summary>
    /// <param name="seed">The same seed always gives the same course.</param>
    /// <param name="accounts">The server's account file, or null for the usual one.</param>
    protected async Task StartTutorial(string language, int seed, string? accounts = null)
    {
        Loop.Clock.Utc = new(2026, 5, 4, 17, 0, 0, DateTimeKind.Utc);
        await StartServer(accounts ?? AccountBed.Accounts, firstDay: true, dice: new(seed));
        if (Environment.GetEnvironmentVariable("DRAWN") != null) display = new(Loop);
        EnterFromTitle(language);
        PlayUntil(() => IsOver, "to the end of the first day");
        WaitUntilIdle();
    }

    /// <summary>
    /// Every response arrives with the next frame, however busy the machine is. So the same random numbers always give
    /// the same course, and nobody has to wait.
    /// </summary>
    protected override void Frame()
    {
        Line?.Advance(FrameTime);
        frames++;
        bool isHasty = display == null && !BattleContext.IsOpen;
        if (isHasty && frames % FramesAtOnce > 0) return;
        WaitForReplies();
        bool isSeen = frames % FramesPerDraw == 0;
        if (isSeen) player?.Reach().OrNull()?.Tap();
        if (display != null)
        {
            if (display.Frame(FrameTime, isSeen) is { } late) Note($"{late}   (day {Day}: {Way})");
            return;
        }
        Loop.Advance(isHasty ? FrameTime * FramesAtOnce : FrameTime);
        Loop.View.PictureCount++;
        if (isSeen) Draw();
    }

    protected override void WaitForReplies()
    {
        if (Line is { } line) line.WaitFor(Loop.TakeExpected());
        else base.WaitForReplies();
    }

    /// <summary>
    /// Leaves the game running for a while, so that it can release memory. Returns the bytes that the process takes
    /// then.
    /// </summary>
    protected long MeasureMemory()
    {
        screenReader = new(Loop); // The old one holds references to what it has read.
        for (float passed = 0; display != null && passed < 90; passed += FrameTime)
        {
            WaitForReplies();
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

    protected override void WaitForBackground() { }

    /// <summary>Drawing takes time, and a long run shares the machine with other work.</summary>
    protected override float TimeLimitFactor =>
        display == null && Environment.GetEnvironmentVariable("MONTH") == null ? 1 : 10;

    protected void ReportFault(string fault)
    {
        if (complaints.TryAdd(fault, $"day {Day}: {string.Join(" > ", way)}"))
            Note($"! {fault}   ({complaints[fault]})");
    }

    protected static void Note(string text) => TestContext.Progress.WriteLine(text);

    /// <summary>Continues on the next morning. The game stays open.</summary>
    protected void ContinueNextDay()
    {
        Day++;
        ContinueAt(Loop.Clock.Utc.Date.AddDays(1).AddHours(8));
    }

    protected void ContinueAt(DateTime at)
    {
        Loop.Clock.Utc = at;
        Time.Reach(at);
        way.Clear();
        for (int i = 0; i < 3; i++) // The popups of the morning appear one after the other.
        {
            Seconds(2);
            WaitUntilIdle();
            ReturnToMainView();
        }
    }

    /// <summary>Presses a control and waits until the game has reacted.</summary>
    internal void Press(Control control)
    {
        Step($"{control.Object.Name}");
        Ui.Pointer.Down(control.At);
        Ui.Pointer.Up(control.At);
        WaitUntilIdle();
    }

    /// <summary>Turns the mouse wheel at this point.</summary>
    internal void Scroll(Vector2 at, float notches)
    {
        Ui.Pointer.Move(at);
        Ui.Pointer.Wheel(notches);
        WaitUntilIdle();
    }

    /// <summary>Presses the control with this name. Returns false if it can't be pressed.</summary>
    protected bool Press(string name)
    {
        if (ScreenReader.Find(name) is not { IsUsable: true } control) return false;
        Press(control);
        return true;
    }

    /// <summary>Whether a reward is being opened and no popup covers it.</summary>
    bool IsOpening => PopupReward.IsOn() && Loop.Scenes.Get<PopupMessage>() == null;

    /// <summary>Whether further rewards will appear by themselves.</summary>
    bool IsRevealing => IsOpening && LeaveButton == null && !CanTouch;

    /// <summary>The button that leaves the opened rewards. If more could be opened, it leaves them for later.</summary>
    Control? LeaveButton => ScreenReader.Find("Again/Ok") ?? ScreenReader.Find("More/Leave");

    /// <summary>
    /// Waits until nothing moves. Answers questions, closes popups and continues dialogues meanwhile.
    /// </summary>
    protected void WaitUntilIdle(Func<bool>? until = null)
    {
        int quiet = 0, answers = 0;
        Until(() =>
        {
            ReportDisturbed();
            if (until?.Invoke() == true) return true;
            if (!Master.isLoadingComplete || IgnoreClicks.isOn || IsRevealing
                || (UIViewManager.IsOpen && UIViewManager.Instance.IsChangingView()) || IsReplyLate)
            {
                quiet = 0;
            }
            else if (IsStartScreenOpen)
            {
                quiet = 0;
                SignInAgain();
            }
            else if (CloseOverlay())
            {
                quiet = 0;
                if (++answers > 60)
                    Assert.Fail(
                        $"it never ends: {string.Join(" > ", way)}; he can press {string.Join(", ", ScreenReader.Controls())}");
            }
            else quiet = Tutorial.isPlayTutorial() && !Tutorial.isPause ? 0 : quiet + 1;
            return quiet > 3;
        }, $"rest after {string.Join(" > ", way)}", step: 0.2f);
        if (!BattleContext.IsOpen || IsResultShown)
            foreach (string fault in ScreenReader.Faults()) ReportFault(fault);
    }

    /// <summary>Returns to the main view with the back key.</summary>
    protected void ReturnToMainView()
    {
        string from = UIViewManager.IsOpen ? $"{UIViewManager.Instance.NowView()}" : $"{Master.LoadedScene}";
        for (int steps = 0; !IsMainViewFree; steps++)
        {
            if (steps > MaxSteps)
                Assert.Fail(
                    $"no way back from {from}: {string.Join(" > ", way)}; he can press {string.Join(", ", ScreenReader.Controls())}, and touches {Ui.At(Ui.Size / 2)}");
            if (Ui.Blocks?.Invoke(null) == true) steps--; // The game waits for the server, and ignores the key.
            GoBack();
        }
    }

    protected void GoBack()
    {
        Step("back");
        Ui.Press(Key.Back);
        WaitUntilIdle();
    }

    protected void Step(string what)
    {
        way.Enqueue(what);
        if (way.Count > 12) way.Dequeue();
    }

    /// <summary>Puts away what lies over the screen; false when nothing does.</summary>
    bool CloseOverlay()
    {
        if (HandleInterruption()) return true;
        if (ScreenReader.Controls() is not [{ IsUsable: true, Object.Name: not ("Unfinished" or "Okbutton") } only])
            return false;
        Step($"{only.Object.Name}"); // A popup that only shows something.
        foreach (string fault in ScreenReader.Faults()) ReportFault(fault);
        Tap(only);
        return true;
    }

    /// <summary>Continues a dialogue, answers a question or takes a reward. Returns false if there is none.</summary>
    protected virtual bool HandleInterruption()
    {
        if (GameEnd.IsAsked && ScreenReader.Find("Panel/Cancel") is { } stay)
        {
            Tap(stay);
            return true;
        }
        if (CanTouch)
        {
            Step($"lesson {StepId}");
            Touch();
            return true;
        }
        if (IsOpening)
        {
            if (LeaveButton is { } on) Tap(on);
            return true;
        }
        if (Loop.Scenes.Get<PopupMessage>() is { Destroyed: false } box)
        {
            Step($"\"{box.Desc.OrNull()?.DisplayedText}\"");
            string said = box.Desc.OrNull()?.DisplayedText ?? "";
            foreach (string refusal in (string[])[Lang.ERROR_MSG(ErrorCode.Unclear), Lang.MSG("RESULT_REFUSED")])
                if (said.Contains(refusal, StringComparison.Ordinal))
                    ReportFault("the server cannot make sense of what he does");
            foreach (string fault in ScreenReader.Faults()) ReportFault(fault);
            var answers = ScreenReader.Controls()
                .FindAll(control => control.IsUsable && $"{control}".Contains("/Answers/", StringComparison.Ordinal));
            // If the player can't pay, the popup has only the button No.
            if ((answers.Find(answer => answer.Object.Name != "No") ?? answers.FirstOrDefault()) is { } answer)
                Tap(answer);
            return true;
        }
        return DoExercise();
    }

    /// <summary>Presses a control without waiting for the reaction.</summary>
    internal void Tap(Control control)
    {
        Ui.Pointer.Down(control.At);
        Ui.Pointer.Up(control.At);
        Seconds(0.2f);
    }
}
