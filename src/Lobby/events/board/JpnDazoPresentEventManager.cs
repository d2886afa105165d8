/*
 * Asks for the present and opens its parcels as a chain: each opening carries the next as its
 * follow-up, so they come in the order of the reply.
 */
using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

public sealed class JpnDazoPresentEventManager : PlayEventManager
{
    protected override string CountKey => "JPN_DAZO_PRESENT_EVENT_PLAY_COUNT";

    protected override EventPresent? Record => EventRecord.Instance.event_dazo_present;

    protected override void Take() => Ask<EventDazoPresent>(EventDazoPresent.Request, WhileAlive((EventDazoPresent reply) => OpenPresent(reply.result, 0)));

    /// <summary>One parcel after the other, and nobody leaves before the last.</summary>
    static void OpenPresent(string[] parcels, int index)
    {
        if (index >= parcels.Length) return;
        // A parcel is a comma-separated list of mod ids; OPEN shows only one card or three.
        var cards = parcels[index].Split(',').Select(id => PopupRewardItem.GET_REWARD(ResourceType.mod, Cell.ToInt(id), 1)).ToList();
        bool isLast = index == parcels.Length - 1;
        // Three parcels count down 2, 1, 0; without a follow-up the last closes by itself.
        OPEN(null, OpenKind.DazoPresent, OpenType.CantClose, $"{parcels.Length - 1 - index}", cards, null,
            isLast ? null : () => OpenPresent(parcels, index + 1));
    }
}
