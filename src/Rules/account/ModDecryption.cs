using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>What it takes to read an old bookmark. Both lamps count in the rank of what lies under them.</summary>
public static class ModDecryption
{
    const int LegendaryHours = 2, SuperHours = 24, LegendaryChips = 10, SuperChips = 20, Hour = 3600;

    /// <summary>In seconds.</summary>
    public static int Time(int rank) => (rank == Super ? SuperHours : LegendaryHours) * Hour;

    /// <summary>Buttons for every hour begun.</summary>
    public static int Price(int rank, int secondsLeft) =>
        secondsLeft <= 0 ? 0 : (rank == Super ? SuperChips : LegendaryChips) * ((secondsLeft + Hour - 1) / Hour);
}
