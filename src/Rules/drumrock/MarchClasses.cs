namespace Fablemarch.Rules;

/// <summary>The classes of a march together, from 0 for E to 5 for S.</summary>
public static class MarchClasses
{
    /// <summary>In seconds. Once everybody is ready the drum still beats for six.</summary>
    public const int Length = 1200, Countdown = 6;

    /// <summary>So many meet at a fire.</summary>
    public const int Stools = 5;

    /// <summary>The rank and the craft that each of the five needs.</summary>
    public static ReadOnlySpan<int> Least => [10, 20, 30, 40, 50, 70];

    public static int Highest => Least.Length - 1;
}
