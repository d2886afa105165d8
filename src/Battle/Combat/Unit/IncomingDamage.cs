namespace Fablemarch.Battle;

/// <summary>
/// Applies hits and healing to a unit, and the further effects of a hit on the unit and its attacker.
/// </summary>
sealed class IncomingDamage
{
    /// <summary>
    /// Smallest healing that is shown as a number, relative to the unit's maximum health: 0.05 is 5 %.
    /// </summary>
    const float LeastShownHealing = 0.05f;

    const float PartHealth = 0.05f; // Least health of a super monster's part, relative to the whole monster.

    readonly StageAnimationHandler unit;
    readonly PooledCoroutine<int> draining;

    public IncomingDamage(StageAnimationHandler unit) => (this.unit, draining) = (unit, new(HealRepeatedly));

    SceneObject Self => unit.Object;

    public void Take(DamageCommand command)
    {
        if (unit.status == null || unit.NowActorState == ActorState.REVIVAL) return;
        var attacker = CommandManager.Instance.getTarget(command.Attacker);
        int damage = command.Damage;
        unit.CrowdControl.Wake();
        if (unit.interactionHandler != null && damage >= unit.status.GetCurrentHP())
        {
            unit.interactionHandler.CheckDie(attacker, damage);
            return;
        }
        bool wasDead = unit.status.isDie();
        unit.status.updateCurrentHP(damage);
        unit.playDamageDirection(attacker);
        bool isKilled = !wasDead && unit.status.isDie();
        var strength = isKilled || IsPartLost(damage) ? HitStrength.Decisive : FindStrength(command, attacker);
        if (attacker != null && !command.IsPlain)
        {
            // A unit that falls stays near its attacker, because the camera may show both.
            float lost = isKilled ? 0 : (float)damage / Math.Max(1, unit.status.GetBaseHP());
            ReactionPose.ReactToHit(attacker, Self, strength, lost);
        }
        if (isKilled) unit.checkDie(attacker);
        unit.playDamage();
        // The number that matters is the health that the super monster loses with the part.
        bool isLostPart = isKilled && unit is PartsAnimationHandler;
        unit.CombatText.ShowDamage(command, isLostPart ? HitStrength.Heavy : strength);
        if (attacker == null) return;
        Count(attacker, damage, command.IsSkill);
        if (!command.IsPlain && attacker.Get<StageAnimationHandler>() is { buffHandler: not null } striker)
            ApplyAfterEffects(striker, damage);
    }

    /// <summary>
    /// Whether a super monster loses so much health at once that one of its parts must have broken off.
    /// </summary>
    bool IsPartLost(int damage) => unit.IsSuperMonster() && damage >= unit.status.GetBaseHP() * PartHealth;

    /// <summary>
    /// Returns how much a hit matters to the player: most of all a chain attack, and the skill of a boss.
    /// </summary>
    static HitStrength FindStrength(DamageCommand command, SceneObject? attacker)
    {
        if (command.IsChain) return HitStrength.Decisive;
        if (!command.IsSkill) return HitStrength.Plain;
        var kind = attacker.OrNull()?.Get<StageUnitStatus>()?.getUnit().kind;
        return kind is Unit.KIND.BOSS or Unit.KIND.SUPERMONSTER ? HitStrength.Decisive : HitStrength.Heavy;
    }

    /// <summary>
    /// Lets the unit flash, unless the battle is over. Damage that was under way is no longer shown then.
    /// </summary>
    public void ShowHitFlash(SceneObject? attacker)
    {
        if (unit.actorFxEvent == null || attacker == null || BattleContext.IsOver) return;
        unit.actorFxEvent.SetDamageShader(isHero: !unit.aihandler.IsBlueTeam(),
            attacker.Get<ActorFxEvent>()?.FindPropColor(), isStrong: FxEffectUtil.IsUsingSkill(attacker));
    }

    /// <summary>
    /// Heals the unit. A cursed unit loses the same amount of health instead. Values below 0 also reduce health.
    /// </summary>
    public void Heal(int value)
    {
        if (value <= 0)
        {
            PendingDamage.Send(Self, new(CommandName.IdOf(Self), -value, IsPlain: true));
        }
        else if (unit.buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_CURSE_DAMAGE))
        {
            PendingDamage.Send(Self,
                new(CommandName.IdOf(Self), unit.PendingDamage.AddDamageToLying(value), IsPlain: true,
                    IsDown: unit.IsDown));
        }
        else
        {
            if (value >= unit.status.GetBaseHP() * LeastShownHealing) unit.CombatText.ShowHealing(value);
            if (!unit.status.isDie()) unit.status.SendHealing(value);
        }
    }

    /// <summary>Heals in three equal parts, one a second.</summary>
    public void HealOverTime(float value) => unit.Start(draining.With((int)(value / 3)));

    IEnumerable<Wait> HealRepeatedly(CoroutineArguments<int> part)
    {
        for (int i = 0; i < 3; i++)
        {
            Heal(part.Value);
            yield return Wait.Seconds(1);
        }
    }

    void Count(SceneObject attacker, int damage, bool isSkill)
    {
        StageUnitStatus.SendStat(Self, isSkill ? UnitStat.SKILL_GET_DAMAGE : UnitStat.COMMON_GET_DAMAGE, damage);
        if (attacker.Get<StageAIHandler>()?.summonOwner is { Destroyed: false } owner)
            StageUnitStatus.SendStat(owner, UnitStat.SKILL_GIVE_DAMAGE, damage);
        else
            StageUnitStatus.SendStat(attacker, isSkill ? UnitStat.SKILL_GIVE_DAMAGE : UnitStat.COMMON_GIVE_DAMAGE,
                damage);
    }

    void ApplyAfterEffects(StageAnimationHandler striker, int damage)
    {
        var attacker = striker.Object;
        var (attackerBuffs, ownBuffs) = (striker.buffHandler, unit.buffHandler);
        StageUnitStatus.SendStat(Self, UnitStat.COMMON_DAMAGE_COUNT, 1);
        StageUnitStatus.SendStat(attacker, UnitStat.COMMON_ATTACK_COUNT, 1);
        if (unit.status.isDie()) return;
        if (unit.CrowdControl.Pins == 0)
        {
            BeKnockedBack(attacker, attackerBuffs);
            BeKnockedDown(attacker, attackerBuffs);
        }
        if (attackerBuffs.getConditionFBuffExist() && !ownBuffs.getBuffExist(Unit.BUFF_KIND.BUFF_SUPER_DEF)
            && !ownBuffs.getBuffExist(Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE))
        {
            unit.conditionBuff.SetConditionF(attackerBuffs);
            unit.status.setCurHpUnderMaxHp();
        }
        Catch(striker, Unit.BUFF_KIND.BUFF_RATE_STUN, Config.BUFF_ID_STUN);
        Catch(striker, Unit.BUFF_KIND.BUFF_RATE_FEAR, Config.BUFF_ID_FEAR);
        Catch(striker, Unit.BUFF_KIND.BUFF_RATE_DONT_MOVE, Config.BUFF_ID_DONT_MOVE);
        if (attacker != Self && attackerBuffs.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_HP_DRAIN) is > 0 and var drain)
            striker.IncomingDamage.Heal((int)(drain * 0.01f * damage));
        if (ownBuffs.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_HP_DAMAGE_DRAIN) is > 0 and var relief)
            Heal((int)(relief * 0.01f * damage));
        ThrowBack(striker, damage);
        unit.aihandler.Targeting.ChooseUnlessAttacking(attacker);
    }

    /// <summary>
    /// Gives the unit a buff, with the chance that the attacker has for it. Draws no random number if the attacker has
    /// no such chance.
    /// </summary>
    void Catch(StageAnimationHandler striker, Unit.BUFF_KIND chance, int buff)
    {
        float value = striker.buffHandler.getBuffValue(chance);
        if (value > 0 && value >= Mathfx.Range(0, 100)) unit.buffHandler.Actives.Send(buff, striker.Object);
    }

    /// <summary>Returns part of the damage to the attacker. Returned damage is never returned again.</summary>
    void ThrowBack(StageAnimationHandler striker, int damage)
    {
        float share = unit.buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_REVERSE_DAMAGE) * damage * 0.01f;
        if (share <= 0) return;
        if (striker.IsDown) share = PendingDamage.DamageToLying(share);
        PendingDamage.Send(striker.Object,
            new(CommandName.IdOf(Self), (int)share, IsPlain: true, IsDown: striker.IsDown));
    }

    void BeKnockedBack(SceneObject attacker, StageBuffHandler attackerBuffs)
    {
        float value = attackerBuffs.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_KNOCK_BACK);
        int roll = CommandDice.Percent();
        if (!unit.IsDown && value > 0 && value >= roll)
            unit.buffHandler.Actives.Send(Config.BUFF_ID_KNOCK_BACK, attacker);
    }

    void BeKnockedDown(SceneObject attacker, StageBuffHandler attackerBuffs)
    {
        float value = attackerBuffs.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_KNOCK_DOWN);
        int roll = CommandDice.Percent();
        if (value > 0 && value >= roll)
        {
            unit.SendKnockDown(attacker, 0);
            return;
        }
        if (!Unit.isLowUnit(unit.script.kind)) return;
        value = attackerBuffs.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_LOW_UNIT_KNOCK_DOWN);
        roll = CommandDice.Percent();
        if (value > 0 && value >= roll) unit.buffHandler.Actives.Send(Config.BUFF_ID_LOW_UNIT_KNOCK_DOWN, attacker);
    }
}
