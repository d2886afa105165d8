namespace Fablemarch.Rules;

/// <summary>Number of chips (a currency) that a player gets for taking equipment apart.</summary>
public static class ToChipYield
{
    public enum Kind { Spray, Mod, Item }

    /// <summary>Chips for one piece of this kind and rank; 0 if it can't be taken apart.</summary>
    public static int ChipsFor(Kind kind, int rank) => (kind, rank) switch
    {
        (Kind.Spray, 0) => 10,
        (Kind.Spray, 1) => 50,
        (Kind.Mod, 0) => 1,
        (Kind.Mod, 1) => 4,
        (Kind.Mod, 2) => 20,
        (Kind.Item, 0) => 1,
        (Kind.Item, 1) => 8,
        _ => 0,
    };
}
