using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What happens by the calendar, by the names of content/world/events.json.</summary>
sealed record Events(Events.Stamps attendance)
{
    /// <param name="weeks">What each full week gives.</param>
    public sealed record Stamps(AttendaceWeekReward[] weeks);
}
