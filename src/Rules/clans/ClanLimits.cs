namespace Fablemarch.Rules;

/// <summary>
/// Limits of a clan: price in gold for founding it, highest number of members, and maximum lengths of its name, greeting and notice.
/// </summary>
public static class ClanLimits
{
    public const int FoundingPrice = 3000, MostMembers = 30, LongestName = 12, LongestGreeting = 256, LongestNotice = 128;

    /// <summary>Number of attendances, counted over all members, after which every member can collect a reward.</summary>
    public const int AttendancePage = 50;
}
