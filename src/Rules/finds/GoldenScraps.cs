namespace Fablemarch.Rules;

/// <summary>Between golden balls of yarn lie scraps of a page. The last one brings a hero.</summary>
public static class GoldenScraps
{
    public const int Last = 30;

    /// <summary>From how many balls on each of them is there.</summary>
    public static IReadOnlyList<int> Steps { get; } = [5, 10, 20, Last];
}
