using System.Text;
using ICSharpCode.SharpZipLib.BZip2;

namespace Fablemarch.Rules;

/// <summary>Compresses long texts with BZip2 and encodes them as Base64.</summary>
public static class CompressedText
{
    /// <summary>
    /// The text is compressed in blocks of one to nine (MostUnits) times 100,000 bytes (UnitBytes). Sender and receiver
    /// both reserve 12 bytes of memory for each byte of a block, even if it isn't used.
    /// </summary>
    const int UnitBytes = 100_000, MostUnits = 9;

    public static string Pack(string text) =>
        Pack(text,
            stream =>
                new BZip2OutputStream(stream,
                    Math.Min(Encoding.UTF8.GetByteCount(text) / UnitBytes + 1, MostUnits)) { IsStreamOwner = false });

    /// <summary>Decodes and decompresses a text.</summary>
    /// <param name="longest">Highest number of characters. It prevents that a small message fills the memory.</param>
    /// <exception cref="FormatException">The text is longer than <paramref name="longest"/>, or no Base64.</exception>
    public static string Unpack(string base64, int longest = int.MaxValue) =>
        Unpack(base64, stream => new BZip2InputStream(stream), longest);

    /// <summary>Compresses a text in the way that the stream determines, and encodes it as Base64.</summary>
    /// <param name="press">Wraps the target stream in a compressing stream that leaves the target open.</param>
    public static string Pack(string text, Func<Stream, Stream> press)
    {
        using var small = new MemoryStream();
        using (var stream = press(small)) stream.Write(Encoding.UTF8.GetBytes(text));
        return Convert.ToBase64String(small.GetBuffer(), 0, (int)small.Length);
    }

    public static string Unpack(string base64, Func<Stream, Stream> open, int longest = int.MaxValue)
    {
        using var reader = new StreamReader(open(new MemoryStream(Convert.FromBase64String(base64))), Encoding.UTF8);
        var text = new StringBuilder();
        var part = new char[8192];
        for (int read; (read = reader.Read(part)) > 0;)
        {
            text.Append(part, 0, read);
            if (text.Length > longest) throw new FormatException("the text is too long");
        }
        return text.ToString();
    }
}
