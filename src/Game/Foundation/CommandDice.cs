namespace Fablemarch.Game;

/// <summary>
/// Random numbers for results that are stored in commands. Replays read the results and need no random numbers, unlike
/// for <see cref="Mathfx.Range(int, int)"/>.
/// </summary>
public static class CommandDice
{
    static VisualDice dice = new(0);

    public static void Begin(ulong seed) => dice = new(seed);

    /// <summary>Random integer from 0 to end - 1. Returns 0 if end is 0 or less.</summary>
    public static int Below(int end) => end > 0 ? dice.Below(end) : 0;

    /// <summary>Random integer from 0 to 99, to be compared with a chance in percent.</summary>
    public static int Percent() => dice.Below(100);

    public static float Between(float from, float to) => dice.Between(from, to);

    public static void Shuffle<T>(IList<T> list) => Mathfx.Shuffle(list, dice);

    internal static void ResetStatics() => dice = new(0);
}
