namespace Fablemarch.Battle;

/// <summary>Plays the animation of a fall. One part of it repeats while the unit lies on the ground.</summary>
readonly struct Fall
{
    // Seconds until a unit lies on the ground, if its animation doesn't say it. It never gets up earlier.
    const float LandingSeconds = 0.6f;
    const float DefaultRiseSeconds = 1.4f; // Seconds for getting up, for units without animation.

    readonly StageAnimationHandler unit;
    readonly ClipState? clip;
    readonly float start, end;

    public Fall(StageAnimationHandler unit)
    {
        (this.unit, clip) = (unit, unit.Clips.Down);
        start = unit.GetDownEventTime("DownLoopFrameStart");
        end = unit.GetDownEventTime("DownLoopFrameEnd");
    }

    /// <summary>Seconds until the unit lies on the ground.</summary>
    public float Down => clip == null || start < 0 ? LandingSeconds : start;

    /// <summary>Seconds from <see cref="Up"/> until the unit stands.</summary>
    public float Rise => clip == null ? DefaultRiseSeconds : clip.Length - Up;

    /// <summary>Seconds for lying and getting up, if no part of the animation repeats.</summary>
    public float Rest => clip == null ? DefaultRiseSeconds : clip.Length - Down;

    public float Round => end - start;

    public bool Repeats => start >= 0 && end > 0;

    float Up => MathF.Max(LandingSeconds, end);

    /// <summary>Seconds for which the part that repeats has played since it last began.</summary>
    public float Played => clip == null ? 0 : MathF.Max(0, clip.Time - start);

    public void Begin(float speed) => Jump(FindBeginning(), speed);

    public void BeginToRise(float speed) => Jump(Up, speed);

    public void SetSpeed(float speed)
    {
        if (clip != null) clip.Speed = speed;
    }

    public void Restart()
    {
        if (clip != null) clip.Time = start;
    }

    /// <summary>
    /// Continues with the part of the animation in which the unit gets up. Returns its duration in seconds.
    /// </summary>
    public float GetUp()
    {
        if (clip == null) return 0;
        clip.Time = end;
        return clip.Length - end;
    }

    /// <summary>
    /// Returns the time of the animation at which the fall begins. A super monster that lies or gets up is too heavy to
    /// leap up first: it only sinks back to the ground.
    /// </summary>
    float FindBeginning()
    {
        const float Landing = 0.75f; // Share of the fall after which the body touches the ground.
        if (clip is not { On: true } || !unit.IsSuperMonster()) return 0;
        if (clip.Time < start * Landing) return clip.Time;
        float risen = MathF.Max(0, clip.Time - end) / (clip.Length - end);
        return start * Landing * (1 - risen * risen);
    }

    /// <summary>Plays the fall from a moment on.</summary>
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
