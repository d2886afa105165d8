namespace Fablemarch.Tools;

/// <summary>Makes a unit use a skill at once, by the rules of real battles.</summary>
public static class SkillTrial
{
    const int FixedSkillSlot = 3; // Slot of the fixed skill. Normal attacks have lower slots.

    /// <summary>
    /// Makes a unit use the skill in a slot. Returns false if the unit has no such skill or could not begin it.
    /// </summary>
    /// <param name="slot">0 to 2 for its normal blows, 3 for the fixed skill, 4 for the chosen one.</param>
    /// <param name="target">The target; null to let the unit choose one.</param>
    public static bool Use(SceneObject doer, int slot, SceneObject? target = null)
    {
        var (hand, mind) = (doer.Get<StageAnimationHandler>()!, doer.Get<StageAIHandler>()!);
        if (target == null) mind.retargeting();
        else mind.setTarget(target);
        if (slot < FixedSkillSlot && !hand.enableNormalSkills.Contains(slot)) return false;
        if (slot >= FixedSkillSlot && hand.GetSkillAnimation(slot == FixedSkillSlot) == null) return false;
        if (slot >= FixedSkillSlot) hand.playActiveSKill(slot == FixedSkillSlot);
        else mind.commonAttack(slot);
        return hand.CheckPlayingSkill();
    }
}
