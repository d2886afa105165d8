namespace Fablemarch.Lobby;

// What whoever looks at something else hears of his march: that it has begun, and that it is over.
public sealed partial class ConquestPartyManager
{
    /// <summary>What stays has no messenger beside it: else it would hide what the event board says.</summary>
    static readonly Vector2 WithoutBobbin = new(-122, 0);

    PopupAlarm? notice;
    string known = "";

    /// <summary>None as long as there is no march.</summary>
    string News => NowState != State.Game ? "" : March.IsOver ? "CONQUEST_SHARE_WAITS" : "CONQUEST_BEGINS";

    /// <summary>It runs in wherever he is. In the square it stays until it is touched, and makes room for whatever else there is to tell.</summary>
    void TellNews()
    {
        if (!UIViewManager.IsOpen) return;
        string news = News;
        bool isThere = isRoomDue || UIViewManager.Instance.NowView() == View.conquest_main, isInSquare = UIViewManager.Instance.IsMain();
        bool isSilent = isThere || news == "" || (isInSquare ? !PopupAlarmManager.HasRoom || PopupAlarmManager.Instance.HasNews : news == known);
        if (isThere || news == "") known = news;
        if (notice != null)
        {
            if (notice.Stays ? isSilent || !isInSquare || news != known : isThere) notice.Leave();
        }
        else if (!isSilent && !PopupAlarm.IsAnyShown && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView())
        {
            known = news;
            notice = PopupAlarm.SHOW(null, Lang.MSG("CONQUEST"), Lang.MSG(news), isOkButton: true, ShowRoom);
            if (!isInSquare) return;
            notice.Stays = true;
            notice.Rect.Offset += PopupAlarmManager.InStreet + WithoutBobbin;
        }
    }
}
