namespace Fablemarch.Battle;

/// <summary>What the sum over a unit's buffs of one kind means to whoever asks for it.</summary>
public enum BuffValueType
{
    /// <summary>Nobody asks: the kind acts by itself.</summary>
    None,

    /// <summary>Only whether there is one counts, whatever its value.</summary>
    Presence,

    /// <summary>Added as it stands.</summary>
    Sum,

    /// <summary>Times 1 + sum / 100.</summary>
    Percent,

    /// <summary>That share, in percent, of another number.</summary>
    Share,

    /// <summary>Out of 100, against a roll from 0 to 99.</summary>
    Chance,

    /// <summary>Percent for each time, unit or share that <see cref="ConditionBuffManager"/> counts.</summary>
    Condition,
}
