namespace Fablemarch.Engine;

/// <summary>
/// Random numbers for effects and other things that don't influence the game's results. The seed makes every run
/// repeatable.
/// </summary>
public sealed class VisualDice(ulong seed)
{
    ulong state = seed;

    /// <summary>A number from 0 up to, but not including, 1.</summary>
    public float Next() => (Draw() >> 40) * (1f / (1 << 24));

    public float Between(float from, float to) => from + (to - from) * Next();

    /// <summary>A whole number from 0 up to, but not including, the end.</summary>
    public int Below(int end) =>
        end > 0
            ? (int)((Draw() >> 32) * (ulong)end >> 32)
            : throw new ArgumentOutOfRangeException(nameof(end), end, "There is nothing to choose from.");

    public T Pick<T>(IReadOnlyList<T> items) => items[Below(items.Count)];

    // SplitMix64: short, fast, and good from any seed.
    ulong Draw()
    {
        ulong z = state += 0x9E3779B97F4A7C15;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
        return z ^ (z >> 31);
    }
}
