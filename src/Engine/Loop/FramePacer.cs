namespace Fablemarch.Engine;

/// <summary>
/// Divides the time between two pictures into frames of equal length. Units decide and walk once per frame, so a battle
/// only takes the same course on slow and fast machines if all frames are equally long.
/// </summary>
public sealed class FramePacer
{
    /// <summary>Seconds of game time in a frame.</summary>
    public const float FrameLength = 1 / 60f;

    /// <summary>
    /// Share of a frame by which the game may be ahead or behind. With less, a display that shows 60 pictures a second
    /// would sometimes get two frames for one picture and none for the next, because no two pictures take exactly the
    /// same time.
    /// </summary>
    const float Tolerance = 0.75f;

    /// <summary>
    /// Longest time in seconds that the game makes up for. After a longer pause, for example because the machine has
    /// slept, it goes on where it was.
    /// </summary>
    const float LongestPause = 0.1f;

    float due;
    int last = 1;

    /// <summary>Returns how many frames the game has to run for the next picture.</summary>
    /// <param name="seconds">Time since the previous picture.</param>
    public int Take(float seconds)
    {
        due += MathF.Min(seconds, LongestPause) / FrameLength;
        if (MathF.Abs(due - last) >= Tolerance) last = Math.Max(0, (int)MathF.Round(due));
        due -= last;
        return last;
    }
}
