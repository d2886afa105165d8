namespace Fablemarch.Rules;

/// <summary>Shortest and longest text of a review, and the rank and tech that a hero needs before the player can write about the hero.</summary>
public static class ReviewLimits
{
    public const int Shortest = 4, Longest = 128, Grown = 50;
}
