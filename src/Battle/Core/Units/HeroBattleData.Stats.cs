using static Fablemarch.Game.Unit;

namespace Fablemarch.Battle;

// Don't change the order of the factors: intermediate results are rounded to single precision.
public sealed partial class HeroBattleData
{
    /// <summary>
    /// LeastAttackSpeed: lowest attack speed, whatever debuffs a unit has. LeastShareAfterHits: the share of it that is
    /// left after hits that lower it, however many attackers there are. Below 0, a unit would attack in every frame.
    /// </summary>
    const float LeastAttackSpeed = 0.2f, LeastShareAfterHits = 0.7f;

    public int GetBaseMaxHP()
    {
        if (ownData == null) Init();
        float hp = WithBonuses(ownData!.Hp, BUFF_KIND.BUFF_RATE_MAX_HP, ENCHANT_TYPE.HP)
            * OfRace(BUFF_KIND.BUFF_HISTORY_HP, BUFF_KIND.BUFF_MYTH_HP, BUFF_KIND.BUFF_LITERATURE_HP);
        hp = hp * ModeHp * GetEnviromentValue(StageDataScript.ENV.HOT) * OfSummoner(BUFF_KIND.BUFF_SUMMON_HP);
        return Math.Max(1, (int)hp);
    }

    public float GetBaseMaxHPNonBuff() => ownData!.Hp;

    public int GetBaseATK(HeroBattleData? defender) =>
        IsSwapped ? GetBaseDEFValue(defender) : GetBaseATKValue(defender);

    public int GetBaseDEF(HeroBattleData? attacker) =>
        IsSwapped ? GetBaseATKValue(attacker) : GetBaseDEFValue(attacker);

    public int GetBaseATKValue(HeroBattleData? defender)
    {
        float atk = WithBonuses(ownData!.Atk, BUFF_KIND.BUFF_RATE_ATK, ENCHANT_TYPE.ATK)
            * Factor(GetRaceAtkValueToTarget(defender))
            * OfRace(BUFF_KIND.BUFF_HISTORY_ATK, BUFF_KIND.BUFF_MYTH_ATK, BUFF_KIND.BUFF_LITERATURE_ATK);
        atk = atk * Factor(GetHideBuffValue(defender)) * ModeAtk;
        return (int)(atk * GetEnviromentValue(StageDataScript.ENV.RAIN) * OfSummoner(BUFF_KIND.BUFF_SUMMON_ATK));
    }

    public int GetBaseDEFValue(HeroBattleData? attacker)
    {
        float def = WithBonuses(ownData!.Def, BUFF_KIND.BUFF_RATE_DEF, ENCHANT_TYPE.DEF)
            * Factor(GetRaceDefValueToTarget(attacker))
            * OfRace(BUFF_KIND.BUFF_HISTORY_DEF, BUFF_KIND.BUFF_MYTH_DEF, BUFF_KIND.BUFF_LITERATURE_DEF);
        def *= ModeDef;
        return (int)(def * GetEnviromentValue(StageDataScript.ENV.SNOW) * OfSummoner(BUFF_KIND.BUFF_SUMMON_DEF));
    }

    /// <summary>Attack speed with all bonuses. 1 is normal.</summary>
    public float GetBaseATKSpeed() => MathF.Max(LeastAttackSpeed, ATKSpeed(Factor(ownData!.AtkSpeed)));

    [FixedName] public float GetBaseATKSpeedText() => ATKSpeed(ownData!.AtkSpeed);

    public float GetMovingSpeed()
    {
        const float Slowest = 0.1f;
        float own = ownData!.MoveSpeed * 0.05f * 0.167f + 0.833f;
        float speed = WithBonuses(own, BUFF_KIND.BUFF_RATE_MOVE_SPEED, ENCHANT_TYPE.MOVE_SPEED)
            * OfRace(BUFF_KIND.BUFF_HISTORY_MOVE_SPEED, BUFF_KIND.BUFF_MYTH_MOVE_SPEED,
                BUFF_KIND.BUFF_LITERATURE_MOVE_SPEED);
        speed = speed * GetEnviromentValue(StageDataScript.ENV.DUST) * OfSummoner(BUFF_KIND.BUFF_SUMMON_MOVE_SPEED);
        return MathF.Max(Slowest, speed);
    }

    [FixedName] public float GetMovingSpeedText() =>
        WithBonuses(ownData!.MoveSpeed, BUFF_KIND.BUFF_RATE_MOVE_SPEED, ENCHANT_TYPE.MOVE_SPEED)
        * GetEnviromentValue(StageDataScript.ENV.DUST) * OfSummoner(BUFF_KIND.BUFF_SUMMON_MOVE_SPEED);

    /// <summary>Chance of a critical hit in percent.</summary>
    public float GetBaseCriticalRate() => ownData!.CriticalRate + Buff(BUFF_KIND.BUFF_RATE_CRITICAL);

    /// <summary>Additional damage of a critical hit in percent.</summary>
    public float GetBaseCriticalValue() => ownData!.CriticalDamage * Buffed(BUFF_KIND.BUFF_RATE_CRITICAL_DAMAGE);

    /// <summary>Health restored each second on the battlefield, in percent of the maximum health.</summary>
    public float GetBaseRegenHP() =>
        GetEnviromentValue(StageDataScript.ENV.HOT) * (ownData!.Regen * Buffed(BUFF_KIND.BUFF_RATE_REGEN_HP));

    /// <summary>
    /// Health restored each second while the unit isn't on the battlefield, in percent of the maximum health.
    /// </summary>
    public float GetBaseBreakRegenHP() =>
        GetEnviromentValue(StageDataScript.ENV.HOT)
        * (ownData!.BreakRegen * Buffed(BUFF_KIND.BUFF_RATE_BREAK_REGEN_HP));

    bool IsSwapped => ownBuff!.getBuffExist(BUFF_KIND.BUFF_STAT_CHANGE);

    float ATKSpeed(float own)
    {
        float speed = own * Buffed(BUFF_KIND.BUFF_RATE_ATK_SPEED) * Buffed(BUFF_KIND.BUFF_RATE_ALL_STAT);
        speed *= MathF.Max(LeastShareAfterHits, Factor(GetConditionValue(ENCHANT_TYPE.ATK_SPEED)));
        speed *= OfRace(BUFF_KIND.BUFF_HISTORY_ATK_SPEED, BUFF_KIND.BUFF_MYTH_ATK_SPEED,
            BUFF_KIND.BUFF_LITERATURE_ATK_SPEED);
        return speed * GetEnviromentValue(StageDataScript.ENV.FOG) * OfSummoner(BUFF_KIND.BUFF_SUMMON_ATK_SPEED);
    }

    /// <summary>Returns a value with the buffs of this value and of all values, and with conditional bonuses.</summary>
    float WithBonuses(float own, BUFF_KIND rate, ENCHANT_TYPE condition) =>
        own * Buffed(rate) * Buffed(BUFF_KIND.BUFF_RATE_ALL_STAT) * Factor(GetConditionValue(condition));

    float Buff(BUFF_KIND kind) => ownBuff!.getBuffValue(kind);

    /// <summary>Factor by which the unit's buffs of a kind change a value.</summary>
    float Buffed(BUFF_KIND kind) => Factor(Buff(kind));

    /// <summary>
    /// Returns the factor of the buffs that apply to the unit's race. Only heroes and allies get such buffs.
    /// </summary>
    float OfRace(BUFF_KIND history, BUFF_KIND mythology, BUFF_KIND literature) =>
        isHeroDirectionKind(ownScript.kind) ? Factor(ByRace(ownScript.race, history, mythology, literature)) : 1;

    float ByRace(RACE race, BUFF_KIND history, BUFF_KIND mythology, BUFF_KIND literature) => race switch
    {
        RACE.HISTORY => Buff(history),
        RACE.MYTHOLOGY => Buff(mythology),
        RACE.LITERATURE => Buff(literature),
        _ => 0,
    };

    /// <summary>Factor of a buff that the summoner has.</summary>
    float OfSummoner(BUFF_KIND kind) => summonOwnerBuff != null ? Factor(summonOwnerBuff.getBuffValue(kind)) : 1;

    float GetRaceAtkValueToTarget(HeroBattleData? defender) =>
        defender == null
            ? 0
            : ByRace(defender.ownScript.race, BUFF_KIND.BUFF_HISTORY_TARGET_ATK, BUFF_KIND.BUFF_MYTH_TARGET_ATK,
                BUFF_KIND.BUFF_LITERATURE_TARGET_ATK);

    float GetRaceDefValueToTarget(HeroBattleData? attacker) =>
        attacker == null || !isHeroDirectionKind(attacker.ownScript.kind) ? 0
            : ByRace(attacker.ownScript.race, BUFF_KIND.BUFF_HISTORY_TARGET_DEF, BUFF_KIND.BUFF_MYTH_TARGET_DEF,
                BUFF_KIND.BUFF_LITERATURE_TARGET_DEF);

    /// <summary>Bonus in percent for attacks on hidden units.</summary>
    float GetHideBuffValue(HeroBattleData? defender) =>
        defender != null && defender.ownBuff!.getBuffExist(BUFF_KIND.BUFF_DONT_TARGET)
            ? MathF.Max(0, Buff(BUFF_KIND.BUFF_HIDE_DETECT))
            : 0;

    /// <summary>Converts a bonus in percent into a factor: 20 becomes 1.2.</summary>
    static float Factor(float percent) => percent * 0.01f + 1;
}
