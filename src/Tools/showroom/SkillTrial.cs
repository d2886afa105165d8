namespace Fablemarch.Tools;

/// <summary>Has a unit use one of its skills at once, by the battle's own rules.</summary>
public static class SkillTrial
{
    const int Fixed = 3;

    /// <summary>Answers whether the unit has that skill and began it.</summary>
    /// <param name="slot">0 to 2 its blows, 3 the fixed skill, 4 the chosen one.</param>
    /// <param name="target">Whom it aims at; by itself it chooses.</param>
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
