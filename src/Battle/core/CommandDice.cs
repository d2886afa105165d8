namespace Fablemarch.Battle;

/// <summary>
/// Random numbers whose effects are part of the commands. Replays and the server therefore don't need them, in contrast to
/// <see cref="Mathfx.Range(int, int)"/>. Two battles can be compared if both start with the same seed.
/// </summary>
public static class CommandDice
{
    static VisualDice dice = new(0);

    public static void Begin(ulong seed) => dice = new(seed);

    /// <summary>From 0 to end - 1. 0 if there is nothing to choose from.</summary>
    public static int Below(int end) => end > 0 ? dice.Below(end) : 0;

    /// <summary>From 0 to 99.</summary>
    public static int Percent() => dice.Below(100);

    public static float Between(float from, float to) => dice.Between(from, to);

    internal static void ResetStatics() => dice = new(0);
}
