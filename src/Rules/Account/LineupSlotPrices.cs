namespace Fablemarch.Rules;

/// <summary>Prices of further lineups in super balls.</summary>
public static class LineupSlotPrices
{
    /// <summary>
    /// By slot, from 0. The first three are open from the beginning. A text names the other prices:
    /// FORMATION_SLOT_BUY_QUESTION.
    /// </summary>
    static ReadOnlySpan<int> BallSupers => [0, 0, 0, 5, 10];

    public static int BallSuper(int slot) => BallSupers[slot];
}
