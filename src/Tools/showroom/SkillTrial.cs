namespace Fablemarch.Tools;

/// <summary>Makes a unit use a skill at once, by the rules of real battles.</summary>
public static class SkillTrial
{
    const int Fixed = 3;

    /// <summary>Makes a unit use the skill in a slot. Returns false if the unit has no such skill or could not begin it.</summary>
    /// <param name="slot">0 to 2 for its normal blows, 3 for the fixed skill, 4 for the chosen one.</param>
    /// <param name="target">The target; null to let the unit choose one.</param>
    public static bool Use(SceneObject doer, int slot, SceneObject? target = null)
    {
        var (hand, mind) = (doer.Get<StageAnimationHandler>()!, doer.Get<StageAIHandler>()!);
        if (target == null) mind.retargeting();
        else mind.setTarget(target);
        if (slot < Fixed && !hand.enableNormalSkills.Contains(slot)) return false;
        if (slot >= Fixed && hand.GetSkillAnimation(slot == Fixed) == null) return false;
        if (slot >= Fixed) hand.playActiveSKill(slot == Fixed);
        else mind.commonAttack(slot);
        return hand.CheckPlayingSkill();
    }
}
