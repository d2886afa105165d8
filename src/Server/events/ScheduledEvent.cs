using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>An event and its days; on the last one named it is over.</summary>
sealed record ScheduledEvent(EVENT_KIND Kind, DateOnly Begins, DateOnly Ends);
