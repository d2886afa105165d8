using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The bar above every screen of the lobby, and what is due when somebody arrives there: a new day, and what it brings.</summary>
public sealed class TopPanel : Screen
{
    static readonly IReadOnlyList<(TutorialScript.SORT Lesson, int From)> bondLessons =
        [(TutorialScript.SORT.SYNC_20_COMPLETE, 20), (TutorialScript.SORT.SYNC_50_COMPLETE, 50), (TutorialScript.SORT.SYNC_80_COMPLETE, 80),
            (TutorialScript.SORT.SYNC_99_COMPLETE, 99)];

    const double LookAgain = 1, AskAgain = 5;

    /// <summary>Where the name stands beside the face.</summary>
    const float OverBond = -3, Alone = -14;

    static TopPanel? instance;

    double nextLook, nextAsk;
    Action? backActionForOnce;
    bool execNotice, isArrived;

    /// <summary>That of the lobby; a battle has none.</summary>
    public static TopPanel Instance => instance!;

    public static bool IsThere => instance != null;

    /// <summary>The bars drawn on what is shown now; the newest names the place.</summary>
    public List<TitleBar> Titles { get; } = [];

    public required SceneObject Player { get; set; }
    public required Label Name { get; set; }
    public required Label Rate { get; set; }
    public required Portrait Picture { get; set; }
    public required SceneObject BackButton { get; set; }
    public required Label Title { get; set; }
    public required SceneObject Right { get; set; }

    /// <summary>News of others come out from under the bar.</summary>
    public required SceneObject ChattingAlarm { get; set; }

    /// <summary>What the next step back does instead of going back.</summary>
    public static void SetBackActionForOnce(Action? action) => instance.OrNull()?.backActionForOnce = action;

    /// <summary>Away from the hub.</summary>
    public static void SetBackButtonShowAnimation() => Turn(isPlayer: false, isBack: true);

    /// <summary>In the hub.</summary>
    public static void SetBackButtonHide() => Turn(isPlayer: true, isBack: false);

    public static void SetEtcAndBackButtonHide() => Turn(isPlayer: false, isBack: false);

    /// <summary>Whether it can be touched; else it is pale.</summary>
    public static void SetEnable(bool isEnable)
    {
        if (instance.OrNull()?.Object.GetOrAdd<Group>() is { Destroyed: false } group) (group.Alpha, group.Touchable) = (isEnable ? 1 : 0.5f, isEnable);
    }

    /// <summary>While something has the whole picture for itself.</summary>
    public static void SetHidden(bool isHidden)
    {
        if (instance.OrNull()?.Object.GetOrAdd<Group>() is { Destroyed: false } group) (group.Alpha, group.Touchable) = (isHidden ? 0 : 1, !isHidden);
    }

    public void OnClickBackButton()
    {
        var once = backActionForOnce;
        backActionForOnce = null;
        if (once != null) once();
        else UIViewManager.Instance.PopView();
    }

    public void OnClickChatting() => ChattingPopupManager.Instance.OnChattingPanel();

    public void OnClickSetupButton() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.SETTING)?.Active = true;

    public void OnClickSmartGoggles() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.SMART_GOGGLE)?.Active = true;

    public void OnClickStampButton()
    {
        if (CheckStandardTime(notice: true)) DailyPopupQueue.Begin(DailyPopupQueue.PopupKind.Calendar, () => { });
    }

    public void ShowGoldChipToolTip() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.GOLD_CHIP)?.Active = true;

    public void ShowBallToolTip() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.BALL)?.Active = true;

    /// <summary>
    /// Whether the day that the game knows still lasts. Else the player is brought to the hub, and the new day is asked for:
    /// whatever counts by days asks here first, and does nothing on a false.
    /// </summary>
    /// <param name="notice">Whether the player is told.</param>
    public bool CheckStandardTime(bool notice)
    {
        if (UserData.Instance.ValidStandardTime()) return true;
        UIViewManager.Instance.GoMain();
        if (notice) PopupMessage.MSG(null, "", Lang.MSG("TIME_UPDATE"), modal: true, null);
        if (Clock.RealNow < nextAsk) return false; // The answer is on its way.
        nextAsk = Clock.RealNow + AskAgain;
        TimeUpdate.Request(WhileAlive<TimeUpdate>(OnNewDay));
        return false;
    }

    /// <summary>The same with a notice, for what may also be looked at without a lobby.</summary>
    public static bool IsToday() => !IsThere || Instance.CheckStandardTime(notice: true);

    /// <summary>The player stands in the lobby, and no loading screen hides it any more.</summary>
    public void CheckNotice()
    {
        isArrived = true;
        if (!execNotice) return;
        execNotice = false;
        if (UserRecord.Instance.AttendanceReward
            || !DailyPopupQueue.Begin(ServerTime.Now.Day == UserData.Instance.LoginDate ? DailyPopupQueue.PopupKind.Parcels
            : DailyPopupQueue.PopupKind.Calendar, WantBondLessons))
            WantBondLessons();
    }

    /// <summary>Each step of the bond opens something, which a lesson explains.</summary>
    static void WantBondLessons()
    {
        int sync = UserData.Instance.GetSyncRate(UserData.Instance.Exp);
        foreach (var (lesson, from) in bondLessons)
            if (sync >= from && !TutorialManager.IsComplete(lesson)) TutorialManager.Instance.Want(lesson);
    }

    protected override void OnCreate()
    {
        instance = this;
        Name.Tags = false; // It is the player's own.
    }

    protected override void OnShow()
    {
        HttpAgent.INIT_TIME_CHECK();
        Right.Part("Goggles").Active = UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.SMART_GOGGLE)?.Children.Count > 0;
        UserData.OnUpdateDataEvent += ShowPlayer;
        ShowPlayer(UserData.Instance);
        ChattingPopupManager.Instance.SetAlramPanel(ChattingAlarm);
        After(0.1f, () => CheckStandardTime(notice: false));
    }

    protected override void OnHide() => UserData.OnUpdateDataEvent -= ShowPlayer;

    protected override void OnFrame()
    {
        LookForDay();
        if (Titles is not [.., var bar]) return;
        if (bar.Title.Key != "") Title.Key = bar.Title.Key;
        else Title.Text = bar.Title.Text;
    }

    /// <summary>Midnight in the square, or a machine that has slept: the new day comes by itself as soon as the player stands there.</summary>
    void LookForDay()
    {
        if (!isArrived || Clock.RealNow < nextLook || !UIViewManager.Instance.IsMain() || TutorialManager.Instance.isPlayTutorial()) return;
        nextLook = Clock.RealNow + LookAgain;
        CheckStandardTime(notice: false);
    }

    static void Turn(bool isPlayer, bool isBack)
    {
        if (instance == null) return;
        instance.Player.Active = isPlayer;
        instance.BackButton.Active = instance.Title.Object.Active = isBack;
    }

    void ShowPlayer(UserData user)
    {
        (Name.Text, Rate.Text) = (user.Nickname ?? "", user.GetSync());
        Rate.Object.Parent!.Active = user.ShowsSync;
        Name.Rect.Offset = Name.Rect.Offset with { Y = user.ShowsSync ? OverBond : Alone };
        Picture.Figure = LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false)?.FirstOrDefault(hero => hero != null)?.GetFace()
            ?? "marigold";
    }

    void OnNewDay(TimeUpdate day)
    {
        if (!day.IsSucceed()) return;
        if (TutorialManager.getActiveTutorialID() != 0) return;
        execNotice = true;
        if (isArrived) CheckNotice(); // A slow answer brings the day no less.
    }

    internal static void ResetStatics() => instance = null;
}
