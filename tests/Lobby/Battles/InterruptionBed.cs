using Fablemarch.Game.Net.Http;
using Fablemarch.Server;
using Fablemarch.Server.Tests;
using NUnit.Framework.Interfaces;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Follows a player through battles, rewards and the tutorial, and interrupts him in the frames that a test has chosen.
/// </summary>
public abstract class InterruptionBed : MonthBed
{
    /// <summary>Wednesday evening. No day, week or season ends during a test.</summary>
    static readonly DateTime evening = Today.Date.AddHours(18);

    /// <summary>Stage of a player whose heroes fall soon.</summary>
    protected const string Weak = "1-1";

    /// <summary>Frames until the player has to be in the main view again, whatever interrupts him.</summary>
    const int MaxFrames = 30 * 900;

    /// <summary>Seconds after which a pause has begun, so that the next press of its button ends it.</summary>
    const float UntilPause = 0.6f;

    /// <summary>
    /// Steps of loading in each frame. As in a window, the game loads in many steps in which no time passes.
    /// </summary>
    const int LoadingSteps = 30;

    const int FilmWeight = 4; // How often the list of turns contains the beginning of a film.

    const float OutageFactor = 25; // An outage is longer than other interruptions by this factor.

    /// <summary>Seconds without progress after which the player presses the next button himself.</summary>
    const float Patience = 8;

    /// <summary>
    /// Requests with which the test itself chooses an opponent. It wouldn't understand that their reply is lost.
    /// </summary>
    static readonly string[] choices = ["TombstoneUserList", "ClanList", "ClanJoin"];

    Queue<Moment> plan = [];
    (bool, bool, bool, bool, bool, EndingPhase) seen;
    FakeServer? proxy;
    volatile LineFault nextFault;
    volatile bool isCutOff, hasRefused, isAway, isResultOpen;
    double backAt; // Real time at which requests reach the server again.
    bool isFollowed, isInterrupting, isLearning, wasDecided;
    int battlesLeft; // Battles of the course whose result the player hasn't seen.
    int decidedFrames; // Frames since the last battle was decided.
    Exit exit;

    protected override BadLine? Line => proxy?.Line;

    /// <summary>Frames since the beginning of the course, without those of interruptions.</summary>
    protected int Passed { get; private set; }

    /// <summary>
    /// Frames in which something has begun or ended: loading, a fight, a film or a part of the end. The beginning of a
    /// film is listed several times, because much changes there at once.
    /// </summary>
    protected List<int> Turns { get; } = [];

    /// <summary>Frame in which the last film has begun; 0 if there was none.</summary>
    protected int FilmBegin { get; private set; }

    /// <summary>Frame in which the last battle was loaded; 0 if there was none.</summary>
    protected int BattleBegin { get; private set; }

    /// <summary>The interruptions that have taken place.</summary>
    private protected List<string> Done { get; } = [];

    /// <summary>
    /// Starts a new game, follows the player to the end of a course, and returns what the server has stored then.
    /// </summary>
    /// <param name="exit">How the player leaves the last battle.</param>
    private protected async Task<Dictionary<string, object>> Follow(Course course, IEnumerable<Moment> moments,
        Exit exit = default)
    {
        await CloseProxy();
        isFollowed = isInterrupting = isCutOff = hasRefused = isResultOpen = wasDecided = false;
        nextFault = LineFault.None;
        backAt = 0;
        isLearning = course.Reached is FirstDay or "";
        Passed = battlesLeft = decidedFrames = FilmBegin = BattleBegin = 0;
        this.exit = exit;
        seen = default;
        plan = new(moments.OrderBy(static moment => moment.Frame));
        Turns.Clear();
        Done.Clear();
        Start();
        Look();
        Loop.Clock.Utc = evening;
        await StartServer(Accounts, firstDay: isLearning, dice: new AdjustableDice { FixedResult = 0.5 });
        Connect(Server.Address);
        SignIn(static () => new GuestLoginHandler().register("Ada"));
        Change(account => Equip(account, course.Reached));
        Enter();
        if (!isLearning) WaitUntilIdle(() => IsMainViewFree);
        isFollowed = true;
        try
        {
            course.Play(this);
        }
        catch (WindowClosedException)
        {
            isInterrupting = isCutOff = hasRefused = false;
            backAt = 0;
            nextFault = LineFault.None;
            this.exit = default;
            plan.Clear();
            CloseAndStartAgain();
            Look();
            await CloseProxy();
            Connect(Server.Address);
            Enter();
            if (isLearning) course.Play(this); // The tutorial goes on.
            else WaitUntilIdle();
        }
        isFollowed = false;
        using var file = BackedUpDatabaseFile.Connect(Accounts);
        return StoredValues.Read(file, evening, hasEvents: false);
    }

    void Connect(Uri server) =>
        proxy = new() { ForwardTo = server, CreateReply = Refuse, ChangeReply = Pass, Line = new(ChooseFault) };

    void Enter()
    {
        DiscardDataAndSignIn();
        Gallery.Open("lobby");
        Loop.View.HasWindow = true; // Without a window, the game leaves out films and most of the display.
    }

    /// <summary>Gives the player heroes who win, letters and yarn.</summary>
    /// <param name="reached">Stage that he has reached. Empty for a player who begins with the tutorial.</param>
    static void Equip(Account account, string reached)
    {
        const int HardRound = 60; // Round of the bridge that weak heroes don't win.
        const int Lead = 9; // Levels that the heroes have above those that are usual at a later stage.
        if (reached == "") return;
        Prepare(account, reached);
        if (reached == FirstDay) return;
        if (reached == Weak) account.Records.TotalDefenceRound = HardRound;
        else foreach (var hero in account.Heroes) (hero.r, hero.t) = (hero.r + Lead, hero.t + Lead);
        (account.Ball, account.BallSuper) = (2, 1);
        foreach (int gift in GameContent.Find().ModRanks.Keys.Take(3))
            account.AddLetter(new(RewardPlace.MessageAdmin, "first"), evening).Attach("mod", 0, gift);
    }

    [TearDown]
    public void NoteInterruptions()
    {
        if (TestContext.CurrentContext.Result.Outcome.Status == TestStatus.Failed)
            Note($"The last interruptions: {string.Join("; ", Done)}");
    }

    [TearDown]
    public async Task CloseProxy()
    {
        if (proxy != null) await proxy.DisposeAsync();
        proxy = null;
    }

    /// <summary>Returns null if a request reaches the server. Otherwise, the game gets an empty reply.</summary>
    string? Refuse(string path, string fields)
    {
        if (!isCutOff || !path.EndsWith("End", StringComparison.Ordinal)) return null;
        hasRefused = true;
        return "";
    }

    /// <summary>Lets the game continue at the address of the proxy.</summary>
    string Pass(string path, string reply) =>
        path.EndsWith("version.json", StringComparison.Ordinal)
            ? reply.Replace(Server.Address.AbsoluteUri, proxy!.Address, StringComparison.Ordinal)
            : reply;

    LineFault ChooseFault(string path, string number)
    {
        var fault = isAway ? LineFault.Undelivered : nextFault;
        if (path.EndsWith("End", StringComparison.Ordinal)) isResultOpen = fault == LineFault.Undelivered;
        if (fault == LineFault.None || !path.StartsWith("/Game/", StringComparison.Ordinal)
            || choices.Any(path.EndsWith))
        {
            return LineFault.None;
        }
        nextFault = LineFault.None;
        lock (Done) Done.Add($"{path}: {fault}");
        return fault;
    }

    protected override void Frame()
    {
        Time.Reach(Loop.Clock.Utc);
        isAway = Loop.Clock.RealNow < backAt;
        base.Frame();
        for (int step = 0; step < LoadingSteps && Loop.View.IsCovered; step++) Loop.Advance(0);
        // After a restart, the tutorial would repeat its match.
        isCutOff = isFollowed && exit.IsUnsent && IsDecided && battlesLeft == 1;
        if (!isFollowed || isInterrupting) return;
        if (++Passed > MaxFrames)
            Assert.Fail($"the player doesn't come back after {string.Join("; ", Done)}; "
                + $"he can press {string.Join(", ", ScreenReader.Controls())}");
        NoteTurn();
        CloseWindow();
        if (!plan.TryPeek(out var next) || Passed < next.Frame) return;
        plan.Dequeue();
        isInterrupting = true;
        Interrupt(next);
        Seconds(Reaction);
        isInterrupting = false;
    }

    void NoteTurn()
    {
        bool isOpen = BattleContext.IsOpen;
        var now = (IsFilmShown, isOpen, Master.isLoadingComplete,
            isOpen && BattleContext.Controller?.isStart == true, IsResultShown || PopupReward.IsOn(),
            isOpen ? BattleContext.Controller?.Ending.Phase ?? default : default);
        if (IsFilmShown && !seen.Item1) FilmBegin = Passed;
        if (isOpen && Master.isLoadingComplete && !(seen.Item2 && seen.Item3)) BattleBegin = Passed;
        if (now != seen) Turns.AddRange(Enumerable.Repeat(Passed, IsFilmShown && !seen.Item1 ? FilmWeight : 1));
        seen = now;
    }

    /// <summary>Whether the last battle of the course is decided, and the player hasn't left it.</summary>
    bool IsDecided => BattleContext.IsOpen && BattleContext.IsOver && battlesLeft <= (IsResultShown ? 0 : 1);

    /// <summary>
    /// Closes the window as <see cref="exit"/> says. Before that, leaves a battle whose result the server didn't get.
    /// </summary>
    void CloseWindow()
    {
        if (hasRefused && BattleContext.IsOpen && Ui.Reaches("Answers/No")) Ui.Click("Answers/No");
        if (IsDecided)
        {
            if (!wasDecided) isResultOpen = true; // The game sends it in one of the next frames.
            decidedFrames++;
            WaitForReplies(); // Otherwise the speed of the machine would decide whether the server has the result.
        }
        wasDecided = IsDecided;
        bool isTime = exit.IsUnsent
            ? hasRefused && Master.LoadedScene == GameMaster.SceneType.UIFLOW && Master.isLoadingComplete
            // The tutorial would repeat a match whose result the server doesn't have, and both would count.
            : exit.Frames > 0 && decidedFrames >= exit.Frames && !(isLearning && (isAway || isResultOpen));
        if (!isTime) return;
        lock (Done) Done.Add($"window closed in frame {Passed}{(exit.IsUnsent ? ", result not sent" : "")}");
        throw new WindowClosedException();
    }

    static bool IsAsked => GameEnd.IsAsked || (BattleContext.IsOpen && BattleContext.Clock.isPause);

    static bool IsFilmShown => BattleContext.IsOpen && BattleContext.Field.chainAttackManager.OrNull()?.IsShown == true;

    void Interrupt(Moment moment)
    {
        string place = BattleContext.IsOpen ? $"{Master.LoadedScene}, {BattleContext.Controller?.Ending.Phase}"
            : $"{Loop.Scenes.Current.Name}";
        if (IsFilmShown) place += " in a film";
        lock (Done) Done.Add($"{moment.How} for {moment.Seconds:0.00} s in frame {Passed}: {place}");
        switch (moment.How)
        {
            case Interruption.Escape: Ask(moment.Seconds); break;
            case Interruption.Pause: Switch("Menu/Pause", "Menu/Pause", UntilPause); break;
            case Interruption.Settings: Switch("Menu/Setup", "TimeStopPanel/Beside"); break;
            case Interruption.Chat: Switch("Menu/Chat", "Board/Close"); break;
            case Interruption.Doze:
                if (!Ui.Reaches("Menu/Saving")) return;
                Ui.Click("Menu/Saving");
                Seconds(moment.Seconds);
                if (Ui.Reaches("Wake/Icon")) Ui.Drag("Wake/Icon", new(-400, 0));
                break;
            case Interruption.Size:
                Ui.Resize(1024, 768);
                Seconds(moment.Seconds);
                Ui.Resize(1280, 720);
                break;
            case Interruption.Stutter:
                for (float passed = 0; passed < 0.5f; passed += FrameTime) Loop.Advance(FrameTime);
                break;
            case Interruption.LostReply: nextFault = LineFault.ReplyLost; break;
            case Interruption.Silence: nextFault = LineFault.Silence; break;
            case Interruption.Outage: backAt = Loop.Clock.RealNow + moment.Seconds * OutageFactor; break;
        }

        void Switch(string on, string off, float least = 0)
        {
            if (!Ui.Reaches(on)) return;
            Ui.Click(on);
            Seconds(least + moment.Seconds);
            if (Ui.Reaches(off)) Ui.Click(off);
        }
    }

    /// <summary>
    /// Presses Escape. If the game asks whether to leave, the player thinks about it and stays. Only if the battle is
    /// decided by then and could still be left, he leaves.
    /// </summary>
    void Ask(float seconds)
    {
        if (IsSkipQuestionShown) return; // Escape would skip the tutorial.
        Ui.Press(Key.Back);
        bool wasAsked = false;
        for (float passed = 0; passed < seconds; passed += FrameTime)
        {
            Frame();
            if (!BattleContext.IsOpen) continue;
            bool isAsked = Ui.Reaches("Answers/No");
            if (wasAsked && !isAsked && !BattleContext.IsOver) Assert.Fail($"the question disappears: {Done[^1]}");
            wasAsked = isAsked;
        }
        // A question that has just been opened can't be answered at once.
        for (float passed = 0; passed < 1 && IsAsked && !Ui.Reaches("Answers/No") && !Ui.Reaches("Panel/Cancel");
            passed += FrameTime) Frame();
        if (Ui.Reaches("Answers/No"))
            Ui.Click(BattleContext.IsOpen && BattleContext.IsOver ? "Answers/Yes" : "Answers/No");
        else if (Ui.Reaches("Panel/Cancel")) Ui.Click("Panel/Cancel");
    }

    /// <summary>Fights a battle, or several in a row, and returns to the main view.</summary>
    protected void Fight(string battle, int count)
    {
        const float Step = 0.2f;
        int seen = 0;
        bool wasResult = false;
        GameMaster.SceneType? started = null;
        // Seconds in which the game hasn't gone on by itself.
        for (float idle = Patience; ; idle += Step)
        {
            Seconds(Step);
            if (IsResultShown && !wasResult) seen++;
            wasResult = IsResultShown;
            battlesLeft = count - seen;
            if (IsStartScreenOpen)
            {
                started = null; // The game has forgotten the player's choice.
                SignInAgain();
            }
            if (!Master.isLoadingComplete || IgnoreClicks.isOn) continue;
            bool isFighting = Master.LoadedScene != GameMaster.SceneType.UIFLOW && !IsResultShown;
            // While the game waits for the server, the player waits, too. He would otherwise leave the next battle.
            if (isFighting || HandleInterruption() || Ui.Blocks?.Invoke(null) == true) idle = 0;
            if (isFighting) React();
            else if (Ui.Reaches("ResultUI/Unfinished")) Ui.Click("ResultUI/Unfinished");
            else if (seen == count) break;
            else if (idle < Patience) continue;
            else if (!IsResultShown)
            {
                ReturnToMainView();
                // If the reply was lost, the player presses the button once more, without another choice.
                if (started is { } type && count == 1) Master.RequestBattle(type, isStart: true);
                else started = StartBattle(battle, count - seen - 1);
                idle = 0;
            }
            else if (Ui.Reaches("Buttons/Start")) Ui.Click("Buttons/Start");
        }
        WaitUntilIdle();
        ReturnToMainView();
    }

    /// <summary>Follows the tutorial to its end.</summary>
    protected void Learn()
    {
        while (!IsOver)
        {
            Seconds(0.2f);
            if (IsStartScreenOpen) SignInAgain(); // The game has restarted because a reply was lost.
            else if (Master.isLoadingComplete && !IgnoreClicks.isOn) React();
        }
        WaitUntilIdle();
    }

    /// <summary>Opens all balls of yarn and all letters.</summary>
    protected void OpenGifts()
    {
        while (UserData.Instance.Ball + UserData.Instance.BallSuper > 0)
        {
            ReturnToMainView();
            Press("Station");
            Press(UserData.Instance.Ball > 0 ? "NormalBall/Basket" : "SuperBall/Basket");
            Press("OpenButton");
        }
        while (UIDataManager.Instance.messageCount > 0)
        {
            ReturnToMainView();
            foreach (string way in (string[])["Row/ETC", "Rows/Message", "Letters/ReceiveAll"]) Press(way);
        }
        ReturnToMainView();
    }

    /// <summary>Uses the controls that a battle offers.</summary>
    void React()
    {
        // A pause that was pressed before a film lasts until the player ends it.
        if (BattleContext.IsOpen && BattleContext.Clock.isPause && Ui.Reaches("Menu/Pause")) Ui.Click("Menu/Pause");
        else if (Ui.Reaches("Chain/Button")) Ui.Click("Chain/Button");
        else if (Ui.Reaches("Cards/Card0")) Ui.Click("Cards/Card0");
        else HandleInterruption();
    }

    /// <param name="Reached">Stage that the player has reached. Empty for a new player.</param>
    private protected sealed record Course(string Name, string Reached, Action<InterruptionBed> Play);

    /// <param name="Frame">Frame of the course in which the player is interrupted.</param>
    /// <param name="Seconds">How long it takes.</param>
    private protected readonly record struct Moment(int Frame, Interruption How, float Seconds);

    /// <summary>How the player leaves the last battle. Usually, he reads its result.</summary>
    /// <param name="Frames">Frames from the last blow until he closes the window; 0 if he doesn't.</param>
    /// <param name="IsUnsent">
    /// Whether the server doesn't get the result. He doesn't send it again, returns to the lobby and closes the window.
    /// </param>
    private protected readonly record struct Exit(int Frames, bool IsUnsent);

    private protected enum Interruption
    {
        /// <summary>Escape, and "No" if the game asks whether to leave.</summary>
        Escape,
        Pause,
        Settings,
        Chat,

        /// <summary>Power-saving mode.</summary>
        Doze,

        /// <summary>Another size of the window.</summary>
        Size,

        /// <summary>Half a second without a picture, in which no reply arrives.</summary>
        Stutter,

        /// <summary>The next reply of the server gets lost.</summary>
        LostReply,

        /// <summary>The server doesn't answer the next request, and the connection stays open for a minute.</summary>
        Silence,

        /// <summary>
        /// No request reaches the server for up to 50 s. After 25, the game asks the player whether to go on trying.
        /// </summary>
        Outage,
    }

    sealed class WindowClosedException : Exception;
}
