using System.Globalization;

namespace Fablemarch.Rules;

/// <summary>
/// Entry of the pack list: name and hash of a content pack, and the names of the packs that it needs.
/// </summary>
/// <param name="Hash">Changes with the content of the pack.</param>
/// <param name="Needs">Names of the packs whose assets this pack uses.</param>
public sealed record PackEntry(string Name, UInt128 Hash, IReadOnlyList<string> Needs);

/// <summary>
/// Parser for the list of all content packs. Each line contains a name, a hash of 32 hexadecimal digits and the names
/// of the packs that the pack needs.
/// </summary>
public static class PackList
{
    public static string Write(IEnumerable<PackEntry> packs) =>
        string.Concat(
            packs.Select(pack =>
                $"{string.Join(' ', [pack.Name, pack.Hash.ToString("x32", CultureInfo.InvariantCulture), .. pack.Needs])}\n"));

    /// <summary>Reads the list of all content packs.</summary>
    /// <exception cref="FormatException">A line has another format.</exception>
    public static IReadOnlyList<PackEntry> Read(string text) =>
        [.. text.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(ReadLine)];

    static PackEntry ReadLine(string line) => line.Split(' ') is [var name, { Length: 32 } hash, .. var needs]
        ? new(name, UInt128.Parse(hash, NumberStyles.HexNumber, CultureInfo.InvariantCulture), needs)
        : throw new FormatException($"'{line}' should be a name, a hash and what the pack needs");
}
