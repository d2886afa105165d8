namespace Fablemarch.Engine;

/// <summary>Phases of a frame in which coroutines can continue.</summary>
enum LoopPhase : byte { Frame, Step, FrameEnd }

/// <summary>
/// What a coroutine waits for: <c>yield return Wait.Seconds(0.5f)</c>. Even a wait of 0 seconds lasts until the next
/// phase in which coroutines run.
/// </summary>
public readonly struct Wait
{
    internal enum Kind : byte { Beat, Seconds, RealSeconds, Condition, Routine, Steps, Over, RealOver }

    internal readonly object? What;
    internal readonly float Length;
    internal readonly int Use;
    internal readonly Ease Ease;
    internal readonly Kind Reason;
    internal readonly LoopPhase Phase;

    Wait(Kind kind, float length = 0, object? what = null, LoopPhase phase = LoopPhase.Frame, int use = 0,
        Ease ease = Ease.Even)
    {
        Reason = kind;
        Length = length;
        What = what;
        Phase = phase;
        Use = use;
        Ease = ease;
    }

    public static Wait Frame => default;

    /// <summary>
    /// Waits until the late calls of this frame are over, or of the next frame if they are over already.
    /// </summary>
    public static Wait FrameEnd => new(Kind.Beat, phase: LoopPhase.FrameEnd);

    /// <summary>Waits until the next physics step has moved the bodies.</summary>
    public static Wait Step => new(Kind.Beat, phase: LoopPhase.Step);

    public static Wait Seconds(float gameTime) => new(Kind.Seconds, gameTime);

    public static Wait RealSeconds(float realTime) => new(Kind.RealSeconds, realTime);

    /// <summary>
    /// Animates something: calls <paramref name="show"/> with the progress from 0 to 1, at once and in each frame,
    /// until the time has passed.
    /// </summary>
    /// <param name="show">Receives 0 at first and exactly 1 at the end.</param>
    /// <param name="isReal">Counts real seconds, also while the game stands still; else game time.</param>
    public static Wait Over(float seconds, Action<float> show, Ease ease = Ease.Even, bool isReal = false) =>
        new(isReal ? Kind.RealOver : Kind.Over, seconds, show, ease: ease);

    public static Wait Until(Func<bool> condition) => new(Kind.Condition, what: condition);

    /// <summary>Runs other steps as part of this coroutine and waits for their end.</summary>
    public static Wait For(IEnumerator<Wait> steps) => new(Kind.Steps, what: steps);

    /// <summary>Waits until another coroutine has ended.</summary>
    public static implicit operator Wait(Coroutine routine) =>
        new(Kind.Routine, what: routine.Handle.Item, use: routine.Handle.Use);
}
