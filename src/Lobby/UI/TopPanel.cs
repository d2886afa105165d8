using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Bar above every screen of the lobby. It also checks whether a new day has begun, and then opens the daily popups.
/// </summary>
public sealed class TopPanel : Screen
{
    static readonly IReadOnlyList<(TutorialScript.SORT Tutorial, int From)> syncTutorials =
        [(TutorialScript.SORT.SYNC_20_COMPLETE, 20), (TutorialScript.SORT.SYNC_50_COMPLETE, 50),
            (TutorialScript.SORT.SYNC_80_COMPLETE, 80),
            (TutorialScript.SORT.SYNC_99_COMPLETE, 99)];

    const double CheckInterval = 1; // Real seconds between two checks whether a new day has begun.
    const double RequestInterval = 5; // Least real seconds from the reply about the new day to the next request.

    const float FadeSeconds = 0.15f; // Duration in which the bar disappears or returns.

    /// <summary>
    /// Vertical offset of the player's name: with the sync rate below it (NameYWithSync), and without
    /// (NameYWithoutSync).
    /// </summary>
    const float NameYWithSync = -3, NameYWithoutSync = -14;

    static TopPanel? instance;

    double nextLook; // Real time of the next check whether a new day has begun.

    /// <summary>
    /// Real time from which the game can request the new day; infinite while it waits for the reply. The request is
    /// repeated by itself, so a second one would only burden a slow server.
    /// </summary>
    double nextAsk;

    Action? backActionForOnce;
    bool execNotice, isArrived;
    Coroutine fade;

    /// <summary>The bar of the lobby. Null before the lobby was first opened: check <see cref="IsThere"/>.</summary>
    public static TopPanel Instance => instance!;

    public static bool IsThere => instance != null;

    /// <summary>Title bars of the shown screens. The top bar displays the title of the newest one.</summary>
    public List<TitleBar> Titles { get; } = [];

    public required SceneObject Player { get; set; }
    public required Label Name { get; set; }
    public required Label Rate { get; set; }
    public required Portrait Picture { get; set; }
    public required SceneObject BackButton { get; set; }
    public required Label Title { get; set; }
    public required SceneObject Right { get; set; }
    public required Button YarnHouse { get; set; }

    /// <summary>Panel for chat notifications, which slide out from below the bar.</summary>
    public required SceneObject ChattingAlarm { get; set; }

    /// <summary>
    /// Sets an action that replaces the next click on the back button. Null restores the normal behaviour.
    /// </summary>
    public static void SetBackActionForOnce(Action? action) => instance.OrNull()?.backActionForOnce = action;

    /// <summary>
    /// Shows the back button and the title instead of the player's name. Used on all screens except the lobby's main
    /// screen.
    /// </summary>
    public static void SetBackButtonShowAnimation() => ShowParts(isPlayer: false, isBack: true);

    /// <summary>
    /// Shows the player's name instead of the back button and the title. Used on the lobby's main screen.
    /// </summary>
    public static void SetBackButtonHide() => ShowParts(isPlayer: true, isBack: false);

    public static void SetEtcAndBackButtonHide() => ShowParts(isPlayer: false, isBack: false);

    /// <summary>Allows or blocks touches on the bar. A blocked bar is half transparent.</summary>
    public static void SetEnable(bool isEnable)
    {
        if (instance.OrNull()?.Object.GetOrAdd<Group>() is { Destroyed: false } group)
            (group.Alpha, group.Touchable) = (isEnable ? 1 : 0.5f, isEnable);
    }

    /// <summary>Hides the bar while another element needs the whole screen.</summary>
    public static void SetHidden(bool isHidden)
    {
        if (instance.OrNull() is not { } bar || bar.Object.GetOrAdd<Group>() is not { Destroyed: false } group) return;
        bar.fade.Stop();
        group.Touchable = !isHidden;
        if (bar.Running) bar.fade = bar.Start(Fade(group, isHidden ? 0 : 1));
        else group.Alpha = isHidden ? 0 : 1;
    }

    static IEnumerator<Wait> Fade(Group group, float to)
    {
        float from = group.Alpha;
        if (from != to)
            yield return Wait.Over(FadeSeconds, share => group.Alpha = float.Lerp(from, to, share), isReal: true);
    }

    public void OnClickBackButton()
    {
        if (UIViewManager.Instance.IsLoading)
        {
            Interface.KeepBack();
            return;
        }
        var once = backActionForOnce;
        backActionForOnce = null;
        if (once != null) once();
        else UIViewManager.Instance.PopView();
    }

    public void OnClickChatting() => ChattingPopupManager.Instance.ToggleChattingPanel();

    public void OnClickRelayStationButton() => UIViewManager.Instance.PushView(View.relayStation);

    public void OnClickSetupButton() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.SETTING)?.Active = true;

    public void OnClickSmartGoggles() =>
        UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.SMART_GOGGLE)?.Active = true;

    public void OnClickStampButton()
    {
        // Just after the sign-in, the game doesn't know yet what the calendar shows.
        if (TimeUpdate.isLoginUpdateComplete && CheckStandardTime(notice: true))
            DailyPopupQueue.Begin(DailyPopupQueue.PopupKind.Calendar, () => { });
    }

    public void ShowGoldChipToolTip() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.GOLD_CHIP)?.Active = true;

    public void ShowBallToolTip() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.BALL)?.Active = true;

    /// <summary>
    /// Whether the day for which the game has loaded its data still lasts. If not, this opens the lobby's main screen,
    /// requests the new day and, if notice is true, tells the player. Call this before any action that depends on the
    /// day.
    /// </summary>
    /// <param name="notice">Whether a message tells the player about the new day.</param>
    public bool CheckStandardTime(bool notice)
    {
        if (UserData.Instance.ValidStandardTime()) return true;
        UIViewManager.Instance.GoMain();
        if (notice) PopupMessage.MSG(null, "", Lang.MSG("TIME_UPDATE"), modal: true, null);
        RequestNewDay();
        return false;
    }

    /// <summary>Requests the data of the new day, if one has begun. The player stays where he is.</summary>
    void RequestNewDay()
    {
        if (UserData.Instance.ValidStandardTime()) return;
        if (Clock.RealNow < nextAsk) return;
        nextAsk = double.PositiveInfinity;
        TimeUpdate.Request(WhileAlive<TimeUpdate>(OnNewDay));
    }

    /// <summary>
    /// Calls <see cref="CheckStandardTime"/>, which tells the player if a new day has begun. Returns true without a
    /// lobby, so that development scenes can open single screens, and just after the sign-in, when the game doesn't
    /// know yet how long the day lasts.
    /// </summary>
    public static bool IsToday() =>
        !IsThere || !TimeUpdate.isLoginUpdateComplete || Instance.CheckStandardTime(notice: true);

    /// <summary>
    /// Opens the daily popups if a new day has begun. Called when the player is in the lobby and no loading screen
    /// covers it any more.
    /// </summary>
    public void CheckNotice()
    {
        isArrived = true;
        if (!execNotice) return;
        execNotice = false;
        var first = ServerTime.Now.Day == UserData.Instance.LoginDate
            ? DailyPopupQueue.PopupKind.Parcels
            : DailyPopupQueue.PopupKind.Calendar;
        if (UserRecord.Instance.AttendanceReward || !DailyPopupQueue.Begin(first, RequestSyncTutorials))
            RequestSyncTutorials();
    }

    /// <summary>
    /// Requests the tutorials that explain what the player's sync rate (overall progress) has unlocked so far.
    /// </summary>
    static void RequestSyncTutorials()
    {
        int sync = UserData.Instance.GetSyncRate(UserData.Instance.Exp);
        foreach (var (tutorial, from) in syncTutorials)
            if (sync >= from && !TutorialManager.IsComplete(tutorial)) TutorialManager.Instance.Want(tutorial);
    }

    protected override void OnCreate()
    {
        instance = this;
        Name.Tags = false; // The player has chosen the name, so tags in it are shown as text.
    }

    protected override void OnShow()
    {
        HttpAgent.INIT_TIME_CHECK();
        Right.Part("Goggles").Active =
            UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.SMART_GOGGLE)?.Children.Count > 0;
        UserData.OnUpdateDataEvent += ShowPlayer;
        ShowPlayer(UserData.Instance);
        ChattingPopupManager.Instance.SetAlramPanel(ChattingAlarm);
        After(0.1f, RequestNewDay);
    }

    protected override void OnHide() => UserData.OnUpdateDataEvent -= ShowPlayer;

    protected override void OnFrame()
    {
        LookForDay();
        YarnHouse.Usable = UIViewManager.Instance.NowView() != View.relayStation;
        if (Titles is not [.., var bar]) return;
        if (bar.Title.Key != "") Title.Key = bar.Title.Key;
        else Title.Text = bar.Title.Text;
    }

    /// <summary>
    /// Checks regularly on the lobby's main screen whether a new day has begun, for example at midnight.
    /// </summary>
    void LookForDay()
    {
        if (!isArrived || Clock.RealNow < nextLook || !UIViewManager.Instance.IsMain()
            || TutorialManager.Instance.isPlayTutorial())
        {
            return;
        }
        nextLook = Clock.RealNow + CheckInterval;
        CheckStandardTime(notice: false);
    }

    static void ShowParts(bool isPlayer, bool isBack)
    {
        if (instance == null) return;
        instance.Player.Active = isPlayer;
        instance.BackButton.Active = instance.Title.Object.Active = isBack;
    }

    void ShowPlayer(UserData user)
    {
        (Name.Text, Rate.Text) = (user.Nickname ?? "", user.GetSync());
        Rate.Object.Parent!.Active = user.ShowsSync;
        Name.Rect.Offset = Name.Rect.Offset with { Y = user.ShowsSync ? NameYWithSync : NameYWithoutSync };
        Picture.Figure =
            LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD,
                completed: false)?.FirstOrDefault(hero => hero != null)?.GetFace()
            ?? "marigold";
    }

    void OnNewDay(TimeUpdate day)
    {
        nextAsk = Clock.RealNow + RequestInterval;
        if (!day.IsSucceed()) return;
        if (TutorialManager.getActiveTutorialID() != 0) return;
        execNotice = true;
        if (isArrived) CheckNotice(); // The answer may arrive after the player has entered the lobby.
    }

    internal static void ResetStatics() => instance = null;
}
