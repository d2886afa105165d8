/*
 * Reads each row of the event_reward table into a Gift. GET_LIST picks those whose event and place
 * both match, in row order, and gives an empty list when none does.
 */
namespace Fablemarch.Game;

/// <summary>What an event gives.</summary>
public sealed class EventRewardScript(Cells row) : Script<EventRewardScript>, IScript<EventRewardScript>
{
    public Gift Gift { get; init; } = Gift.Read(row);

    public static string GET_SCRIPT_NAME() => "event_reward";

    public static EventRewardScript Read(Cells row) => new(row);

    /// <param name="place">See <see cref="Rules.Gift.Place"/>.</param>
    public static List<Gift> GET_LIST(EVENT_KIND kind, int place) =>
        [.. Table.Rows.Select(row => row.Gift).Where(gift => gift.Event == kind && gift.Place == place)];
}
