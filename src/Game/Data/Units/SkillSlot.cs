namespace Fablemarch.Game;

/// <summary>Indexes in a unit's list of skills. The indexes below <see cref="Fixed"/> are normal attacks.</summary>
public static class SkillSlot
{
    // Index of the skill that the player can't choose. The indexes below it are normal attacks.
    public const int Fixed = 3;

    /// <summary>
    /// FirstChoice and LastChoice are the indexes of the two selectable skills. The player chooses which one the hero
    /// uses in battle.
    /// </summary>
    public const int FirstChoice = 4, LastChoice = 5;

    /// <summary>Index of the passive skill, which has no animation.</summary>
    public const int Passive = 6;

    public const int Chain = 7; // Index of the chain attack, which several heroes carry out together.
}
