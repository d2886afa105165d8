namespace Fablemarch.Game;

/// <summary>Small numbers as parameters of commands. Each blow sends a dozen, so they are made once.</summary>
static class Boxed
{
    const int Least = -1, Count = 1025;

    static readonly IReadOnlyList<object> numbers = [.. Enumerable.Range(Least, Count).Select(static number => (object)number)];
    static readonly IReadOnlyList<object> flags = [false, true];

    public static object Of(int number) => (uint)(number - Least) < Count ? numbers[number - Least] : number;

    public static object Of(bool flag) => flags[flag ? 1 : 0];

    /// <summary>For a flag that is written as 1 or 0.</summary>
    public static object Bit(bool flag) => Of(flag ? 1 : 0);
}
