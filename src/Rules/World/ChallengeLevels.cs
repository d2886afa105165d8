namespace Fablemarch.Rules;

/// <summary>
/// Rules for challenges, in which a completed world stage is repeated at one of nine higher levels. Some rewards depend
/// on the highest level that the player has reached.
/// </summary>
public static class ChallengeLevels
{
    public const int Levels = 9; // Number of challenge levels.

    /// <summary>
    /// MissionGold and MissionChip: gold and chips for a weekly mission of a stage, before they are multiplied by <see
    /// cref="MissionFactor"/>.
    /// </summary>
    public const int MissionGold = 10_000, MissionChip = 100;

    /// <summary>Returns the highest challenge level at which enough stages were completed. 0 for none.</summary>
    /// <param name="stages">Returns how many stages were completed at a level, from 1.</param>
    public static int LevelOf(Func<int, int> stages) =>
        Enumerable.Range(1, Levels).LastOrDefault(level => stages(level) >= IPlayerInventory.StagesForLevel);

    /// <summary>
    /// Number by which the reward of a weekly mission is multiplied, by the player's challenge level: 1 up to level 1,
    /// 5 at level 2, 10 at level 3, and so on.
    /// </summary>
    public static int MissionFactor(int level) => level <= 1 ? 1 : 5 * level - 5;
}
