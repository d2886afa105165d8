namespace Fablemarch.Rules;

/// <summary>Limits for player reviews: shortest and longest text, and the rank and tech that a hero needs before his owner can review him.</summary>
public static class ReviewLimits
{
    public const int Shortest = 4, LongestReview = 128, Grown = 50; // Lengths in characters, and the level from which a hero counts as grown.
}
