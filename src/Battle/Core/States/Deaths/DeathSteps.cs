namespace Fablemarch.Battle;

/// <summary>Common steps of every death, whether or not the unit is revived afterwards.</summary>
static class DeathSteps
{
    /// <summary>Duration in seconds of a death without animation.</summary>
    public const float DeathSeconds = 1.4f;

    public static void Stop(StageAnimationHandler unit)
    {
        unit.aihandler.Movement.StandAside();
        unit.ForcedMovement.Halt();
        BattleContext.Field.Object.Get<BattleLabelLayout>()?.EndWords(unit.Object);
    }

    /// <summary>Finds the unit that has killed another one.</summary>
    /// <param name="id">ID of the killer. Empty or "null" if there is none.</param>
    public static SceneObject? FindKiller(string id) =>
        id is "" or "null" ? null : CommandManager.Instance.getTarget(id);

    /// <summary>
    /// Counts a kill for the attacker. Kills within the same team don't count, because the server doesn't accept them.
    /// </summary>
    public static void CountKill(SceneObject unit, SceneObject? killer)
    {
        if (BattleContext.Targets.isEnemy(killer, unit)) killer!.Get<StageUnitStatus>()?.UpdateKillCount();
    }

    public static void EndSkill(StageAnimationHandler unit)
    {
        BattleContext.Field.skillrangemanager.RemoveRange(unit.Object);
        unit.Skills.EndLoop();
    }

    /// <summary>
    /// Plays the death animation and its sound. The unit then stays in the final pose of the animation.
    /// </summary>
    public static void Fall(StageAnimationHandler unit, ClipState death)
    {
        unit.Clips.SelectDeath();
        death = unit.Clips.Death ?? death;
        // Units without a hit animation use the upper body of this one instead. The whole body is needed now.
        if (unit.Clips.Flinch == null) death.MixFrom = null;
        death.Wrap = Wrap.Hold;
        unit.Clips.PlayAnew(death, 1);
        unit.soundHandler.Death(unit.herodata);
    }

    /// <summary>
    /// Applies the damage of the unit's explosion to units nearby, if a buff makes the unit explode when it dies.
    /// </summary>
    public static void Burst(StageAnimationHandler unit)
    {
        if (!unit.buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_DEATH_DAMAGE)) return;
        using var near = unit.Loop.RentList<SceneObject>();
        unit.aihandler.Targeting.AddBlasted(near);
        foreach (var one in near)
            if (one != null) one.Get<StageAnimationHandler>()?.PendingDamage.SendDeathDamage(unit.Object);
    }

    /// <summary>Applies the buffs that react to a death, in both teams.</summary>
    /// <param name="isWhole">Whether the healing is rounded down to whole percents.</param>
    public static void TriggerDeathBuffs(StageAnimationHandler unit, SceneObject? killer, bool isWhole)
    {
        unit.conditionBuff.RefreshConditionBuff();
        float legacy = unit.buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_DEATH_GIVE_HP);
        using var team = unit.Loop.RentList<SceneObject>();
        BattleContext.Targets.getOurTeam(unit.Object, team);
        foreach (var one in team)
        {
            if (one == null || one.Get<StageAnimationHandler>() is not { } friend) continue;
            float percent = legacy + friend.buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_GET_REGEN_HP_TEAM_DIE);
            if (percent > 0) friend.playRegenHPRate(isWhole ? (int)percent : percent);
            friend.conditionBuff.IncConditionJCount();
        }
        team.Clear();
        BattleContext.Targets.getEnemyTeam(unit.Object, team);
        foreach (var one in team)
            if (one != null) one.Get<ConditionBuffManager>()?.IncConditionGCount();
        if (killer != null) killer.Get<ConditionBuffManager>()?.IncConditionHCount();
    }

    /// <summary>Slows the battle down and shows who has killed the unit.</summary>
    public static void ShowKill(StageAnimationHandler unit, SceneObject? killer)
    {
        BattleContext.Field.buffmanager.removeAllBuff(unit.Object, false);
        FactoryManager.Instance!.OnPlaySlowDeath(unit, FindHero(killer)?.Get<StageUnitStatus>()?.GetHeroData());
        if (unit.aihandler.IsBlueTeam() && BattleContext.Heroes.CheckBlueDefeat())
            LastFall.Show(unit, FindHero(killer));
        if (!Unit.isHeroDirectionKind(unit.script.kind) || unit.aihandler.isBlueSummon) return;
        // The fall of an ally ends the battle, too.
        bool isLast = unit.script.kind == Unit.KIND.NPC
            || BattleContext.Controller is { IsDefeated: true };
        // All defeats have the same colour. Green would look like a healing skill.
        BattleContext.Camera.playHeroDieEffect(isLast ? Unit.RACE.HISTORY : unit.script.race,
            unit.aihandler.IsBlueTeam());
    }

    /// <summary>
    /// Returns the unit to which a kill is credited on the screen: the killer, or the hero who has summoned it.
    /// </summary>
    public static SceneObject? FindHero(SceneObject? killer) =>
        killer != null && killer.Get<StageAIHandler>()?.summonOwner is { Destroyed: false } owner ? owner : killer;
}
