using System.Numerics;

namespace Fablemarch.Engine;

/// <summary>
/// Finds free areas for pictures on an atlas page. It keeps one bit for each square of a grid, so areas of removed
/// pictures can be used again.
/// </summary>
sealed class AtlasAllocator
{
    /// <summary>Number of cells along each side of a page. Pictures take up whole cells.</summary>
    public const int CellsPerSide = 64;

    readonly ulong[] rows = new ulong[CellsPerSide];

    /// <summary>
    /// Takes the uppermost free area of that size, in squares of the grid. Returns null if there is none.
    /// </summary>
    public (int X, int Y)? Take(int width, int height)
    {
        for (int y = 0; y <= CellsPerSide - height; y++)
        {
            ulong taken = 0;
            for (int i = 0; i < height; i++) taken |= rows[y + i];
            ulong free = ~taken; // After the loop, a bit is set where enough free squares begin.
            for (int run = 1, more; run < width; run += more) free &= free >> (more = Math.Min(run, width - run));
            if (free == 0) continue;
            int x = BitOperations.TrailingZeroCount(free);
            Set(x, y, width, height, taken: true);
            return (x, y);
        }
        return null;
    }

    public void Free(int x, int y, int width, int height) => Set(x, y, width, height, taken: false);

    void Set(int x, int y, int width, int height, bool taken)
    {
        ulong squares = ulong.MaxValue >> (CellsPerSide - width) << x;
        foreach (ref ulong row in rows.AsSpan(y, height)) row = taken ? row | squares : row & ~squares;
    }
}
