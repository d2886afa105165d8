namespace Fablemarch.Battle;

/// <summary>Gives the buffs of a unit's skill to the unit itself and to others.</summary>
sealed class SkillBuffs(StageAnimationHandler unit)
{
    readonly List<SceneObject> blessed = new(8);

    /// <summary>Whether the current skill throws a missile that gives the buffs on its hit.</summary>
    public bool Fly
    {
        get
        {
            foreach (var moment in unit.GetCurrentSkillAnimation()?.Clip.Events ?? [])
                if (moment.Name is "ThrowBuffEvent" or "ThrowAheadBuffEvent") return true;
            return false;
        }
    }

    public bool OfCurrent(out int buff1, out int buff2, out bool isLoop)
    {
        var skill = unit.GetCurrentSkill();
        buff1 = skill?.Buff1?.ID ?? 0;
        buff2 = skill?.Buff2?.ID ?? 0;
        isLoop = skill?.IsLoopSkill() ?? false;
        return skill != null;
    }

    /// <summary>
    /// Gives the skill's buffs to the unit itself and to the skill's targets. Called for each clip event that gives
    /// buffs.
    /// </summary>
    public void Give()
    {
        if (unit.GetCurrentSkill() is not { } skill || skill is { Buff1: null, Buff2: null, MyBuff: null }) return;
        blessed.Clear();
        unit.aihandler.getSkillTarget(skill, blessed, true);
        Give(unit.buffHandler, skill.MyBuff, skill);
        if (Fly) return;
        LeaveAim(blessed);
        foreach (var target in blessed)
        {
            if (target == null || target.Get<StageBuffHandler>() is not { } holder) continue;
            Give(holder, skill.Buff1, skill);
            Give(holder, skill.Buff2, skill);
        }
    }

    /// <summary>
    /// Reduces the list of targets to the unit at which the skill was aimed. Does nothing for skills that hit several
    /// units.
    /// </summary>
    public void LeaveAim(List<SceneObject> targets)
    {
        if (unit.GetCurrentSkill() is not { } skill || !UnitSkills.IsAimed(skill)) return;
        var aim = unit.Skills.Target.OrNull();
        bool isThere = aim != null && targets.Contains(aim);
        targets.Clear();
        if (isThere) targets.Add(aim!);
    }

    void Give(StageBuffHandler holder, BuffScript? buff, HeroSkill skill)
    {
        if (buff != null) holder.Actives.Send(buff.ID, unit.Object, skill.IsLoopSkill());
    }
}
