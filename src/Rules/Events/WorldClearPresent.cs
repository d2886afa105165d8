namespace Fablemarch.Rules;

/// <summary>Rewards of an event for completing each of the first fifteen world stages.</summary>
public static class WorldClearPresent
{
    /// <summary>Kind and number of each reward, in the order of the stages.</summary>
    public static IReadOnlyList<(string Kind, int Count)> All { get; } =
    [
        ("gold", 5000), ("chip", 50), ("ball", 50), ("ball_super", 1), ("gold", 10_000), ("chip", 100), ("ball", 100),
        ("gold", 15_000),
        ("chip", 150), ("ball_super", 1), ("gold", 20_000), ("chip", 200), ("ball", 200), ("gold", 25_000),
        ("ball_super", 1),
    ];
}
