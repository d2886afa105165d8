namespace Fablemarch.Battle;

/// <summary>What every death brings about, whether the unit may come back or not.</summary>
static class DeathSteps
{
    /// <summary>Seconds until a unit without a clip for it has gone.</summary>
    public const float Plain = 1.4f;

    public static void Stop(StageAnimationHandler unit)
    {
        unit.aihandler.Movement.StandAside();
        unit.ForcedMovement.Halt();
    }

    /// <param name="id">A command id, "null" or nothing when nobody struck.</param>
    public static SceneObject? Killer(string id) => id is "" or "null" ? null : CommandManager.Instance.getTarget(id);

    /// <summary>Only foes count: a cursed hero may fall by the hand that heals him, and whoever counted that as a victory would not be believed.</summary>
    public static void CountKill(SceneObject unit, SceneObject? killer)
    {
        if (BattleContext.Targets.isEnemy(killer, unit)) killer!.Get<StageUnitStatus>()?.UpdateKillCount();
    }

    public static void EndSkill(StageAnimationHandler unit)
    {
        BattleContext.Field.skillrangemanager.RemoveRange(unit.Object);
        unit.Skills.EndLoop();
    }

    /// <summary>Falls, held at the last frame, with its voice.</summary>
    public static void Fall(StageAnimationHandler unit, ClipState death)
    {
        if (unit.Clips.Flinch == null) death.MixFrom = null; // Until now it served as a flinch of the upper body.
        death.Wrap = Wrap.Hold;
        unit.Clips.PlayAnew(death, 1);
        unit.soundHandler.Death(unit.herodata);
    }

    /// <summary>The blast of those whom a buff lets burst.</summary>
    public static void Burst(StageAnimationHandler unit)
    {
        if (!unit.buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_DEATH_DAMAGE)) return;
        using var near = unit.Loop.RentList<SceneObject>();
        unit.aihandler.Targeting.AddBlasted(near);
        foreach (var one in near)
            if (one != null) one.Get<StageAnimationHandler>()?.OutgoingDamage.Burst(unit.Object);
    }

    /// <summary>Tells both teams: some draw strength from it.</summary>
    /// <param name="isWhole">Heals by whole percents only.</param>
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

    /// <summary>Slows the battle down for it and names who struck.</summary>
    public static void ShowKill(StageAnimationHandler unit, SceneObject? killer)
    {
        BattleContext.Field.buffmanager.removeAllBuff(unit.Object, false);
        FactoryManager.Instance!.OnPlaySlowDeath(unit, HeroOf(killer));
        if (Unit.isHeroDirectionKind(unit.script.kind) && !unit.aihandler.isBlueSummon)
            BattleContext.Camera.playHeroDieEffect(unit.script.race, unit.aihandler.IsBlueTeam());
    }

    static HeroData? HeroOf(SceneObject? killer)
    {
        if (killer == null) return null;
        var owner = killer.Get<StageAIHandler>()?.summonOwner;
        return (owner != null ? owner : killer).Get<StageUnitStatus>()?.GetHeroData();
    }
}
