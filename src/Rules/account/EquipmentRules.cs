using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>What a hero may carry.</summary>
public static class EquipmentRules
{
    /// <summary>How many places he has for bookmarks, and how much skill opens each but the first.</summary>
    public const int Places = 5, SkillForPlace = 10;

    public const int SecondSuperFromSkill = 70;

    /// <summary>To pin the last copy of a super bookmark, which stays on the shelf. All else costs nothing.</summary>
    public const int LastSuperGold = 100_000, LastSuperChip = 100;

    public static bool IsOpen(int place, int skill) => place is >= 0 and < Places && skill >= SkillForPlace * place;

    /// <summary>One super bookmark a hero, two for the most skilled; it may always take the place of another.</summary>
    /// <param name="ranks">Those of the bookmarks he has, by place.</param>
    public static bool HasRoom(int rank, int place, int skill, ReadOnlySpan<int> ranks) =>
        rank != Super || ranks[place] == Super || ranks.Count(Super) < (skill >= SecondSuperFromSkill ? 2 : 1);
}
