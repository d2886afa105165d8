using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Calculates how many battles a player can start in a day, for modes with a daily limit.</summary>
static class DailyTryLimits
{
    // Battles per day in each of the Defence, Summon and Tombstone modes, without bonus or bought ones.
    const int FreeTries = 5;

    /// <summary>Number of battles that the player can start today.</summary>
    /// <param name="bought">Tries that were bought today with BallSuper.</param>
    public static int Most(RecordInfo records, int bought) => FreeTries + records.ExtraTries + bought;
}
