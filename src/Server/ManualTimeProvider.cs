namespace Fablemarch.Server;

/// <summary>
/// Clock that only moves when <see cref="Reach"/> is called. Tests use it, and so do runs that are faster than real
/// time.
/// </summary>
public sealed class ManualTimeProvider(DateTime utc) : TimeProvider
{
    readonly Lock turn = new();
    readonly List<ManualTimer> timers = [];
    DateTimeOffset now = new(utc, TimeSpan.Zero);

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    /// <summary>
    /// Error of the displayed date and time, to simulate a wrong system clock. Timers aren't affected.
    /// </summary>
    public TimeSpan Off { get; set; }

    public override long GetTimestamp()
    {
        lock (turn) return now.Ticks;
    }

    public override DateTimeOffset GetUtcNow()
    {
        lock (turn) return now + Off;
    }

    /// <summary>
    /// Moves the clock forward until it shows a time. All timers that are due by then fire, each at its own time. The
    /// clock never runs back.
    /// </summary>
    public void Reach(DateTime utc)
    {
        var end = new DateTimeOffset(utc, TimeSpan.Zero) - Off;
        while (TakeNext(end) is { } timer) timer.Ring();
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new ManualTimer(this, () => callback(state));
        timer.Change(dueTime, period);
        return timer;
    }

    /// <summary>
    /// Returns the next timer that must fire and moves the clock to its time. If no timer is due until the end, moves
    /// the clock there and returns null.
    /// </summary>
    ManualTimer? TakeNext(DateTimeOffset end)
    {
        lock (turn)
        {
            ManualTimer? next = null;
            foreach (var timer in timers) // PERF: in each frame, a query would create garbage.
                if (timer.Due <= end && (next == null || timer.Due < next.Due)) next = timer;
            var reached = next?.Due ?? end;
            if (reached > now) now = reached;
            if (next != null && !next.Repeat()) timers.Remove(next);
            return next;
        }
    }

    sealed class ManualTimer(ManualTimeProvider time, Action ring) : ITimer
    {
        TimeSpan period;

        public DateTimeOffset Due { get; private set; }

        public void Ring() => ring();

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (time.turn)
            {
                time.timers.Remove(this);
                if (dueTime == Timeout.InfiniteTimeSpan) return true;
                (Due, this.period) = (time.now + dueTime, period);
                time.timers.Add(this);
                return true;
            }
        }

        /// <summary>Sets the next time of a repeating timer.</summary>
        /// <returns>Whether the timer fires again.</returns>
        public bool Repeat()
        {
            Due += period;
            return period > TimeSpan.Zero;
        }

        public void Dispose() => Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
