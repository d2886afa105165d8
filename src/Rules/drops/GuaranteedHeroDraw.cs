namespace Fablemarch.Rules;

/// <summary>The thirtieth golden ball is sure to bring a hero: each holds a scrap of a page, and the last scrap calls him.</summary>
public static class GuaranteedHeroDraw
{
    public const int DrawsPerHero = 30;

    /// <summary>From how many balls on each of them is there.</summary>
    public static IReadOnlyList<int> Steps { get; } = [5, 10, 20, DrawsPerHero];
}
