namespace Fablemarch.Rules;

/// <summary>
/// Limits of a clan: price in gold for founding it, highest number of members, and maximum lengths of its name,
/// greeting and notice.
/// </summary>
public static class ClanLimits
{
    public const int FoundingPrice = 3000; // Price in gold for founding a clan.
    public const int MostMembers = 30; // Highest number of members of a clan, and of players who wait to join it.
    public const int LongestName = 12; // Longest name, in characters.
    public const int LongestGreeting = 256; // Longest greeting to players who look at the clan, in characters.
    public const int LongestNotice = 128; // Longest notice to the members, in characters.

    /// <summary>
    /// Number of attendances, counted over all members, after which every member can collect a reward.
    /// </summary>
    public const int AttendancePage = 50;
}
