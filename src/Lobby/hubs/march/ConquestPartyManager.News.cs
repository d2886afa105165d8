namespace Fablemarch.Lobby;

// What whoever looks at something else hears of his march: that it has begun, and that it is over.
public sealed partial class ConquestPartyManager
{
    PopupAlarm? notice;
    string told = "";

    /// <summary>None as long as there is no march, or he sits before its map.</summary>
    string News =>
        NowState != State.Game || isRoomDue || !UIViewManager.IsOpen || UIViewManager.Instance.NowView() == View.conquest_main
            ? ""
            : March.IsOver ? "CONQUEST_SHARE_WAITS" : "CONQUEST_BEGINS";

    /// <summary>It runs in wherever he is. In the square it stays until it is touched, and makes room for whatever else there is to tell.</summary>
    void TellNews()
    {
        bool isInSquare = PopupAlarmManager.HasRoom;
        if (notice != null)
        {
            if (News != told || notice.Stays && (!isInSquare || PopupAlarmManager.Instance.HasNews)) notice.Leave();
            return;
        }
        if (NowState != State.Game) told = "";
        if (News is not { Length: > 0 } news || (isInSquare ? PopupAlarmManager.Instance.HasNews : news == told)) return;
        if (PopupAlarm.IsAnyShown || !GameMaster.Instance.isLoadingComplete || UIViewManager.Instance.IsChangingView()) return;
        told = news;
        notice = PopupAlarm.SHOW(null, Lang.MSG("CONQUEST"), Lang.MSG(news), isOkButton: true, ShowRoom);
        if (!isInSquare) return;
        notice.Stays = true;
        notice.Rect.Offset += PopupAlarmManager.InStreet;
    }
}
