namespace Fablemarch.Engine;

/// <summary>Game time and real time. Only the loop moves them on.</summary>
public sealed class Clock
{
    /// <summary>The length of a physics step in game time.</summary>
    public const float StepLength = 0.02f;

    // Sums of rounded frame times may fall this far short; a wait must not cost a frame more for it.
    internal const double Epsilon = 1e-6;

    double owed;
    DateTime start = DateTime.UnixEpoch;

    /// <summary>How fast game time runs against real time. 0 stops it, 0.001 all but does.</summary>
    public float Scale
    {
        get;
        set => field = value >= 0 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "Time cannot run backwards.");
    } = 1;

    /// <summary>The game time that this frame took.</summary>
    public float Delta { get; private set; }

    /// <summary>The real time that this frame took.</summary>
    public float RealDelta { get; private set; }

    /// <summary>Game time since the start. Double, because a frame at scale 0.001 would vanish in a long sum of floats.</summary>
    public double Now { get; private set; }

    public double RealNow { get; private set; }

    /// <summary>The date and time of day. The host sets it when it starts and when the machine wakes; from there it runs with real time.</summary>
    public DateTime Utc
    {
        get => start.AddSeconds(RealNow);
        set => start = value.AddSeconds(-RealNow);
    }

    /// <summary>Frames since the start.</summary>
    public int Frame { get; private set; }

    /// <summary>The next physics step comes a whole step from now, so that what begins here runs alike whenever it begins.</summary>
    public void Align() => owed = 0;

    internal void Advance(float seconds)
    {
        if (!(seconds >= 0)) throw new ArgumentOutOfRangeException(nameof(seconds), seconds, "A frame cannot take less than no time.");
        Frame++;
        RealDelta = seconds;
        Delta = seconds * Scale;
        RealNow += RealDelta;
        Now += Delta;
        owed += Delta;
    }

    internal bool TakeStep()
    {
        if (owed + Epsilon < StepLength) return false;
        owed -= StepLength;
        return true;
    }
}
