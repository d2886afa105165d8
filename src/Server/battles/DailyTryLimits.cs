using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How often a day one may try what counts by the day.</summary>
static class DailyTryLimits
{
    const int Free = 5;

    /// <param name="bought">For golden yarn, today.</param>
    public static int Most(RecordInfo records, int bought) => Free + records.ExtraTries + bought;
}
