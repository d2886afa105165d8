namespace Fablemarch.Rules;

/// <summary>Number of chips (a currency) that a player gets for taking equipment apart.</summary>
public static class ToChipYield
{
    public enum Kind { Spray, Mod, Item }

    /// <summary>Chips for one piece of this kind and rank; 0 if it can't be taken apart.</summary>
    public static int ChipsFor(Kind kind, int rank)
    {
        ReadOnlySpan<int> byRank = kind switch
        {
            Kind.Spray => [10, 50],
            Kind.Mod => [1, 4, 20],
            Kind.Item => [1, 8],
        };
        return rank >= 0 && rank < byRank.Length ? byRank[rank] : 0;
    }
}
