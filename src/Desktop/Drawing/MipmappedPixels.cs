using System.IO.MemoryMappedFiles;

namespace Fablemarch.Desktop;

/// <summary>
/// Pixels of a picture and its mipmaps, each half as large as the one before, as RGBA with the top row first. The memory is allocated
/// outside .NET, so that it is returned to the system at once.
/// </summary>
sealed unsafe class MipmappedPixels : IDisposable
{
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
        const uint Even = 0x00FF00FF, Half = 0x00020002; // Two of the four parts of a colour at a time, each with room for a sum.
        for (int level = 1; level < levels; level++)
        {
            int width = Width >> level, row = Width >> (level - 1);
            uint* from = (uint*)At(level - 1), to = (uint*)At(level);
            for (int y = 0; y < Height >> level; y++, from += row * 2, to += width)
                for (int x = 0; x < width; x++)
                {
                    uint a = from[2 * x], b = from[2 * x + 1], c = from[row + 2 * x], d = from[row + 2 * x + 1];
                    uint low = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half;
                    uint high = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
                    to[x] = low >> 2 & Even | (high >> 2 & Even) << 8;
                }
        }
    }

    public void Dispose()
    {
        view.Dispose();
        memory.Dispose();
    }
}
