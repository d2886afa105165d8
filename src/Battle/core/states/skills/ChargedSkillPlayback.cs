namespace Fablemarch.Battle;

/// <summary>The clip and the voice of a charged skill. A looping one goes round until its time is up, or until somebody has asked for its end.</summary>
sealed class ChargedSkillPlayback
{
    readonly List<SceneObject> blessed = [];
    readonly PooledCoroutine<(StageAnimationHandler, HeroSkill, ClipState)> playing;
    readonly PooledCoroutine<(StageAnimationHandler, float, float)> goingRound = new(GoRound);
    ClipState? looping;
    Coroutine? voice;

    public ChargedSkillPlayback() => playing = new(Play);

    public IEnumerator<Wait> Run(StageAnimationHandler unit, HeroSkill skill, ClipState clip) => playing.With((unit, skill, clip));

    IEnumerable<Wait> Play(CoroutineArguments<(StageAnimationHandler, HeroSkill, ClipState)> arguments)
    {
        var (unit, skill, clip) = arguments.Value;
        bool loops = skill.IsLoopSkill();
        if (loops) (looping, clip.Wrap) = (clip, Wrap.Loop);
        unit.Clips.PlayAnew(clip, 1);
        voice = unit.Start(unit.Skills.Voice(loops));
        if (loops) yield return Wait.For(goingRound.With((unit, clip.Length * skill.Loop, clip.Length)));
        else yield return Wait.Seconds(clip.Length);
        End(unit);
    }

    /// <summary>Also for a skill that was cut short: what a loop gives to others must not outlast it.</summary>
    public void End(StageAnimationHandler unit)
    {
        voice?.Stop();
        voice = null;
        if (looping == null) return;
        looping.Wrap = Wrap.Once;
        looping = null;
        blessed.Clear();
        foreach (var one in BattleContext.Units.getAll(true, blessed)) one.Get<StageBuffHandler>()?.Actives.RemoveLoopsOf(unit.Object);
        unit.Skills.LoopEnded();
    }

    /// <summary>Who is asked to end still goes on for a round.</summary>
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
