namespace Fablemarch.Rules;

/// <summary>How strong a colossal is at each of the ranks at which it can be woken: 1 for E to 6 for S.</summary>
public static class SummonRanks
{
    public const int HighestRank = 6;

    /// <summary>The tale after which one can be woken.</summary>
    public const int UnlockStage = 5;

    /// <summary>The rank of every unit in its battle. Nobody fights one that sleeps.</summary>
    public static ReadOnlySpan<int> UnitRanks => [0, 1, 20, 60, 95, 170, 280];

    /// <summary>What its core or one of its parts can bear.</summary>
    /// <param name="health">As the unit's row has it, and beside it what each rank adds.</param>
    public static int Health(float health, float growth, int rank) => (int)MathF.Max(1, health + growth * UnitRanks[rank]);
}
