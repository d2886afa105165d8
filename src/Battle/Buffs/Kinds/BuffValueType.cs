namespace Fablemarch.Battle;

/// <summary>How the battle uses the sum of a unit's buffs of one kind.</summary>
public enum BuffValueType
{
    /// <summary>The sum isn't used, because the buff's actions do all of its work.</summary>
    None,

    /// <summary>Only whether the unit has such a buff counts, whatever its value.</summary>
    Presence,

    /// <summary>The sum is added to a number.</summary>
    Sum,

    /// <summary>A number is multiplied by 1 + sum / 100.</summary>
    Percent,

    /// <summary>
    /// The sum is a percentage of another value, for example of the damage that a unit returns to its attacker.
    /// </summary>
    Share,

    /// <summary>The sum is a chance in percent, compared with a roll from 0 to 99.</summary>
    Chance,

    /// <summary>
    /// The sum, in percent, is multiplied by a count from <see cref="ConditionBuffManager"/>, such as the number of
    /// enemies.
    /// </summary>
    Condition,
}
