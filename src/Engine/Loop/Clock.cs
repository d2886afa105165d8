namespace Fablemarch.Engine;

/// <summary>Game time and real time. Only the loop advances them.</summary>
public sealed class Clock
{
    /// <summary>Seconds of game time in a physics step.</summary>
    public const float StepLength = 0.02f;

    // Sums of rounded frame times may fall short by this much. A wait must not take one more frame because of it.
    /// <summary>Seconds. Tolerance for rounding errors in sums of frame times.</summary>
    internal const double Epsilon = 1e-6;

    double owed;
    DateTime start = DateTime.UnixEpoch;

    /// <summary>Speed of game time relative to real time. 0 stops game time.</summary>
    public float Scale
    {
        get;
        set =>
            field = value >= 0
                ? value
                : throw new ArgumentOutOfRangeException(nameof(value), value, "Time cannot run backwards.");
    } = 1;

    /// <summary>Length of this frame in seconds of game time.</summary>
    public float Delta { get; private set; }

    /// <summary>
    /// Least speed of effects and of animations of the interface that follow game time, relative to real time. Set it
    /// if they must stay in motion while game time almost stands still.
    /// </summary>
    public float LeastShownSpeed { get; set; }

    /// <summary>
    /// Seconds by which effects and animations of the interface that follow game time advance in this frame.
    /// </summary>
    public float ShownDelta => MathF.Max(Delta, RealDelta * LeastShownSpeed);

    /// <summary>Length of this frame in seconds of real time.</summary>
    public float RealDelta { get; private set; }

    /// <summary>
    /// Seconds of game time since the start. It is a double because very short frames would be lost when added to a
    /// large float.
    /// </summary>
    public double Now { get; private set; }

    public double RealNow { get; private set; }

    /// <summary>
    /// Date and time of day. The host sets it at the start and when the machine wakes up; from then on it runs with
    /// real time.
    /// </summary>
    public DateTime Utc
    {
        get => start.AddSeconds(RealNow);
        set => start = value.AddSeconds(-RealNow);
    }

    /// <summary>Share of the next physics step that has passed, from 0 to 1.</summary>
    public float StepShare => Math.Clamp((float)(owed / StepLength), 0, 1);

    /// <summary>Number of frames since the start.</summary>
    public int Frame { get; private set; }

    /// <summary>
    /// Starts a new physics step now, so that what begins in this frame always has the same number of steps and gives
    /// the same result.
    /// </summary>
    public void Align() => owed = 0;

    internal void Advance(float seconds)
    {
        if (!(seconds >= 0))
            throw new ArgumentOutOfRangeException(nameof(seconds), seconds, "A frame cannot take less than no time.");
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
