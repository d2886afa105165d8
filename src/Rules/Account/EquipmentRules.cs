using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>Rules for equipping a hero with mods.</summary>
public static class EquipmentRules
{
    /// <summary>
    /// ModSlots: number of mod slots of a hero. TechForPlace: tech level that opens the second slot; each further slot
    /// needs as many levels more.
    /// </summary>
    public const int ModSlots = 5, TechForPlace = 10;

    public const int SecondSuperFromTech = 70; // Tech level from which a hero can carry two super mods instead of one.

    /// <summary>
    /// Legendary and super items of this grade return to the player when a hero gets another item. All other items are
    /// lost.
    /// </summary>
    public const int ReturnedGrade = 9;

    /// <summary>
    /// LastSuperGold and LastSuperChip: price in gold and chips for equipping a super mod of which the player has only
    /// one copy. He keeps that copy. Other mods are equipped for free, but used up.
    /// </summary>
    public const int LastSuperGold = 100_000, LastSuperChip = 100;

    public static bool IsOpen(int place, int tech) => place is >= 0 and < ModSlots && tech >= TechForPlace * place;

    /// <summary>
    /// Whether a hero can wear another mod in a slot. He can wear one super mod, or two from tech
    /// <see cref="SecondSuperFromTech"/>. Replacing a super mod by another is always allowed.
    /// </summary>
    /// <param name="ranks">Ranks of the hero's mods, by place.</param>
    public static bool HasRoom(int rank, int place, int tech, ReadOnlySpan<int> ranks) =>
        rank != Super || ranks[place] == Super || ranks.Count(Super) < (tech >= SecondSuperFromTech ? 2 : 1);
}
