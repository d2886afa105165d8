using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>
/// Shared strings for names that are composed again and again: <c>Loop.StringCache.Get($"shout_{hero}_{i}")</c>
/// allocates only the first time. A string stays for good, so don't use this for counts or for text that players write.
/// </summary>
public sealed class StringCache
{
    readonly HashSet<string> known = [];
    readonly List<char> letters = new(256); // A call within a call adds its letters behind those of the outer one.

    public string Get([InterpolatedStringHandlerArgument("")] CachedStringHandler handler)
    {
        var name = CollectionsMarshal.AsSpan(letters)[handler.Start..];
        if (!known.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(name, out string? found))
            known.Add(found = new(name));
        letters.RemoveRange(handler.Start, name.Length);
        return found;
    }

    [InterpolatedStringHandler]
    public readonly struct CachedStringHandler
    {
        readonly List<char> letters;

        public CachedStringHandler(int literalLength, int formattedCount, StringCache cache) =>
            (letters, Start) = (cache.letters, cache.letters.Count);

        internal int Start { get; }

        public void AppendLiteral(string text) => AppendFormatted(text);

        public void AppendFormatted(ReadOnlySpan<char> text) => letters.AddRange(text);

        public void AppendFormatted(int number)
        {
            Span<char> digits = stackalloc char[11];
            number.TryFormat(digits, out int length, provider: CultureInfo.InvariantCulture);
            AppendFormatted(digits[..length]);
        }
    }
}
