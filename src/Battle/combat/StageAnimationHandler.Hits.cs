/*
 * Carries out a blow on the unit that takes it. commandDoDamageEvent lowers the health, handles
 * death, shows the damage and counts it for both sides. Only a blow that is not plain, from an
 * attacker with buffs, goes on to SufferAfterEffects, which reads the striker's chances to knock
 * back, knock down, stun and the like, then heals and throws damage back. Damage that arises from
 * buffs is sent as a new plain command, which keeps one blow from setting off an endless chain.
 */
namespace Fablemarch.Game;

// What a blow does to who takes it, and what follows for both.
public partial class StageAnimationHandler
{
    const string Nothing = "null"; // The id of no unit.

    public void commandDoDamageEvent(Parameters parameters)
    {
        var blow = Blow.Read(parameters);
        if (NowActorState == ActorState.REVIVAL) return;
        var attacker = CommandManager.Instance.getTarget(blow.Attacker);
        int damage = blow.Damage;
        if (isSleep)
        {
            buffHandler.removeBuffInDamage();
            isSleep = false;
        }
        if (script == null || status == null) return;
        // A blow that would kill a unit with an interactionHandler is left to CheckDie; its health
        // is not lowered here.
        if (interactionHandler != null && damage >= status.GetCurrentHP())
        {
            interactionHandler.CheckDie(attacker, damage);
            return;
        }
        // Noted before the health falls, so that checkDie runs just for the blow that takes the
        // unit from living to dead, not for later blows on the body.
        bool wasDead = status.isDie();
        status.updateCurrentHP(damage);
        playDamageDirection(attacker);
        // Critical goes before heavy, and heavy means a skill or the killing blow.
        if (attacker != null && !blow.IsPlain)
            Bearing.Meet(attacker, Object, blow.IsCritical ? Bearing.Force.Critical : blow.IsSkill || !wasDead && status.isDie() ? Bearing.Force.Heavy : Bearing.Force.Plain);
        if (!wasDead && status.isDie()) checkDie(attacker);
        playDamage();
        ShowDamageFont(blow);
        if (attacker == null) return;
        CountDamage(attacker, damage, blow.IsSkill);
        if (!blow.IsPlain && attacker.Get<StageAnimationHandler>() is { buffHandler: not null } striker) SufferAfterEffects(striker, damage);
    }

    public virtual void playDamageDirection(SceneObject? attacker)
    {
        // The flag is true when the unit that was struck is not on the blue team.
        if (actorFxEvent != null && attacker != null) actorFxEvent.SetDamageShader(isHero: !aihandler.IsBlueTeam());
    }

    void CountDamage(SceneObject attacker, int damage, bool isSkill)
    {
        StageUnitStatus.Count(Object, isSkill ? StageUnitStatus.STAT.SKILL_GET_DAMAGE : StageUnitStatus.STAT.COMMON_GET_DAMAGE, damage);
        // Damage by a summoned unit is credited to its owner while that one exists, and as skill
        // damage even if the blow was a common one.
        if (attacker.Get<StageAIHandler>()?.summonOwner is { Destroyed: false } owner) StageUnitStatus.Count(owner, StageUnitStatus.STAT.SKILL_GIVE_DAMAGE, damage);
        else StageUnitStatus.Count(attacker, isSkill ? StageUnitStatus.STAT.SKILL_GIVE_DAMAGE : StageUnitStatus.STAT.COMMON_GIVE_DAMAGE, damage);
    }

    void SufferAfterEffects(StageAnimationHandler striker, int damage)
    {
        var attacker = striker.Object;
        var his = striker.buffHandler;
        StageUnitStatus.Count(Object, StageUnitStatus.STAT.COMMON_DAMAGE_COUNT, 1);
        StageUnitStatus.Count(attacker, StageUnitStatus.STAT.COMMON_ATTACK_COUNT, 1);
        // Stands after the two counts, so the killing blow is still counted, but a dead unit gets
        // no buffs and throws nothing back.
        if (status.isDie()) return;
        if (isCantMove == 0)
        {
            doKnockBack(attacker, his);
            doKnockDown(attacker, his);
        }
        if (his.getConditionFBuffExist() && !buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_SUPER_DEF) && !buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE))
        {
            conditionBuff.SetConditionF(his);
            status.setCurHpUnderMaxHp();
        }
        Catch(striker, Unit.BUFF_KIND.BUFF_RATE_STUN, Config.BUFF_ID_STUN);
        Catch(striker, Unit.BUFF_KIND.BUFF_RATE_FEAR, Config.BUFF_ID_FEAR);
        Catch(striker, Unit.BUFF_KIND.BUFF_RATE_DONT_MOVE, Config.BUFF_ID_DONT_MOVE);
        // Fractions are dropped: a drain of 25 on 50 damage is 12.5 and heals 12. A unit that
        // strikes itself drains nothing.
        if (attacker != Object && his.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_HP_DRAIN) is > 0 and var drain) striker.playRegenHP((int)(drain * 0.01f * damage));
        if (buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_HP_DAMAGE_DRAIN) is > 0 and var relief) playRegenHP((int)(relief * 0.01f * damage));
        ThrowBack(striker, damage);
        aihandler.retargetInDamage(attacker);
    }

    /// <summary>The seeded dice are only thrown for who has the chance at all.</summary>
    void Catch(StageAnimationHandler striker, Unit.BUFF_KIND chance, int buff)
    {
        float value = striker.buffHandler.getBuffValue(chance);
        // A chance of 20 takes hold on a roll of 20, but not of 21.
        if (value > 0 && value >= Mathfx.Range(0, 100)) buffHandler.addActiveBuff(buff, striker.Object, false, true, false);
    }

    /// <summary>A blow that was thrown back ends there.</summary>
    void ThrowBack(StageAnimationHandler striker, int damage)
    {
        float share = buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_REVERSE_DAMAGE) * damage * 0.01f;
        if (share <= 0) return;
        if (striker.IsDown) share = GetKnockDownDamage(share);
        // A share of 30 on 55 damage is 16.5 and goes back as 16. Being plain, it skips the after
        // effects; otherwise two units with this buff would hit each other in turn without end.
        sendCommandDoDamageEvent(striker.Object, new(IdOf(Object, Nothing), (int)share, IsPlain: true, IsDown: striker.IsDown));
    }

    void doKnockBack(SceneObject attacker, StageBuffHandler his)
    {
        float value = his.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_KNOCK_BACK);
        // Rolled before the tests, even when the chance is 0; moving it behind them would change
        // how many rolls are drawn.
        int roll = Rolls.Percent();
        if (!IsDown && value > 0 && value >= roll) buffHandler.addActiveBuff(Config.BUFF_ID_KNOCK_BACK, attacker, false, true, false);
    }

    void doKnockDown(SceneObject attacker, StageBuffHandler his)
    {
        float value = his.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_KNOCK_DOWN);
        int roll = Rolls.Percent();
        if (value > 0 && value >= roll)
        {
            // Success here ends the method, so a low unit gets its second roll, with the chance
            // meant for its kind, only after this one fails.
            SendKnockDown(attacker, 0);
            return;
        }
        if (!Unit.isLowUnit(script.kind)) return;
        value = his.getBuffValue(Unit.BUFF_KIND.BUFF_RATE_LOW_UNIT_KNOCK_DOWN);
        roll = Rolls.Percent();
        if (value > 0 && value >= roll) buffHandler.addActiveBuff(Config.BUFF_ID_LOW_UNIT_KNOCK_DOWN, attacker, false, true, false);
    }
}
