namespace Fablemarch.Rules;

/// <summary>Guarantees a hero after a number of super balls. The game shows the progress as collected pieces.</summary>
public static class GuaranteedHeroDraw
{
    public const int DrawsPerHero = 30;

    /// <summary>Numbers of opened super balls at which the player gets each piece.</summary>
    public static IReadOnlyList<int> Steps { get; } = [5, 10, 20, DrawsPerHero];
}
