using System.Globalization;

namespace Fablemarch.Rules;

/// <summary>A pack of a release.</summary>
/// <param name="Hash">Changes with its content.</param>
/// <param name="Needs">The packs without which its assets are not whole.</param>
public sealed record PackEntry(string Name, UInt128 Hash, IReadOnlyList<string> Needs);

/// <summary>The list of all packs, one a line: name, hash in 32 digits, and what it needs.</summary>
public static class PackList
{
    public static string Write(IEnumerable<PackEntry> packs) =>
        string.Concat(packs.Select(pack => $"{string.Join(' ', [pack.Name, pack.Hash.ToString("x32", CultureInfo.InvariantCulture), .. pack.Needs])}\n"));

    /// <exception cref="FormatException">A line that is none of these.</exception>
    public static IReadOnlyList<PackEntry> Read(string text) => [.. text.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(ReadLine)];

    static PackEntry ReadLine(string line) => line.Split(' ') is [var name, { Length: 32 } hash, .. var needs]
        ? new(name, UInt128.Parse(hash, NumberStyles.HexNumber, CultureInfo.InvariantCulture), needs)
        : throw new FormatException($"'{line}' should be a name, a hash and what the pack needs");
}
