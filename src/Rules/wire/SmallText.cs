using System.Text;
using ICSharpCode.SharpZipLib.BZip2;

namespace Fablemarch.Rules;

/// <summary>Long texts as they travel: made small, then written in letters.</summary>
public static class SmallText
{
    public static string Pack(string text) => Pack(text, stream => new BZip2OutputStream(stream) { IsStreamOwner = false });

    public static string Unpack(string base64) => Unpack(base64, stream => new BZip2InputStream(stream));

    /// <param name="press">Wraps the stream that takes the result, and leaves it open.</param>
    public static string Pack(string text, Func<Stream, Stream> press)
    {
        using var small = new MemoryStream();
        using (var stream = press(small)) stream.Write(Encoding.UTF8.GetBytes(text));
        return Convert.ToBase64String(small.GetBuffer(), 0, (int)small.Length);
    }

    public static string Unpack(string base64, Func<Stream, Stream> open)
    {
        using var reader = new StreamReader(open(new MemoryStream(Convert.FromBase64String(base64))), Encoding.UTF8);
        return reader.ReadToEnd();
    }
}
