using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

public sealed class AprilFoolEventManager : PlayEventManager
{
    public required Row Gifts { get; set; }

    protected override string CountKey => "OPEN_EVENT_APRIL_FOOL_DESC_13";

    protected override EventPresent? Record => EventRecord.Instance.event_fools_day;

    protected override void SetEnableData()
    {
        base.SetEnableData();
        Lobby.EventRewardDisplay.Show(Gifts, kind, 0);
    }

    /// <summary>Takes the present after a confirmation question, which is a joke of the April Fools' event.</summary>
    protected override void Take() => PopupMessage.QUESTION(null, "", Lang.MSG("OPEN_EVENT_APRIL_FOOL_MSG"), "", true,
        () =>
            RequestReward<EventFoolsDayDazo>(EventFoolsDayDazo.Request,
                WhileAlive((EventFoolsDayDazo _) => PopupRewardMessage())), null);
}
