using System.Globalization;
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Carries out the steps of a random player and checks after each one what must always hold.</summary>
public abstract partial class RandomPlayerBed : MonthBed
{
    const string Nickname = "Ada";

    /// <summary>Longest time that the player watches a battle.</summary>
    const float LongestBattle = 150;

    /// <summary>Longest time until the next battle begins, also in a series.</summary>
    const float LongestStart = 6;

    /// <summary>Distance in interface units over which some controls swing. They are still the same.</summary>
    const float Swing = 20;

    /// <summary>
    /// Places of the controls at the player's last look at the screen, by <see cref="DescribeWithTexts"/>.
    /// </summary>
    ILookup<string, Vector2> seen = Array.Empty<Vector2>().ToLookup(static _ => "");

    /// <summary>
    /// A button that was pressed by the second click of a double click, although it had just appeared.
    /// </summary>
    string? unread;

    /// <summary>Number of steps in each view, popup and kind of battle.</summary>
    readonly Dictionary<string, int> visits = [];

    /// <summary>Number of double and triple clicks so far, in all courses.</summary>
    protected int RepeatedClicks { get; private set; }

    /// <summary>
    /// Seconds after a press in which the game may ignore another one: at any place (QuickClick), and at the same one,
    /// where the player can't have read yet what has appeared (Unread).
    /// </summary>
    const double QuickClick = 0.4, Unread = 1.5;

    double touchedAt = double.MinValue;
    Vector2 touchedPlace;

    /// <summary>When requests reach the server again.</summary>
    double backAt;

    SlowServer? slowServer;
    PlayerFriends? friends;

    /// <summary>Whether messages are lost, so that the player can't know what others do.</summary>
    bool IsCutOff => friends is { IsLineGood: false };

    private protected SlowServer SlowServer => slowServer!;

    /// <summary>How often the players were in each view, popup and kind of battle, the rarest first.</summary>
    protected string Visits =>
        string.Join(", ",
            visits.OrderBy(static visit => visit.Value).Select(static visit => $"{visit.Key} {visit.Value}"));

    /// <summary>Starts the game on a new device with a new account.</summary>
    private protected async Task Begin(PlayerStart start)
    {
        CloseSlowServer();
        LeaveFriends();
        Start();
        Look();
        Loop.Clock.Utc = start.Time;
        SettingManager.Instance.settingData.local = (int)start.Language;
        Lang.Instance.ReloadPatchMsg();
        await StartServer(Accounts, firstDay: start.Kind == PlayerKind.Beginner, dice: new(start.Seed));
        SignIn(static () => new GuestLoginHandler().register(Nickname));
        if (start.HasFriends) friends = new(Server, Nickname);
        using (var store = new AccountStore(Accounts))
            store.RunTransaction(() =>
            {
                var player = store.ByNickname(Nickname)!;
                start.Prepare(store, player);
                if (friends != null) PlayerFriends.Prepare(store, player, start.Kind == PlayerKind.Captain);
                return true;
            });
        friends?.Connect();
        Enter();
    }

    /// <summary>Signs in through a server that can reply late, and opens the main view.</summary>
    void Enter()
    {
        CloseSlowServer();
        backAt = 0;
        slowServer = new(friends?.Address ?? Server.Address, Accounts, Nickname, opensSockets: friends != null);
        DiscardDataAndSignIn();
        Gallery.Open("lobby");
        if (IsLearning) Seconds(3);
        else
        {
            WaitUntilIdle(() => IsMainViewFree);
            ReturnToMainView();
        }
        BeginRules();
    }

    [TearDown]
    public void CloseSlowServer()
    {
        slowServer?.DisposeAsync().AsTask().Wait();
        slowServer = null;
    }

    [TearDown]
    public void LeaveFriends()
    {
        friends?.Dispose();
        friends = null;
    }

    protected override BadLine? Line => slowServer?.Line;

    protected override void WaitForReplies()
    {
        base.WaitForReplies();
        if (slowServer != null && !IsServerIdle) lastChange = Loop.Clock.RealNow;
    }

    /// <summary>Whether the player hasn't ended the tutorial.</summary>
    bool IsLearning => SlowServer.ReadAccount().DueStep > 0;

    /// <summary>Whether the game has received the replies to all its requests.</summary>
    private protected bool IsServerIdle => SlowServer.IsIdle && Loop.Scenes.Get<HttpAgent>() == null;

    protected override void Frame()
    {
        Time.Reach(Loop.Clock.Utc);
        friends?.WaitForMessages();
        slowServer?.IsAway = Loop.Clock.RealNow < backAt;
        base.Frame();
    }

    /// <summary>
    /// Carries out a step and lets the time until the next one pass. Steps that aren't possible now are left out.
    /// </summary>
    private protected void Do(PlayerStep step)
    {
        Step($"{step}");
        CountVisit();
        SlowServer.Line.Delay = step.Delay;
        BeforeStep();
        switch (step.Act)
        {
            case PlayerAct.Tap when Find(step.On) is { } control: Touch(control.At, control); break;
            case PlayerAct.DoubleTap when Find(step.On) is { } control: TouchRepeatedly(control, 2, 0.2f); break;
            case PlayerAct.TripleTap when Find(step.On) is { } control: TouchRepeatedly(control, 3, 0.1f); break;
            case PlayerAct.Reopen: CheckReopened(); break;
            case PlayerAct.Escape:
                hasActed = IsDeliberate() && Ui.Focus == null; // Otherwise only a text field loses the caret.
                if (Loop.Scenes.Get<HeroBookView>() is { Destroyed: false, Overclock.Hero: { } hero })
                    (lastOverclocks, lastOverclocked) = (1, hero.ID);
                Ui.Press(Key.Back);
                break;
            case PlayerAct.Drag when Points(step.On) is [var from, var to]:
                Ui.Pointer.Down(from);
                Ui.Pointer.Move(to);
                Seconds(0.1f);
                Ui.Pointer.Up(to);
                IsDeliberate(to); // The next press can come too soon after this one.
                break;
            case PlayerAct.Wheel when Points(step.On) is [var at, var notches]:
                Ui.Pointer.Move(at);
                Ui.Pointer.Wheel(notches.X);
                break;
            case PlayerAct.Resize when Points(step.On) is [var size]: Ui.Resize((int)size.X, (int)size.Y); break;
            case PlayerAct.Home when IsLearning: HandleInterruption(); break;
            case PlayerAct.Home: FreeAndReturn(); break;
            case PlayerAct.Wait: Seconds(float.Parse(step.On, CultureInfo.InvariantCulture)); break;
            case PlayerAct.Type: Ui.Type(step.On); break;
            case PlayerAct.Watch: WatchBattle(); break;
            case PlayerAct.Friend: friends!.Do(step.On); break;
            case PlayerAct.Line: friends!.SetLine(step.On); break;
            case PlayerAct.Sleep:
                var until = Loop.Clock.Utc.Date.AddDays(1)
                    .AddSeconds(-float.Parse(step.On, CultureInfo.InvariantCulture));
                Loop.Clock.Utc = until > Loop.Clock.Utc ? until : until.AddDays(1);
                sleptAt = Loop.Clock.RealNow;
                break;
            case PlayerAct.Fault: SlowServer.Disturb(Enum.Parse<LineFault>(step.On)); break;
            case PlayerAct.Outage:
                backAt = Loop.Clock.RealNow + float.Parse(step.On, CultureInfo.InvariantCulture);
                break;
            case PlayerAct.Restart:
                Seconds(6);
                StartAgain();
                Look();
                Enter();
                break;
            case PlayerAct.Close:
                CloseAndStartAgain();
                Look();
                Enter();
                break;
        }
        // A little longer than a price must be visible before the player can press its button.
        const float LastLook = 0.4f;
        if (step.Pause > LastLook) Seconds(step.Pause - LastLook);
        NoteNumbers();
        seen = ScreenReader.Controls().ToLookup(DescribeWithTexts, static control => control.At);
        Seconds(MathF.Min(step.Pause, LastLook));
        CheckRules();
        if (step.Act == PlayerAct.Home) ordered = 0;
        CheckEffect(step);
        CheckEscape(step);
        CheckNumbers();
        CheckTexts(step);
    }

    /// <summary>Chooses what another player or the line does next.</summary>
    private protected PlayerStep NextOfFriends(Random dice) => friends!.Next(dice);

    void CountVisit()
    {
        Count(BattleContext.IsOpen ? $"{BattleMode.Current.GetType().Name}{(IsResultShown ? " result" : "")}"
            : UIViewManager.IsOpen ? $"{UIViewManager.Instance.NowView()}"
            : Loop.Scenes.Current.Name);
        foreach (var popup in OpenPopups()) Count(popup.Object.Name);

        void Count(string place) => visits[place] = visits.GetValueOrDefault(place) + 1;
    }

    /// <summary>
    /// Whether a control was already there, with the same texts, when the player last looked at the screen.
    /// </summary>
    private protected bool HasRead(Control control) =>
        seen[DescribeWithTexts(control)].Any(at => Vector2.Distance(at, control.At) < Swing);

    static string DescribeWithTexts(Control control)
    {
        var labels = new List<Label>();
        control.Object.CollectBelow(labels);
        return $"{control} {string.Join(' ', labels.Select(static label => label.DisplayedText))}";
    }

    /// <summary>Presses at the same place again and again, whatever appears there.</summary>
    void TouchRepeatedly(Control control, int times, float gap)
    {
        RepeatedClicks++;
        HashSet<SceneObject> known = [.. ScreenReader.Controls().Select(static one => one.Object)];
        Touch(control.At, control);
        Ui.ButtonTapped += Check;
        for (int i = 1; i < times; i++)
        {
            Seconds(gap);
            Touch(control.At, null);
        }
        Ui.ButtonTapped -= Check;

        void Check(Widget pressed)
        {
            if (!known.Contains(pressed.Object)) unread ??= Control.PathOf(pressed.Object);
        }
    }

    /// <summary>Whether the previous press was long enough ago, so that the game has to react to this one.</summary>
    /// <param name="place">Place of the press; null for a key.</param>
    bool IsDeliberate(Vector2? place = null)
    {
        const float SamePlace = 24; // Distance of two presses of a double click.
        double since = Loop.Clock.RealNow - touchedAt;
        bool isSamePlace = place is { } at && Vector2.Distance(at, touchedPlace) < SamePlace;
        touchedAt = Loop.Clock.RealNow;
        touchedPlace = place ?? touchedPlace;
        return since > (isSamePlace ? Unread : QuickClick);
    }

    void Touch(Vector2 at, Control? control)
    {
        BeforeTouch(control);
        hasActed = IsDeliberate(at) && control?.Object.Get<TextInput>() == null; // A text field only gets the caret.
        Ui.Pointer.Down(at);
        Ui.Pointer.Up(at);
    }

    /// <summary>Returns to the main view. Whatever blocks the way must disappear within a few tries.</summary>
    void FreeAndReturn()
    {
        for (int tries = 0; ; tries++)
            try
            {
                Seconds(1);
                for (int boxes = 0; boxes < 9
                    && (HandleInterruption() || (BattleContext.IsOpen && PopupManager.Instance.ClosePopup())); boxes++)
                    Seconds(0.5f);
                Until(() =>
                    GameMaster.Instance.isLoadingComplete
                    && (!BatterySavingManager.Instance.IsDark || Ui.Reaches("Wake/Icon")),
                    "the battle can be continued", step: 0.2f);
                if (BatterySavingManager.Instance.IsDark) Ui.Drag("Wake/Icon", new(-400, 0));
                if (BattleContext.IsOpen && BattleContext.Clock.isPause) BattleContext.Display!.ClickPauseButton();
                for (int i = 0; i < 30 && BallSeries.IsOn; i++) StopOpening();
                ReturnToMainView();
                return;
            }
            catch (Exception blocked) when (tries < 9 && blocked is InvalidOperationException or AssertionException)
            {
                Seconds(2);
            }
    }

    /// <summary>Otherwise the remaining balls would be opened one after the other for an hour.</summary>
    void StopOpening()
    {
        Ui.Press(Key.Back);
        Seconds(1);
    }

    void WatchBattle()
    {
        for (float passed = 0; passed < LongestStart && (!BattleContext.IsOpen || IsResultShown); passed++) Seconds(1);
        for (float passed = 0; passed < LongestBattle && BattleContext.IsOpen && !IsResultShown; passed++) Seconds(1);
        Seconds(2);
    }

    Control? Find(string name)
    {
        var (path, number) = name.Split('[', ']') is [var before, var digits, ..]
            ? (before, int.Parse(digits, CultureInfo.InvariantCulture))
            : (name, 0);
        return ScreenReader.Controls().Where(control => control.IsUsable && $"{control}" == path)
            .ElementAtOrDefault(number);
    }

    static Vector2[] Points(string text) =>
        [.. text.Split(' ').Select(number => float.Parse(number, CultureInfo.InvariantCulture)).Chunk(2)
            .Select(static pair => new Vector2(pair[0], pair[1]))];
}
