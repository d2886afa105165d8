namespace Fablemarch.Rules;

/// <summary>The gold for so many battles in a row. Nobody with a travel pass pays any of it.</summary>
public static class BattlePrices
{
    static ReadOnlySpan<int> ConquestByRank => [2000, 4000, 6000, 8000, 10000, 15000];

    /// <param name="tries">How many were begun today.</param>
    /// <param name="discount">What is left of the price thanks to the company's research, from 0 to 1.</param>
    public static int Tombstone(int tries, int count, float discount) => Series(1000, tries, count, discount);

    public static int League(int tries, int count, float discount) => Series(200, tries, count, discount);

    public static int Summon(int rank, int tries, int count, float discount) => Series(300 * rank, tries, count, discount);

    /// <param name="round">Where the run begins.</param>
    public static int Defence(int round, int count, float discount) => count <= 0 ? 0 : Left(count * Math.Max(100, 200 * round), discount);

    /// <param name="rank">That of the party, from 0.</param>
    public static int Conquest(int rank) => ConquestByRank[rank];

    /// <summary>The first try of a day is free, and each one costs more than the one before.</summary>
    static int Series(int price, int tries, int count, float discount) => count <= 0 ? 0 : Left(price * (count * tries + count * (count - 1) / 2), discount);

    /// <summary>Discounts are whole percents: counted with them, no part of a coin is left that is none.</summary>
    static int Left(int price, float discount) => (int)((price * (long)MathF.Round(discount * 100) + 99) / 100);
}
