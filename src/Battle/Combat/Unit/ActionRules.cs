namespace Fablemarch.Battle;

/// <summary>Decides what a unit may do now: choose an action, walk, step aside, or use a skill.</summary>
static class ActionRules
{
    /// <summary>Whether the AI may choose the unit's next action.</summary>
    public static bool CanDecide(StageAnimationHandler unit)
    {
        var mind = unit.aihandler;
        if (!IsFighting(unit) || !mind.isAIStart || mind.isSuperMonsterPart || mind.pattern == null) return false;
        if (BattleContext.Controller is { isPlayingSection: true }) return false;
        if (unit.isDebuffAttack() || unit.ChargeMovement.IsCharging || mind.extensionAI.isAIRoutine) return false;
        return unit.CanUpateAIInState(); // Also false while the unit turns or is knocked back.
    }

    /// <summary>Whether the unit may walk to its target. Others then walk around it.</summary>
    public static bool CanWalk(StageAnimationHandler unit) =>
        IsMobile(unit) && !unit.aihandler.extensionAI.isAIRoutine && !unit.IsPlayKnock()
        && unit.GetNowState() is not (>= ActorState.SKILL0 and <= ActorState.SKILL_SELECT);

    /// <summary>Whether the unit may step aside between hits and during normal attacks.</summary>
    public static bool CanStepAside(StageAnimationHandler unit) =>
        IsMobile(unit) && unit.aihandler.isAIStart
        && unit.GetNowState() is ActorState.IDLE_BATTLE or (>= ActorState.SKILL0 and <= ActorState.SKILL2);

    /// <summary>Whether the unit may use a charged skill, alone or together with a teammate.</summary>
    public static bool CanUseSkill(StageAnimationHandler unit) =>
        IsFighting(unit) && !unit.isDebuffAttack() && unit.checkCommonConditionInState();

    /// <summary>Whether the unit may take part in a chain attack.</summary>
    public static bool CanJoinChainAttack(StageAnimationHandler unit) =>
        unit.Object.ActiveInScene && !unit.status.isDie() && unit.buffHandler.IsChainAttackCondition();

    /// <summary>Whether the unit is there to act, and nothing holds it at its place.</summary>
    static bool IsMobile(StageAnimationHandler unit) =>
        IsFighting(unit) && unit.script.hero_move_speed > 0 && !unit.isDebuffMove();

    /// <summary>Whether the unit is alive, and neither it nor the battle is paused or over.</summary>
    static bool IsFighting(StageAnimationHandler unit) =>
        !unit.aihandler.isEnd() && !unit.aihandler.isPause && !unit.status.isEnd();
}
