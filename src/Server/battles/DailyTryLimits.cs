using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How often a player can fight the battles that are limited by day.</summary>
static class DailyTryLimits
{
    const int Free = 5;

    /// <param name="bought">Tries that were bought today with BallSuper.</param>
    public static int Most(RecordInfo records, int bought) => Free + records.ExtraTries + bought;
}
