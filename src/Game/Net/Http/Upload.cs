using System.Net;
using System.Net.Http;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Content of a request that counts what the system has taken to send. While this number grows, the line is slow, but
/// not dead. Several attempts can send the same content at the same time.
/// </summary>
sealed class Upload : HttpContent
{
    const int Piece = 1 << 10; // Bytes.

    readonly HttpContent content;
    int sent;

    public Upload(HttpContent content)
    {
        this.content = content;
        foreach (var (name, values) in content.Headers) Headers.TryAddWithoutValidation(name, values);
    }

    /// <summary>
    /// Number of bytes that the system has taken in the attempt that has come furthest. Later attempts don't count from
    /// the beginning, because the system takes the first bytes also for a dead line.
    /// </summary>
    public int Sent => Volatile.Read(ref sent);

    protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context)
    {
        using var copy = new MemoryStream();
        await content.CopyToAsync(copy);
        for (int done = 0; done < copy.Length;)
        {
            int length = Math.Min(Piece, (int)copy.Length - done);
            await stream.WriteAsync(copy.GetBuffer().AsMemory(done, length));
            done += length;
            if (done > Sent) Volatile.Write(ref sent, done);
        }
    }

    protected override bool TryComputeLength(out long length)
    {
        length = content.Headers.ContentLength ?? 0;
        return content.Headers.ContentLength != null;
    }
}
