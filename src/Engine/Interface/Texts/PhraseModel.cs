using System.Text.Json;

namespace Fablemarch.Engine;

/// <summary>
/// Predicts whether a phrase begins at a position in a Japanese or Chinese text, which has no spaces. The file has
/// weights for groups of one to three characters near the position; a phrase begins there if the sum of the matching
/// weights is more than half of all.
/// </summary>
sealed class PhraseModel
{
    /// <summary>
    /// Names of the groups in the file, each with the range of characters that it compares, relative to the position.
    /// </summary>
    static (string Name, int From, int Count)[] Groups { get; } =
    [
        ("UW1", -3, 1), ("UW2", -2, 1), ("UW3", -1, 1), ("UW4", 0, 1), ("UW5", 1, 1), ("UW6", 2, 1),
        ("BW1", -2, 2), ("BW2", -1, 2), ("BW3", 0, 2), ("TW1", -3, 3), ("TW2", -2, 3), ("TW3", -1, 3), ("TW4", 0, 3),
    ];

    readonly Dictionary<ulong, int> weights = [];
    readonly int sum;

    public PhraseModel(string name)
    {
        using var stream = typeof(PhraseModel).Assembly.GetManifestResourceStream(name)!;
        using var document = JsonDocument.Parse(stream);
        for (int group = 0; group < Groups.Length; group++)
        {
            if (!document.RootElement.TryGetProperty(Groups[group].Name, out var all)) continue;
            foreach (var weight in all.EnumerateObject())
                sum += weights[Key(group, weight.Name)] = weight.Value.GetInt32();
        }
    }

    public bool BeginsAt(ReadOnlySpan<char> text, int place)
    {
        int score = 0;
        for (int group = 0; group < Groups.Length; group++)
        {
            var (_, from, count) = Groups[group];
            int start = place + from;
            if (start < 0 || start + count > text.Length) continue;
            score += weights.GetValueOrDefault(Key(group, text.Slice(start, count)));
        }
        return 2 * score > sum;
    }

    static ulong Key(int group, ReadOnlySpan<char> signs)
    {
        ulong key = (ulong)group;
        foreach (char sign in signs) key = key << 16 | sign;
        return key;
    }
}
