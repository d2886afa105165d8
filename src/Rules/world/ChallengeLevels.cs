namespace Fablemarch.Rules;

/// <summary>A tale that was told is told again, up to nine levels harder. What that brings a player goes by his level.</summary>
public static class ChallengeLevels
{
    public const int Levels = 9;

    /// <summary>What a guide pays for the favour of the week, before it is multiplied.</summary>
    public const int MissionGold = 10_000, MissionChip = 100;

    /// <param name="stages">How many were told at a level, from 1.</param>
    public static int LevelOf(Func<int, int> stages) => Enumerable.Range(1, Levels).LastOrDefault(level => stages(level) >= IPlayerInventory.StagesForLevel);

    /// <summary>So many times the favour of the week is paid.</summary>
    public static int MissionFactor(int level) => level <= 1 ? 1 : 5 * level - 5;
}
