using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby;

/// <summary>The events on the lobby's main screen: their posters, and the box of the April Fools' event.</summary>
static class LobbyEvents
{
    static EventRecord Events => EventRecord.Instance;

    internal static bool IsBoxThere => Events.CheckEventTime(EVENT_KIND.APRIL_FOOL);

    internal static bool IsBoxReady => IsBoxThere && Events.EndEventFoolsDayTimeBox <= ServerTime.Now;

    /// <summary>One poster for each running event. Events with a reward that is ready come first.</summary>
    internal static IEnumerable<EventPoster> Posters =>
        Events.ActiveEvents.OrderByDescending(Events.ClaimableEvents.Contains).Select(PosterOf);

    static EventPoster PosterOf(EVENT_KIND kind)
    {
        string template = $"templates/lobby/event/windows/{kind}".ToLowerInvariant();
        var end = ServerTime.Now.AddSeconds(Events.TimeLeft(kind));
        return new EventPoster(Lang.MSG($"EVENT_TITLE_{(int)kind}"), template, end,
            () => EventPopupManager.SetEvent(kind)) { Waits = () => Events.ClaimableEvents.Contains(kind) };
    }

    /// <summary>
    /// Opens the box of the April Fools' event if it is ready, otherwise the page of the event. The box can be opened
    /// again after some time.
    /// </summary>
    internal static void OpenBox()
    {
        if (Events.EndEventFoolsDayTimeBox > ServerTime.Now)
        {
            EventPopupManager.SetEvent(EVENT_KIND.APRIL_FOOL);
            return;
        }
        IgnoreClicks.ON(1);
        EventFoolsDayBox.Request(Loop.Current.Scenes.Current.WhileAlive((EventFoolsDayBox reply) =>
        {
            if (!reply.IsSucceed()) return;
            Events.SetAprilFoolEventBox(reply.time);
            NotificationBadges.Refresh("AprilFoolButton");
            List<PopupRewardItem.Reward> cards = [.. CreateRewards(ResourceType.gold, reply.Gold),
                .. CreateRewards(ResourceType.chip, reply.Chips),
                .. CreateRewards(ResourceType.spray, reply.Sprays), .. CreateRewards(ResourceType.mod, reply.Mods),
                .. CreateRewards(ResourceType.item, reply.Items)];
            Mathfx.Shuffle(cards);
            OPEN(null, OpenKind.AprilFool, OpenType.NormalOpen, "", cards, null, null);
        }));
    }

    static IEnumerable<PopupRewardItem.Reward> CreateRewards(ResourceType type, int[] values) =>
        values.Where(value => value > 0).Select(value => PopupRewardItem.GET_REWARD(type, value, 1));
}
