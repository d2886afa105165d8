/*
 * Keeps a unit's battle tallies in dmgStat and derives its hit and evade rates from them. Count
 * sends a change as a command, whose parameters commandUpdateStat unpacks for UpdateStat. The
 * rates divide one tally by its sum with the opposite one, so 2 hits and 1 miss give 66.6.
 */
namespace Fablemarch.Game;

public sealed partial class StageUnitStatus
{
    public DamageStat dmgStat { get; private set; } = new();

    /// <summary>
    /// Keeps the given object itself, so later tallies are written into it. Returns the status for
    /// chaining.
    /// </summary>
    [Named] public StageUnitStatus SetDmgStat(DamageStat stat)
    {
        dmgStat = stat;
        return this;
    }

    /// <summary>
    /// Reads the stat first and the amount second, the order in which Count packs them.
    /// </summary>
    public void commandUpdateStat(Parameters parameters) => UpdateStat((STAT)parameters.Int(0), parameters.Int(1));

    public void UpdateStat(STAT stat, int amount)
    {
        // Amounts are added, never set, and a stat without a case changes nothing.
        switch (stat)
        {
            case STAT.COMMON_GET_DAMAGE: dmgStat.commonGetDamage += amount; break;
            case STAT.SKILL_GET_DAMAGE: dmgStat.skillGetDamage += amount; break;
            case STAT.COMMON_GIVE_DAMAGE: dmgStat.commonGiveDamage += amount; break;
            case STAT.SKILL_GIVE_DAMAGE: dmgStat.skillGiveDamage += amount; break;
            case STAT.HEAL_POINT:
                // This stat does more than count: it also gives the hit points back, so sending it
                // heals the unit.
                regenHP(amount);
                dmgStat.healPoint += amount;
                break;
            case STAT.DIE_COUNT: dmgStat.dieCount += amount; break;
            case STAT.SKILL_USE_COUNT: dmgStat.skillUseCount += amount; break;
            case STAT.COMMON_ATTACK_COUNT: dmgStat.commonAttackCount += amount; break;
            case STAT.COMMON_DAMAGE_COUNT: dmgStat.commonDamageCount += amount; break;
            case STAT.COMMON_NOT_ACCURACY_COUNT: dmgStat.commonAttackNotAccuracyCount += amount; break;
            case STAT.COMMON_DAMAGE_EVADE_COUNT: dmgStat.commonDamageEvadeCount += amount; break;
            case STAT.KILL_COUNT: dmgStat.killCount += amount; break;
        }
    }

    public void UpdateKillCount() => Count(Object, STAT.KILL_COUNT, 1);

    /// <summary>In percent.</summary>
    public float GetAccuracyRate() => dmgStat.commonAttackCount == 0 ? 0 : Percent(dmgStat.commonAttackCount, dmgStat.commonAttackNotAccuracyCount);

    /// <summary>In percent.</summary>
    public float GetEvadeRate() => dmgStat.commonDamageEvadeCount == 0 ? 0 : Percent(dmgStat.commonDamageEvadeCount, dmgStat.commonDamageCount);

    internal static void Count(SceneObject unit, STAT stat, int amount) => Command.send(unit, Command.Type.commandUpdateStat, [(int)stat, amount]);

    /// <summary>With one decimal, cut off.</summary>
    static float Percent(int part, int rest) => (int)((float)part / (part + rest) * 1000) * 0.1f;
}
