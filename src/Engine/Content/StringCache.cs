using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>
/// Names that are put together again and again: <c>Loop.StringCache.Get($"shout_{hero}_{i}")</c> is made the first time and found ever after.
/// Each stays for good, so it is not for counts or for what players write.
/// </summary>
public sealed class StringCache
{
    readonly HashSet<string> known = [];
    readonly List<char> letters = new(256); // A name within a name is written behind it.

    public string Get([InterpolatedStringHandlerArgument("")] CachedStringHandler handler)
    {
        var name = CollectionsMarshal.AsSpan(letters)[handler.Start..];
        if (!known.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(name, out string? found)) known.Add(found = new(name));
        letters.RemoveRange(handler.Start, name.Length);
        return found;
    }

    [InterpolatedStringHandler]
    public readonly struct CachedStringHandler
    {
        readonly List<char> letters;

        public CachedStringHandler(int literalLength, int formattedCount, StringCache cache) => (letters, Start) = (cache.letters, cache.letters.Count);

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
