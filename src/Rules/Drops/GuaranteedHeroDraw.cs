namespace Fablemarch.Rules;

/// <summary>
/// Guarantees that the player gets a hero after a fixed number of super balls. The game shows the progress as collected
/// pieces of the hero.
/// </summary>
public static class GuaranteedHeroDraw
{
    public const int DrawsForHero = 30; // Number of opened super balls after which the player gets a hero.

    /// <summary>
    /// Numbers of opened super balls at which the player gets the next piece. The last piece completes the hero.
    /// </summary>
    public static IReadOnlyList<int> Steps { get; } = [5, 10, 20, DrawsForHero];
}
