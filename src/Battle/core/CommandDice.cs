namespace Fablemarch.Battle;

/// <summary>
/// Rolls that decide a battle without belonging to its seed: what they bring about travels in commands, so a log plays again without them.
/// A battle that shall be compared with another begins both from the same number.
/// </summary>
public static class CommandDice
{
    static VisualDice dice = new(0);

    public static void Begin(ulong seed) => dice = new(seed);

    /// <summary>From 0 up to, never including, the end; 0 when there is nothing to choose from.</summary>
    public static int Below(int end) => end > 0 ? dice.Below(end) : 0;

    /// <summary>From 0 to 99.</summary>
    public static int Percent() => dice.Below(100);

    public static float Between(float from, float to) => dice.Between(from, to);

    internal static void ResetStatics() => dice = new(0);
}
