using System.Buffers.Binary;

namespace Fablemarch.Game;

static class Png
{
    /// <summary>
    /// Reads width and height in pixels from the header of a PNG picture. Returns null if the stream contains none.
    /// </summary>
    public static (int Width, int Height)? SizeOf(Stream stream)
    {
        Span<byte> head = stackalloc byte[24];
        if (stream.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) < head.Length
            || !head[1..4].SequenceEqual("PNG"u8))
        {
            return null;
        }
        return (BinaryPrimitives.ReadInt32BigEndian(head[16..]), BinaryPrimitives.ReadInt32BigEndian(head[20..]));
    }
}
