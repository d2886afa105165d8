namespace Fablemarch.Game;

/// <summary>A skill whose clip goes round until its time is up, or until somebody has asked for its end.</summary>
sealed class SkillLoop
{
    readonly List<SceneObject> blessed = [];
    ClipState? clip;

    /// <param name="seconds">For how long, unless the end is asked for: then to the end of the cycle.</param>
    public IEnumerator<Wait> Play(StageAnimationHandler unit, ClipState round, float seconds)
    {
        clip = round;
        unit.isPlayLoopSkill = true;
        bool asked = false;
        for (float passed = 0; passed < seconds; passed += unit.Clock.Delta)
        {
            if (!asked && unit.endLoopSkill) (asked, seconds) = (true, (int)passed + round.Length);
            yield return Wait.Frame;
        }
        End(unit);
    }

    /// <summary>Also for a loop that was cut short: what it gives to others must not outlast it.</summary>
    public void End(StageAnimationHandler unit)
    {
        if (clip == null) return;
        clip.Wrap = Wrap.Once;
        clip = null;
        blessed.Clear();
        foreach (var one in unit.resourcemanager.unitController.getAll(true, blessed)) one.Get<StageBuffHandler>()?.RemoveLoopSkillPassive(unit.Object);
        unit.isPlayLoopSkill = unit.endLoopSkill = false;
    }
}
