namespace Fablemarch.Rules;

/// <summary>
/// Limits for player reviews: shortest and longest text, and the rank and tech that a hero needs before his owner can
/// review him.
/// </summary>
public static class ReviewLimits
{
    public const int Shortest = 4; // Shortest text, in characters.
    public const int LongestReview = 128; // Longest text, in characters.
    public const int Grown = 50; // Rank and tech level that a hero needs before his owner can review him.
}
