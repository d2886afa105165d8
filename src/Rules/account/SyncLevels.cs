namespace Fablemarch.Rules;

/// <summary>How well a player and his heroes know each other: it grows with what they win together.</summary>
public static class SyncLevels
{
    /// <summary>From so many percent on the Quiet Stones speak.</summary>
    public const int TombstonePercent = 50;

    /// <summary>From how much on each step but the first is reached.</summary>
    public static IReadOnlyList<int> Steps { get; } = [10, 50, 500, 3000, 6000];

    /// <summary>In percent, by step.</summary>
    public static IReadOnlyList<int> Rates { get; } = [1, 5, 20, 50, 80, 99];

    public static int StepOf(int exp) => Steps.Count(needed => exp >= needed);

    public static int RateOf(int exp) => Rates[StepOf(exp)];
}
