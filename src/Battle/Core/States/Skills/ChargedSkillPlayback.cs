namespace Fablemarch.Battle;

/// <summary>
/// Plays the animation and sound of a charged skill. A repeating skill runs until its time is over or <see
/// cref="UnitSkills.EndLoop"/> is called.
/// </summary>
sealed class ChargedSkillPlayback
{
    readonly List<SceneObject> blessed = [];
    readonly PooledCoroutine<(StageAnimationHandler, HeroSkill, ClipState)> playing;
    readonly PooledCoroutine<(StageAnimationHandler, float, float)> goingRound = new(GoRound);
    ClipState? looping;
    Coroutine? voice;

    public ChargedSkillPlayback() => playing = new(Play);

    public IEnumerator<Wait> Run(StageAnimationHandler unit, HeroSkill skill, ClipState clip) =>
        playing.With((unit, skill, clip));

    IEnumerable<Wait> Play(CoroutineArguments<(StageAnimationHandler, HeroSkill, ClipState)> arguments)
    {
        var (unit, skill, clip) = arguments.Value;
        bool loops = skill.IsLoopSkill();
        if (loops) (looping, clip.Wrap) = (clip, Wrap.Loop);
        unit.Clips.PlayAnew(clip, 1);
        voice = unit.Start(unit.Skills.PlayVoice(loops));
        if (loops) yield return Wait.For(goingRound.With((unit, clip.Length * skill.Loop, clip.Length)));
        else yield return Wait.Seconds(clip.Length);
        End(unit);
    }

    /// <summary>
    /// Ends the skill's sound and repetition, also after an interruption. Removes the buffs that last only as long as
    /// the repetition.
    /// </summary>
    public void End(StageAnimationHandler unit)
    {
        voice?.Stop();
        voice = null;
        if (looping == null) return;
        looping.Wrap = Wrap.Once;
        looping = null;
        blessed.Clear();
        foreach (var one in BattleContext.Units.getAll(true, blessed))
            one.Get<StageBuffHandler>()?.Actives.RemoveLoopsOf(unit.Object);
        unit.Skills.ResetLoop();
    }

    /// <summary>
    /// Coroutine that repeats the skill's animation until its time is over. If the skill is ended early, completes the
    /// current repetition.
    /// </summary>
    static IEnumerable<Wait> GoRound(CoroutineArguments<(StageAnimationHandler, float, float)> arguments)
    {
        var (unit, seconds, round) = arguments.Value;
        unit.Skills.IsLooping = true;
        bool asked = false;
        for (float passed = 0; passed < seconds; passed += unit.Clock.Delta)
        {
            if (!asked && unit.Skills.IsLastRound) (asked, seconds) = (true, (int)passed + round);
            yield return Wait.Frame;
        }
    }
}
