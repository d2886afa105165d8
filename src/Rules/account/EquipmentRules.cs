using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>Rules for the mods of a hero.</summary>
public static class EquipmentRules
{
    /// <summary>Number of places for mods, and the tech that opens each place after the first.</summary>
    public const int Places = 5, SkillForPlace = 10;

    public const int SecondSuperFromSkill = 70;

    /// <summary>Price for equipping the last copy of a super mod, which stays in the inventory. Everything else is free.</summary>
    public const int LastSuperGold = 100_000, LastSuperChip = 100;

    public static bool IsOpen(int place, int skill) => place is >= 0 and < Places && skill >= SkillForPlace * place;

    /// <summary>
    /// Whether another mod fits. A hero can wear one super mod, or two from <see cref="SecondSuperFromSkill"/>. Replacing a super mod by another is
    /// always allowed.
    /// </summary>
    /// <param name="ranks">Ranks of the hero's mods, by place.</param>
    public static bool HasRoom(int rank, int place, int skill, ReadOnlySpan<int> ranks) =>
        rank != Super || ranks[place] == Super || ranks.Count(Super) < (skill >= SecondSuperFromSkill ? 2 : 1);
}
