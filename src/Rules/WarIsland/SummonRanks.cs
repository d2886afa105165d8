namespace Fablemarch.Rules;

/// <summary>Strength of super monsters (large bosses with breakable parts) by rank, from 1 for E to 6 for S.</summary>
public static class SummonRanks
{
    public const int HighestRank = 6; // Highest rank of super monsters: 6, which the game shows as S.

    /// <summary>Id of the world stage that unlocks battles against super monsters.</summary>
    public const int UnlockStage = 5;

    /// <summary>Rank of all units in the battle, by rank of the super monster. Index 0 is unused.</summary>
    public static ReadOnlySpan<int> UnitRanks => [0, 1, 20, 60, 95, 170, 280];

    /// <summary>Health of the core or of another part of a super monster.</summary>
    /// <param name="health">Health in the row of the unit. <paramref name="growth"/> is added for each rank of the
    /// unit.</param>
    public static int Health(float health, float growth, int rank) =>
        (int)MathF.Max(1, health + growth * UnitRanks[rank]);
}
