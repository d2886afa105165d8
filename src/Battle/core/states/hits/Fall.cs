namespace Fablemarch.Battle;

/// <summary>The clip of a fall, with the stretch of it that repeats while the unit lies.</summary>
readonly struct Fall
{
    const float Landing = 0.6f, Rising = 1.4f; // For who has no clip, or no marks in it.

    readonly StageAnimationHandler unit;
    readonly ClipState? clip;
    readonly float start, end;

    public Fall(StageAnimationHandler unit)
    {
        (this.unit, clip) = (unit, unit.Clips.Down);
        (start, end) = (unit.GetDownEventTime("DownLoopFrameStart"), unit.GetDownEventTime("DownLoopFrameEnd"));
    }

    /// <summary>Seconds until it lies.</summary>
    public float Down => clip == null || start < 0 ? Landing : start;

    /// <summary>Seconds from <see cref="Up"/> to its feet.</summary>
    public float Rise => clip == null ? Rising : clip.Length - Up;

    /// <summary>Seconds to stay down and rise when nothing repeats.</summary>
    public float Rest => clip == null ? Rising : clip.Length - Down;

    public float Round => end - start;

    public bool Repeats => start >= 0 && end > 0;

    float Up => MathF.Max(Landing, end);

    public void Begin(float speed) => Jump(0, speed);

    public void BeginToRise(float speed) => Jump(Up, speed);

    public void SetSpeed(float speed)
    {
        if (clip != null) clip.Speed = speed;
    }

    public void Restart()
    {
        if (clip != null) clip.Time = start;
    }

    /// <summary>Goes on to the end of the clip and answers how long that takes.</summary>
    public float GetUp()
    {
        if (clip == null) return 0;
        clip.Time = end;
        return clip.Length - end;
    }

    void Jump(float time, float speed)
    {
        if (clip == null)
        {
            unit.Clips.Change(unit.Clips.Idle, StopMode.All, speed);
            return;
        }
        clip.Weight = 1;
        unit.Clips.Change(clip, StopMode.All, speed);
        clip.Time = time;
    }
}
