namespace Fablemarch.Rules;

/// <summary>
/// Prices in gold for a series of battles. Players with a super pass pay nothing; callers check that.
/// </summary>
public static class BattlePrices
{
    static ReadOnlySpan<int> ConquestByRank => [2000, 4000, 6000, 8000, 10000, 15000];

    /// <summary>Price in gold of a series of tombstone battles.</summary>
    /// <param name="tries">Number of battles of this mode that were started today.</param>
    /// <param name="discount">Share of the price that remains after the discount by clan research, from 0 to 1.</param>
    public static int Tombstone(int tries, int count, float discount) => Series(1000, tries, count, discount);

    public static int League(int tries, int count, float discount) => Series(200, tries, count, discount);

    public static int Summon(int rank, int tries, int count, float discount) =>
        Series(300 * rank, tries, count, discount);

    /// <summary>Price in gold of a series of defences.</summary>
    /// <param name="round">Round at which the run starts.</param>
    public static int Defence(int round, int count, float discount) =>
        count <= 0 ? 0 : Left(count * Math.Max(100, 200 * round), discount);

    /// <summary>Price in gold of a conquest.</summary>
    /// <param name="rank">Rank of the party, from 0.</param>
    public static int Conquest(int rank) => ConquestByRank[rank];

    /// <summary>
    /// Total price of several battles in the same mode. The first battle of a day is free, and each further one costs
    /// more than the one before.
    /// </summary>
    static int Series(int price, int tries, int count, float discount)
    {
        if (count <= 0) return 0;
        int steps = count * tries + count * (count - 1) / 2;
        return Left(price * steps, discount);
    }

    /// <summary>
    /// Multiplies a price by the share that remains after the discount (0.8 if 20 % are saved), and rounds up to whole
    /// gold. The share is rounded to whole percent first, so that a floating-point error can't add one gold.
    /// </summary>
    static int Left(int price, float discount) => (int)((price * (long)MathF.Round(discount * 100) + 99) / 100);
}
