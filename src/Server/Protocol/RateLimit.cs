namespace Fablemarch.Server;

/// <summary>
/// Limits how often something can happen in a period of time. Not thread-safe: call it under a lock or in a
/// transaction.
/// </summary>
sealed class RateLimit(int most, TimeSpan period)
{
    readonly Queue<DateTime> times = [];

    /// <summary>
    /// Counts an event and returns true. Returns false for an event beyond the limit, which isn't counted.
    /// </summary>
    public bool TryCount(DateTime now)
    {
        if (CountAt(now) >= most) return false;
        times.Enqueue(now);
        return true;
    }

    /// <summary>
    /// Number of events in the period before a time. Times in the future don't count, because the clock was set back.
    /// </summary>
    public int CountAt(DateTime now)
    {
        while (times.TryPeek(out var first) && (first <= now - period || first > now)) times.Dequeue();
        return times.Count;
    }
}
