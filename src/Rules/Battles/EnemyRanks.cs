namespace Fablemarch.Rules;

/// <summary>
/// Ranks of the enemies in challenges and defences. In other battles, each enemy has the rank from its row in the unit
/// table.
/// </summary>
public static class EnemyRanks
{
    /// <summary>
    /// Rank of all enemies in a challenge. The index is the challenge level, from 1; index 0 is unused.
    /// </summary>
    public static ReadOnlySpan<int> Challenges => [0, 20, 50, 80, 120, 150, 180, 250, 320, 390];

    /// <summary>Rank of all enemies in a round of the defence.</summary>
    public static int OfDefence(int round)
    {
        if (round < 10) return round - 5;
        return round switch { < 30 => round, < 40 => round * 2, < 70 => round * 3, _ => round * 4 };
    }
}
