namespace Fablemarch.Rules;

/// <summary>A tale that was told is told again, up to nine levels harder. What that brings a player goes by his level.</summary>
public static class Retelling
{
    public const int Levels = 9;

    /// <summary>What a guide pays for the favour of the week, before it is multiplied.</summary>
    public const int FavourGold = 10_000, FavourChip = 100;

    /// <param name="tales">How many were told at a level, from 1.</param>
    public static int LevelOf(Func<int, int> tales) => Enumerable.Range(1, Levels).LastOrDefault(level => tales(level) >= IBelongings.TalesForLevel);

    /// <summary>So many times the favour of the week is paid.</summary>
    public static int FavourFactor(int level) => level <= 1 ? 1 : 5 * level - 5;
}
