namespace Fablemarch.Game;

/// <summary>Where a unit's skills stand in its list. Those before the fixed one are its common blows.</summary>
public static class SkillSlot
{
    public const int Fixed = 3;

    /// <summary>A hero goes into battle with one of two, this one or the next.</summary>
    public const int FirstChoice = 4, LastChoice = 5;

    /// <summary>It has no clip.</summary>
    public const int Passive = 6;

    public const int Chain = 7;
}
