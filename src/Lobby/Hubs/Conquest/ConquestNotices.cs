using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>
/// Shows notices to players who are on another screen or in a battle: when a conquest has begun or ended, and when the
/// connection to the party is lost.
/// </summary>
sealed class ConquestNotices(ConquestPartyManager party)
{
    /// <summary>Real seconds without a connection after which the player is told. Most are restored sooner.</summary>
    const double UntoldCut = 2;

    const float UntouchableSeconds = 0.5f; // Time for which a touch that was meant for the closed box has no effect.

    PopupAlarm? notice;

    /// <summary>The last message box that has told the player that the connection is lost.</summary>
    PopupMessage? cutBox;

    /// <summary>
    /// Real time at which the player is told that the connection is lost; null while it is open, infinite afterwards.
    /// </summary>
    double? cutToldAt;

    /// <summary>Text key of the news that the player knows already.</summary>
    string known = "";

    /// <summary>
    /// Text key of the current news: that the conquest has begun, or that its reward waits. Empty if no conquest is
    /// running.
    /// </summary>
    string News
    {
        get
        {
            if (party.NowState != ConquestPartyManager.State.Game) return "";
            return ConquestGameManager.Instance.IsOver ? "CONQUEST_SHARE_WAITS" : "CONQUEST_BEGINS";
        }
    }

    /// <summary>
    /// Shows each news once on any screen. On the lobby's main screen, its notice stays until the player taps it. Call
    /// this every frame.
    /// </summary>
    public void Update()
    {
        TellCut();
        if (!UIViewManager.IsOpen) return;
        string news = News;
        bool isInParty = party.IsRoomDue || UIViewManager.Instance.NowView() == View.conquest_main;
        bool isOnMainScreen = UIViewManager.Instance.IsMain();
        bool hasNews = !isInParty && news != "";
        if (!hasNews) known = news;
        bool canShow = hasNews && (isOnMainScreen ? HasRoomOnMainScreen : news != known);
        if (notice != null)
        {
            bool isOver = notice.Stays ? !canShow || !isOnMainScreen || news != known : isInParty;
            if (isOver) notice.Leave();
            return;
        }
        bool isLoading = !GameMaster.Instance.isLoadingComplete || UIViewManager.Instance.IsChangingView();
        if (!canShow || isLoading || PopupAlarm.IsAnyShown) return;
        known = news;
        notice = PopupAlarm.SHOW(null, Lang.MSG("CONQUEST"), Lang.MSG(news), isOkButton: true, party.ShowRoom);
        if (!isOnMainScreen) return;
        notice.Stays = true;
        notice.Rect.Offset += PopupAlarmManager.OffsetOnMainScreen;
    }

    /// <summary>
    /// Opens a message box that tells the player that the connection is lost. It closes by itself when the game has
    /// connected again.
    /// </summary>
    public void ShowCut()
    {
        if (cutBox is not { Destroyed: false })
            cutBox = PopupMessage.MSG_WARNING(null, Lang.MSG("CONQUEST_CUT"), modal: true, null);
    }

    /// <summary>Tells once that the connection is lost. The party's own screen always shows it.</summary>
    void TellCut()
    {
        if (Nets.IsOpenConquest) CloseCutBox();
        double now = party.Clock.RealNow;
        if (!party.HasParty || Nets.IsOpenConquest) cutToldAt = null;
        else cutToldAt ??= now + UntoldCut;
        if (cutToldAt is not { } due || now < due || !GameMaster.Instance.isLoadingComplete) return;
        cutToldAt = double.PositiveInfinity;
        if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.conquest_main)
            PopupAlarm.SHOW_TOP_PARENT(Lang.MSG("CONQUEST"), Lang.MSG("CONQUEST_CUT"), isOkButton: true, null);
    }

    void CloseCutBox()
    {
        if (cutBox is { Destroyed: false })
        {
            cutBox.clickClose();
            IgnoreClicks.ON(UntouchableSeconds);
        }
        cutBox = null;
    }

    static bool HasRoomOnMainScreen => PopupAlarmManager.HasRoom && !PopupAlarmManager.Instance.HasNews;
}
