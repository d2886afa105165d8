using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>An event and its days. It is already over on the day <paramref name="Ends"/>.</summary>
sealed record ScheduledEvent(EVENT_KIND Kind, DateOnly Begins, DateOnly Ends);
