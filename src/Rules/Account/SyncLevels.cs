namespace Fablemarch.Rules;

/// <summary>Levels of the player's sync, a progress that all heroes share. Sync points are earned in battles.</summary>
public static class SyncLevels
{
    /// <summary>Sync in percent that opens the tombstone battles.</summary>
    public const int TombstonePercent = 50;

    /// <summary>Sync points from which each level after the first begins.</summary>
    public static IReadOnlyList<int> Steps { get; } = [10, 50, 500, 3000, 6000];

    /// <summary>Sync in percent that the player has at each level. Index 0 is the first level.</summary>
    public static IReadOnlyList<int> Rates { get; } = [1, 5, 20, 50, 80, 99];

    public static int StepOf(int exp) => Steps.Count(needed => exp >= needed);

    public static int RateOf(int exp) => Rates[StepOf(exp)];
}
