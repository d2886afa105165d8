using System.Buffers.Binary;

namespace Fablemarch.Engine;

/// <summary>
/// Reads the packets of an Ogg file in order. A packet may be split into segments of at most 255 bytes, also across
/// pages.
/// </summary>
sealed class OggPackets
{
    const int HeaderSize = 27; // Bytes of a page's header, without the list of sizes that follows.
    const int LastPageFlag = 4; // Flag in a page's header for the last page of the file.

    byte[] file = [], packet = new byte[4096];
    int size, sizesEnd, piece;

    /// <summary>
    /// Number of samples in each channel. It is known only after the last page was read; until then it is the largest
    /// possible number.
    /// </summary>
    public long Samples { get; private set; }

    public void Open(byte[] whole)
    {
        file = whole;
        size = 0;
        sizesEnd = 0;
        piece = 0;
        Samples = long.MaxValue;
    }

    /// <summary>Reads the next packet. Returns false at the end, or where the file is damaged.</summary>
    /// <param name="next">The packet. It is valid until the next call.</param>
    public bool Read(out ReadOnlySpan<byte> next)
    {
        next = default;
        for (int length = 0; ;)
        {
            while (size == sizesEnd)
                if (!TurnPage()) return false;
            int count = file[size++];
            if (piece + count > file.Length) return false;
            if (length + count > packet.Length) Array.Resize(ref packet, packet.Length * 2);
            file.AsSpan(piece, count).CopyTo(packet.AsSpan(length));
            (piece, length) = (piece + count, length + count);
            if (count == byte.MaxValue) continue;
            next = packet.AsSpan(0, length);
            return true;
        }
    }

    /// <summary>Goes on to the next page of the file.</summary>
    bool TurnPage()
    {
        var page = file.AsSpan(piece);
        if (page.Length < HeaderSize || !page.StartsWith("OggS"u8) || page.Length < HeaderSize + page[HeaderSize - 1])
            return false;
        if ((page[5] & LastPageFlag) != 0) Samples = BinaryPrimitives.ReadInt64LittleEndian(page[6..]);
        size = piece + HeaderSize;
        piece = sizesEnd = size + page[HeaderSize - 1];
        return true;
    }
}
