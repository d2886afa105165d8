using System.IO.MemoryMappedFiles;

namespace Fablemarch.Desktop;

/// <summary>
/// Pixels of a picture and its mipmaps, each half as large as the one before, as RGBA with the top row first. The
/// memory is allocated outside .NET, so that it is returned to the system at once.
/// </summary>
sealed unsafe class MipmappedPixels : IDisposable
{
    /// <summary>Number of sizes of each picture: the original one and its mipmaps.</summary>
    public const int Levels = 5;

    readonly MemoryMappedFile memory;
    readonly MemoryMappedViewAccessor view;

    /// <summary>Creates an empty picture.</summary>
    public MipmappedPixels(int width, int height)
    {
        (Width, Height) = (width, height);
        memory = MemoryMappedFile.CreateNew(null, width * height * 4L * 4 / 3 + 64);
        view = memory.CreateViewAccessor();
    }

    public int Width { get; }

    public int Height { get; }

    public byte* At(int level)
    {
        byte* at = (byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle();
        for (int i = 0; i < level; i++) at += (Width >> i) * (Height >> i) * 4;
        return at;
    }

    public Span<uint> Row(int y) => new(At(0) + y * Width * 4, Width);

    /// <summary>Copies the outermost pixels of the picture into the border around it.</summary>
    /// <param name="edge">Distance of the drawn area from the left and from the top.</param>
    public void Spread(int edge, int width, int height)
    {
        for (int y = edge; y < edge + height; y++)
        {
            var row = Row(y);
            row[..edge].Fill(row[edge]);
            row[(edge + width)..].Fill(row[edge + width - 1]);
        }
        for (int y = 0; y < Height; y++) Row(Math.Clamp(y, edge, edge + height - 1)).CopyTo(Row(y));
    }

    /// <summary>Computes the mipmaps.</summary>
    public void Halve(int levels)
    {
        // Selects two of the four bytes of a colour. Between them is room for the sum of four colours.
        const uint EvenBytes = 0x00FF00FF;
        const uint Rounding = 0x00020002; // Half of the divisor 4 for both bytes, so that the average is rounded.
        for (int level = 1; level < levels; level++)
        {
            int width = Width >> level, row = Width >> (level - 1);
            uint* from = (uint*)At(level - 1), to = (uint*)At(level);
            for (int y = 0; y < Height >> level; y++, from += row * 2, to += width)
                for (int x = 0; x < width; x++)
                {
                    uint a = from[2 * x], b = from[2 * x + 1], c = from[row + 2 * x], d = from[row + 2 * x + 1];
                    uint low = (a & EvenBytes) + (b & EvenBytes) + (c & EvenBytes) + (d & EvenBytes) + Rounding;
                    uint high = (a >> 8 & EvenBytes) + (b >> 8 & EvenBytes) + (c >> 8 & EvenBytes)
                        + (d >> 8 & EvenBytes) + Rounding;
                    to[x] = low >> 2 & EvenBytes | (high >> 2 & EvenBytes) << 8;
                }
        }
    }

    public void Dispose()
    {
        view.Dispose();
        memory.Dispose();
    }
}
