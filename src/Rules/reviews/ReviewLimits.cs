namespace Fablemarch.Rules;

/// <summary>How long a note in the book may be, and how far a hero has to be raised before his player may write about him.</summary>
public static class ReviewLimits
{
    public const int Shortest = 4, Longest = 128, Grown = 50;
}
