using static Fablemarch.Game.SoundManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Popup that reveals rewards as opening books, one or three at a time. The player already owns the rewards. There is
/// only one popup, which is reused for the next rewards.
/// </summary>
public sealed partial class PopupReward : Screen
{
    /// <summary>
    /// Real seconds between two books that land (BookInterval), until a book has landed (LandingSeconds), and between
    /// two books that open (OpeningInterval).
    /// </summary>
    const float BookInterval = 0.09f, LandingSeconds = 0.42f, OpeningInterval = 0.14f;

    /// <summary>
    /// Real seconds for which rewards are shown before the next ones follow by themselves (RewardSeconds), and for
    /// which valuable ones are shown (ValuableRewardSeconds), so that the player can read what he has found.
    /// </summary>
    const float RewardSeconds = 0.5f, ValuableRewardSeconds = 1.6f;

    const float LeaveSeconds = 0.12f; // Real seconds in which the rewards fade before the next ones are requested.

    /// <summary>
    /// Number of normal balls (reward containers) in a series that open slowly. Later ones open faster, unless they
    /// contain a reward with a special animation, such as a hero.
    /// </summary>
    const int SlowBalls = 3;

    /// <summary>
    /// Shorter times for later balls in a series: QuickRewardSeconds replaces <see cref="RewardSeconds"/>, and
    /// QuickLeaveSeconds replaces <see cref="LeaveSeconds"/>.
    /// </summary>
    const float QuickRewardSeconds = 0.3f, QuickLeaveSeconds = 0.03f;

    /// <summary>
    /// Real seconds to wait for the next rewards after requesting them. If none have arrived by then, the player can
    /// leave.
    /// </summary>
    const float NextRewardTimeout = 2;

    /// <summary>Sort order of the popup's canvas: above all screens, at the same level as message boxes.</summary>
    const int CanvasOrder = 100;

    static PopupReward? popupPanel;

    OpenKind openKind;
    OpenType openType;
    Action? resultFunc, reOpenFunc;
    bool backButtonEnabled, isDone, isStageEmpty, isBrisk;
    int turns;
    PopupRewardItem[] rewardItem = [];
    IReadOnlyList<PopupRewardItem.Reward> rewards = [];
    Coroutine? going;

    /// <summary>How the next rewards open: by a tap, automatically, or many at once.</summary>
    public OpenType Way => openType;

    public required SceneObject Hush { get; set; }

    /// <summary>Container for the book of a single reward.</summary>
    public required SceneObject RewardItem { get; set; }

    /// <summary>Container for the books of three rewards.</summary>
    public required SceneObject RewardItem3 { get; set; }

    public required PopupRewardSpeed RewardSpeed { get; set; }

    /// <summary>Object that is visible while rewards open automatically.</summary>
    public required SceneObject Series { get; set; }

    public required SceneObject Again { get; set; }

    public required SceneObject More { get; set; }

    public required SceneObject Ok { get; set; }

    public required Image openTypeImage { get; set; }

    public required Label remainCountText { get; set; }

    /// <summary>Shows one or three rewards. With any other number, does nothing and returns null.</summary>
    /// <param name="parent">Null for the default parent of message boxes.</param>
    /// <param name="ballText">Text with the number of balls or boxes that are left.</param>
    /// <param name="resultAction">Called once when the player leaves.</param>
    /// <param name="reOpenAction">Opens the next rewards. If it is null, the player can only leave.</param>
    public static PopupReward? OPEN(SceneObject? parent, OpenKind openKind, OpenType openType, string ballText,
        IReadOnlyList<PopupRewardItem.Reward>? itemList, Action? resultAction, Action? reOpenAction)
    {
        if (itemList is not { Count: 1 or 3 }) return null;
        var panel = Panel();
        if (panel.openType == OpenType.None) panel.openType = openType;
        panel.LayOut(itemList);
        return panel.Open(parent, openKind, ballText, resultAction, reOpenAction);
    }

    /// <summary>Shows one reward that isn't a hero or thing of its own, such as gold.</summary>
    public static PopupReward? OPEN(SceneObject? parent, OpenKind openKind, OpenType openType, string ballText,
        ResourceType type, int value, int count, Action? resultAction, Action? reOpenAction) =>
        OPEN(parent, openKind, openType, ballText, [PopupRewardItem.GET_REWARD(type, value, count)], resultAction,
            reOpenAction);

    /// <summary>Shows that many balls are opened at once.</summary>
    public static PopupReward OPEN_SPEED(SceneObject? parent, OpenKind openKind, string ballText, Action? resultAction,
        Action? reOpenAction)
    {
        var panel = Panel();
        panel.openType = OpenType.SpeedOpen;
        panel.LayOut([]);
        return panel.Open(parent, openKind, ballText, resultAction, reOpenAction);
    }

    /// <summary>Closes the popup at once, without calling its <c>resultAction</c>.</summary>
    public static void ClosePopup()
    {
        if (popupPanel == null) return;
        popupPanel.Object.Active = false;
        popupPanel.Object.Destroy();
        popupPanel = null;
    }

    public static bool IsOn() => popupPanel != null;

    /// <summary>Number of balls or boxes that the player can still open. 0 if the opening can't be repeated.</summary>
    [FixedName] public int getReOpenCount() => openKind switch
    {
        OpenKind.ball => UserData.Instance.Ball,
        OpenKind.ball_super => UserData.Instance.BallSuper,
        OpenKind.leagueBox => UserRecord.Instance.LeagueBox,
        OpenKind.JoeTreasureShip => UserData.Instance.Ball / 100,
        _ => 0,
    };

    /// <summary>Ends the automatic series. From now on, the player opens each reward himself.</summary>
    public void AutoStop()
    {
        openType = OpenType.NormalOpen;
        Series.Active = false;
    }

    /// <summary>
    /// Handles a tap beside the rewards like the back button. Ignores it while buttons are visible, and during an
    /// automatic series, which players try to speed up by taps.
    /// </summary>
    public void OnClickBeside()
    {
        if (!Series.Active && !Again.Active) OnClick();
    }

    /// <summary>Handles the back button: closes the popup, or stops the automatic opening.</summary>
    public void OnClick()
    {
        if (isDone) return;
        if (isStageEmpty || (backButtonEnabled && openType != OpenType.CantClose)) Leave();
        else if (openType == OpenType.AutoOpen) AutoStop();
    }

    /// <summary>Opens the next rewards. If the opening can't be repeated, closes the popup.</summary>
    public void OnClickReOpen()
    {
        if (isDone || !backButtonEnabled) return;
        if (reOpenFunc == null)
        {
            Leave();
            return;
        }
        backButtonEnabled = Again.Active = Resting.Active = false;
        if (openType is OpenType.NormalOpen or OpenType.SpeedOpen) Play(UISound.ball_screen_out);
        Run(OpenNext(reOpenFunc));
    }

    protected override void OnShow() => Run(Reveal());

    static PopupReward Panel()
    {
        if (popupPanel == null) popupPanel = Resources.Load<SceneObject>("PopupReward")!.Copy().Get<PopupReward>()!;
        return popupPanel;
    }

    static void Play(UISound sound) => SoundManager.instance.PlayUISound(sound);

    static string Picture(OpenKind kind) => "etc/" + kind switch
    {
        OpenKind.ball => "ball_normal",
        OpenKind.ball_super => "ball_super",
        OpenKind.leagueBox => "box_gold",
        OpenKind.clan_attendance or OpenKind.clan_mission => "icon_clan",
        OpenKind.exploration => "icon_exploration",
        OpenKind.fellowship => "icon_fellowship",
        OpenKind.world_event_ball => "ball_eventsuper",
        OpenKind.AprilFool => "icon_event_fool",
        OpenKind.JoeTreasureShip => "icon_joe_treasure",
        OpenKind.package_box => "icon_event_normal",
        OpenKind.package_superpass_box => "icon_event_superpass",
        _ => "box_dazo_event",
    };

    /// <summary>Shows the closed books for one or three rewards. Their number can change within a series.</summary>
    void LayOut(IReadOnlyList<PopupRewardItem.Reward> found)
    {
        rewards = found;
        RewardItem.Active = rewards.Count == 1;
        RewardItem3.Active = rewards.Count == 3;
        RewardSpeed.Object.Active = rewards.Count == 0;
        Layout column = Again.Get<Column>()!, row = Again.Get<Row>()!;
        var (used, unused) = RewardItem3.Active ? (row, column) : (column, row);
        (unused.Enabled, used.Enabled) = (false, true);
        var places = (rewards.Count == 1 ? RewardItem : RewardItem3).Children;
        rewardItem = new PopupRewardItem[rewards.Count];
        for (int i = 0; i < rewards.Count; i++)
            (rewardItem[i] = places[i].Get<PopupRewardItem>()!).SetSecret(rewards[i], isAlone: rewards.Count == 1);
    }

    PopupReward Open(SceneObject? parent, OpenKind kind, string ballText, Action? resultAction, Action? reOpenAction)
    {
        openKind = kind;
        resultFunc = resultAction;
        reOpenFunc = reOpenAction;
        backButtonEnabled = isStageEmpty = Again.Active = Hush.Active = false;
        openTypeImage.Sprite = Resources.Load<Sprite>(Picture(kind));
        Series.Active = openType == OpenType.AutoOpen;
        Series.Part<Label>("Count").Text = remainCountText.Text = ballText;
        remainCountText.Object.Active = kind is < OpenKind.clan_attendance or > OpenKind.AprilFool;

        Object.SetParent(parent.OrNull() ?? MessageBox.GetParent(), keepPlace: false);
        if (Object.GetAbove<Canvas>() == null) Object.Add<Canvas>().Order = CanvasOrder;
        if (Object.Get<Popup>() == null) Object.Add<Popup>().CloseAction = OnClick;
        if (Running) Run(Reveal());
        else Object.Active = true;
        return this;
    }

    void Run(IEnumerator<Wait> steps)
    {
        going?.Stop();
        going = Start(steps);
    }

    IEnumerator<Wait> Reveal()
    {
        if (RewardSpeed.Object.Active) yield return Wait.For(RewardSpeed.Count());
        isBrisk = openType == OpenType.AutoOpen
            && openKind == OpenKind.ball
            && ++turns > SlowBalls
            && !Array.Exists(rewardItem, card => card.isSpecialDirection);
        if (!isBrisk) yield return Wait.For(LandCards());
        foreach (var card in rewardItem)
        {
            if (card.isSpecialDirection) continue;
            card.SetData();
            if (!isBrisk) yield return Wait.RealSeconds(OpeningInterval);
        }
        foreach (var card in rewardItem)
        {
            if (!card.isSpecialDirection) continue;
            Hush.Active = true;
            yield return Wait.For(card.Hold());
        }
        Hush.Active = false;
        // A new hero is marked when the player has decided whether to add him to the lineup.
        if (Newcomer == null) RevealQueue.MarkShown(rewards);
        if (GoesOn) yield return Wait.RealSeconds(SecondsToRead());
        backButtonEnabled = true;
        if (GoesOn) OnClickReOpen();
        else ShowButtons(reOpenFunc != null);
    }

    /// <summary>
    /// Whether the next rewards open without a touch. A series waits at each new hero, whom the player can add to the
    /// lineup.
    /// </summary>
    bool GoesOn => openType == OpenType.CantClose || (openType == OpenType.AutoOpen && Newcomer == null);

    float SecondsToRead()
    {
        if (isBrisk) return QuickRewardSeconds;
        if (Newcomer != null) return NewHeroSeconds;
        return rewards.Any(reward => reward.isSpecial) ? ValuableRewardSeconds : RewardSeconds;
    }

    IEnumerator<Wait> LandCards()
    {
        foreach (var card in rewardItem)
        {
            card.Land();
            yield return Wait.RealSeconds(BookInterval);
        }
        yield return Wait.RealSeconds(LandingSeconds);
    }

    void ShowButtons(bool isMore)
    {
        More.Active = isMore;
        Ok.Active = !isMore;
        Again.Active = true;
        Series.Active = false;
        // The series goes on by itself.
        More.Part<Label>("ReOpen/Label").Text =
            Lang.MSG(openType == OpenType.AutoOpen ? "ResumeBattle" : "REVEAL_AGAIN");
        OfferForLineup(isMore);
    }

    /// <summary>Continues with the next reward.</summary>
    IEnumerator<Wait> OpenNext(Action next)
    {
        MarkSeen();
        var place = RewardItem3.Active ? RewardItem3 : RewardItem;
        var before = Interface.Capture(place);
        foreach (var card in rewardItem) card.Clear();
        Afterimage.FadeInFrontOf(place, before);
        yield return Wait.RealSeconds(isBrisk ? QuickLeaveSeconds : LeaveSeconds);
        isStageEmpty = true;
        next();
        yield return Wait.RealSeconds(NextRewardTimeout);
        (reOpenFunc, backButtonEnabled) = (null, true); // The request was refused or lost. Let the player leave.
        ShowButtons(isMore: false);
    }

    void MarkSeen()
    {
        RevealQueue.MarkShown(rewards);
        foreach (var card in rewardItem)
            if (card.Weapon is { } item) PopupAlarmManager.Instance.PushWeapon(item);
    }

    void Leave()
    {
        isDone = true;
        MarkSeen();
        popupPanel = null;
        Play(UISound.reward_out);
        Close();
        resultFunc?.Invoke();
        RevealQueue.ShowNext(); // Shows rewards that have arrived in the meantime.
    }

    internal static void ResetStatics() => popupPanel = null;
}
