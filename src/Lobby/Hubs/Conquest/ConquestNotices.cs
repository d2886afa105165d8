namespace Fablemarch.Lobby;

/// <summary>Shows a notice when a conquest has begun or ended, to players who are on another screen.</summary>
sealed class ConquestNotices(ConquestPartyManager party)
{
    PopupAlarm? notice;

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

    static bool HasRoomOnMainScreen => PopupAlarmManager.HasRoom && !PopupAlarmManager.Instance.HasNews;
}
