using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

public sealed class JpnDazoPresentEventManager : PlayEventManager
{
    protected override string CountKey => "JPN_DAZO_PRESENT_EVENT_PLAY_COUNT";

    protected override EventPresent? Record => EventRecord.Instance.event_dazo_present;

    protected override void Take() =>
        RequestReward<EventDazoPresent>(EventDazoPresent.Request,
            WhileAlive((EventDazoPresent reply) => OpenPresent(reply.result, 0)));

    /// <summary>
    /// Opens the presents one after another, beginning with the one at this index. The player can't leave before the
    /// last.
    /// </summary>
    static void OpenPresent(string[] presents, int index)
    {
        if (index >= presents.Length) return;
        var cards = presents[index].Split(',')
            .Select(id => PopupRewardItem.GET_REWARD(ResourceType.mod, Cell.ToInt(id), 1)).ToList();
        bool isLast = index == presents.Length - 1;
        OPEN(null, OpenKind.DazoPresent, OpenType.CantClose, $"{presents.Length - 1 - index}", cards, null,
            isLast ? null : () => OpenPresent(presents, index + 1));
    }
}
