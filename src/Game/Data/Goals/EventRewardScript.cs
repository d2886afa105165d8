namespace Fablemarch.Game;

/// <summary>Table row: reward of a limited-time event.</summary>
public sealed class EventRewardScript(Cells row) : Script<EventRewardScript>, IScript<EventRewardScript>
{
    public EventReward Reward { get; init; } = EventReward.Read(row);

    public static string GET_SCRIPT_NAME() => "event_reward";

    public static EventRewardScript Read(Cells row) => new(row);

    /// <summary>Returns all parts of a reward.</summary>
    /// <param name="place">Place in the event, see <see cref="Rules.EventReward.Place"/>.</param>
    public static List<EventReward> GET_LIST(EVENT_KIND kind, int place) =>
        [.. Table.Rows.Select(row => row.Reward).Where(reward => reward.Event == kind && reward.Place == place)];
}
