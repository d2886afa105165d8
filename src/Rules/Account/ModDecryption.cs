using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>
/// Time and price for decrypting a mod that was found in a tombstone battle. Both depend on the rank of the mod.
/// </summary>
public static class ModDecryption
{
    const int LegendaryHours = 2; // Hours that the decryption of a legendary mod takes.
    const int SuperHours = 24; // Hours that the decryption of a super mod takes.
    const int LegendaryChips = 10; // Price in chips for each remaining hour, for a legendary mod.
    const int SuperChips = 20; // Price in chips for each remaining hour, for a super mod.
    const int Hour = 3600; // In seconds.

    /// <summary>Duration of the decryption, in seconds.</summary>
    public static int Time(int rank) => (rank == Super ? SuperHours : LegendaryHours) * Hour;

    /// <summary>
    /// Price in chips for finishing the decryption immediately. It depends on the remaining hours, rounded up.
    /// </summary>
    public static int Price(int rank, int secondsLeft)
    {
        if (secondsLeft <= 0) return 0;
        int hours = (secondsLeft + Hour - 1) / Hour;
        return hours * (rank == Super ? SuperChips : LegendaryChips);
    }
}
