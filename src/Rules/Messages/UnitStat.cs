namespace Fablemarch.Rules;

/// <summary>
/// Statistics that a battle counts for each unit, such as damage. The battle log contains their numbers.
/// </summary>
public enum UnitStat
{
    COMMON_GET_DAMAGE = 0,
    SKILL_GET_DAMAGE = 1,
    COMMON_GIVE_DAMAGE = 2,
    SKILL_GIVE_DAMAGE = 3,
    HEAL_POINT = 4,
    DIE_COUNT = 5,
    SKILL_USE_COUNT = 6,
    COMMON_ATTACK_COUNT = 7,
    COMMON_DAMAGE_COUNT = 8,
    COMMON_NOT_ACCURACY_COUNT = 9,
    COMMON_DAMAGE_EVADE_COUNT = 10,
    KILL_COUNT = 11,
}
