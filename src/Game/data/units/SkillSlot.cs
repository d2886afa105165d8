namespace Fablemarch.Game;

/// <summary>Positions in a unit's list of skills. The normal attacks come before <see cref="Fixed"/>.</summary>
public static class SkillSlot
{
    public const int Fixed = 3;

    /// <summary>Hero's first selectable skill, or its last one. A hero uses one of them in battle.</summary>
    public const int FirstChoice = 4, LastChoice = 5;

    /// <summary>Passive skill. It has no animation.</summary>
    public const int Passive = 6;

    public const int Chain = 7;
}
