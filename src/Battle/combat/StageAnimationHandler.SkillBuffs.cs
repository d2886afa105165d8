namespace Fablemarch.Game;

public partial class StageAnimationHandler
{
    readonly List<SceneObject> blessed = new(8);

    /// <summary>At each moment of a clip that gives buffs: its own and those for the skill's targets.</summary>
    public void addBuff()
    {
        if (GetCurrentSkill() is not { } skill || skill is { Buff1: null, Buff2: null, MyBuff: null }) return;
        var targets = blessed;
        targets.Clear();
        aihandler.getSkillTarget(skill, targets, true);
        Bless(buffHandler, skill.MyBuff, skill);
        if (isEventHaveBuff()) return; // A missile brings them.
        CheckSkillTarget(targets);
        foreach (var target in targets)
        {
            if (target == null || target.Get<StageBuffHandler>() is not { } holder) continue;
            Bless(holder, skill.Buff1, skill);
            Bless(holder, skill.Buff2, skill);
        }
    }

    /// <summary>Whether a missile of the current clip carries the buffs.</summary>
    public bool isEventHaveBuff()
    {
        foreach (var moment in GetCurrentSkillAnimation()?.Clip.Events ?? [])
            if (moment.Name is "ThrowBuffEvent" or "ThrowAheadBuffEvent") return true;
        return false;
    }

    /// <summary>Leaves of the targets the one that the skill was aimed at, if it was.</summary>
    public void CheckSkillTarget(List<SceneObject> targets)
    {
        if (GetCurrentSkill() is not { } skill || !StrikesOne(skill)) return;
        bool isThere = savedSkillTarget is { Destroyed: false } && targets.Contains(savedSkillTarget);
        targets.Clear();
        if (isThere) targets.Add(savedSkillTarget!);
    }

    public void SetSavedSkillTarget(SceneObject? target) => savedSkillTarget = target;

    void Bless(StageBuffHandler holder, BuffScript? buff, HeroSkill skill)
    {
        if (buff != null) holder.addActiveBuff(buff.ID, Object, skill.IsLoopSkill(), true, false);
    }
}
