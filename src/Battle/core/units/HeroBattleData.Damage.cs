/*
 * Works out what one hit by this unit does to a defender. GetLastDamage is the full path: it takes
 * GetATKDamage, which builds on GetBaseATKDamage, and then applies buffs, the critical roll, the
 * random extra and the factors of mode and target. The defender's HeroBattleData supplies armour
 * and its own buffs. Rolls are drawn on each call, so asking twice can give two answers.
 */
using static Fablemarch.Game.Unit;

namespace Fablemarch.Game;

public sealed partial class HeroBattleData
{
    public float GetBaseRandomDamage()
    {
        float most = ownData!.RandomDamage * Buffed(BUFF_KIND.BUFF_RATE_RANDOM_DAMAGE);
        // A most of 1 or less is no range to roll in, so it is returned as it is.
        return most > 1 ? Rolls.Between(1, most) : most;
    }

    /// <summary>How much less the attacker hurts, in percent.</summary>
    public float GetNormalDamageReduce(HeroBattleData? attacker) => DamageFormula.Reduction(GetBaseDEF(attacker));

    public int GetBaseATKDamage(HeroBattleData defender, int slot)
    {
        float strength = DamageFormula.Strength(GetBaseATK(defender), ownScript.hero_atk_speed,
            ownScript.GetSkill(0).Damage * DamageFormula.Sequence(ownScript.hero_atk_type, slot), ownData!.Rank);
        float spread = DamageFormula.Spread[Rolls.Below(DamageFormula.Spread.Length)];
        // The reduction is a percentage: 20 turns the factor into 0.8. Defence 100 gives 80 * 0.25
        // + 20 * 0.0833, about 21.7.
        return (int)(strength * (defender.GetNormalDamageReduce(this) * -0.01f + 1) * spread);
    }

    public int GetATKDamage(HeroBattleData defender, int slot)
    {
        if (slot is < SkillSlot.Fixed or SkillSlot.Passive) return (int)(Buffed(BUFF_KIND.BUFF_RATE_NORMAL_ATK) * GetBaseATKDamage(defender, slot));
        var skill = ownScript.GetSkill(slot);
        // Rank scales only the skill's own damage: at rank 4 a skill of 200 counts as 300, and the
        // base attack comes on top.
        float damage = (ownData!.Rank * 0.125f + 1) * skill.Damage + GetBaseATKDamage(defender, slot);
        return (int)(skill.Sort == HeroSkill.SORT.ACTIVE_FIXED_DAMAGE ? damage : damage * Buffed(BUFF_KIND.BUFF_RATE_SKILL_ATK));
    }

    /// <summary>The damage of one hit, as it is sent with the command.</summary>
    public int GetLastDamage(SceneObject defender, int slot, out bool isCritical)
    {
        var other = defender.Get<HeroBattleData>()!;
        float damage = Hate(other.ownScript.sex) * GetATKDamage(other, slot);
        // Fixed damage passes by the defender's buff here, as it passed by the skill buff in
        // GetATKDamage; criticals and the later factors still touch it.
        if (ownScript.GetSkill(slot).Sort != HeroSkill.SORT.ACTIVE_FIXED_DAMAGE) damage *= Factor(other.GetBuffGetDamage());
        // The roll runs from 0 to 99, so a rate of 0 never succeeds and 100 always does.
        isCritical = GetBaseCriticalRate() > Rolls.Below(100);
        if (isCritical) damage *= Factor(GetBaseCriticalValue());
        if (other.IsUnusualCondition()) damage *= Factor((int)Buff(BUFF_KIND.BUFF_CONDITION_ADD_DAMAGE));
        if (CheckSuperMonster(other)) damage *= 2;
        // Added after the multipliers, so a critical hit does not enlarge it.
        damage += GetBaseRandomDamage();
        // Weak hits are replaced by a roll from 1 to 50, not raised to 50.
        if (damage < 50) damage = 1 + Rolls.Below(50);
        return Math.Max(1, (int)(damage * modeDamage * ownScript.GetFocusTargetValue(other.ownScript)));
    }

    public float GetBuffGetDamage() => Buff(BUFF_KIND.BUFF_RATE_GET_DAMAGE);

    /// <summary>Whether it fights a giant that fears it.</summary>
    public bool CheckSuperMonster(HeroBattleData defender) => isSuperMonsterWeakness && defender.ownScript.kind is KIND.SUPERMONSTER or KIND.SUPERMONSTER_PARTS;

    /// <summary>What its own explosion does.</summary>
    public int GetDeathDamage() => (int)(ownScript.hero_atk_value * ownData!.Rank + ownScript.death_damage);

    [Named] public static int GET_SKILL_DAMAGE_TEXT(HeroSkill skill, int rank) => skill.GetDamage(rank);

    float Hate(SEX sex) => sex switch
    {
        SEX.MAN => Buffed(BUFF_KIND.BUFF_HATE_MAN),
        SEX.WOMAN => Buffed(BUFF_KIND.BUFF_HATE_WOMAN),
        _ => 1,
    };
}
