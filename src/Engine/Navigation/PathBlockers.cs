using System.Runtime.Intrinsics;

namespace Fablemarch.Engine;

/// <summary>
/// The obstacles for one walker, enlarged by its radius. PERF: tests eight obstacles at once by circles, and only
/// uncertain ones exactly.
/// </summary>
sealed class PathBlockers
{
    const int Lanes = 8; // Number of blockers that are compared at once.
    const uint CertainlyBlocked = uint.MaxValue; // Result of Near if a line certainly crosses an obstacle.

    /// <summary>
    /// Tolerance around a circle within which the exact test decides. It must be larger than the overlap that a path
    /// may have with an obstacle.
    /// </summary>
    const float Tolerance = 0.02f;

    readonly List<Footprint> all = [];
    float[] x = new float[4 * Lanes], y = new float[4 * Lanes], around = new float[4 * Lanes],
        within = new float[4 * Lanes];

    public int Count => all.Count;

    public Footprint this[int index] => all[index];

    public void Clear() => all.Clear();

    public void Add(Footprint block)
    {
        int count = all.Count;
        if (count + Lanes >= x.Length)
        {
            int room = 2 * x.Length;
            Array.Resize(ref x, room);
            Array.Resize(ref y, room);
            Array.Resize(ref around, room);
            Array.Resize(ref within, room);
        }
        if (count % Lanes == 0)
        {
            Array.Clear(around, count, Lanes); // The unused places at the end of the arrays then block nothing.
            Array.Clear(within, count, Lanes);
        }
        x[count] = block.Centre.X;
        y[count] = block.Centre.Y;
        around[count] = block.Around + Tolerance;
        within[count] = MathF.Max(0, block.Within - Tolerance);
        all.Add(block);
    }

    /// <summary>
    /// Whether a line is free of obstacles. It may overlap one by no more than <paramref name="touch"/>.
    /// </summary>
    /// <param name="way">Direction of length 1.</param>
    public bool Lets(Vector2 start, Vector2 way, float length, float touch)
    {
        for (int i = 0; i < all.Count; i += Lanes)
        {
            uint near = Near(i, start, way, length);
            if (near == CertainlyBlocked) return false;
            for (; near != 0; near &= near - 1)
                if (all[i + BitOperations.TrailingZeroCount(near)].Grown(-touch).Sweep(start, way, length, 0) != null)
                    return false;
        }
        return true;
    }

    /// <summary>Whether a place is inside an obstacle.</summary>
    public bool Cover(Vector2 place)
    {
        for (int i = 0; i < all.Count; i += Lanes)
        {
            uint near = Near(i, place, default, 0);
            if (near == CertainlyBlocked) return true;
            for (; near != 0; near &= near - 1)
                if (all[i + BitOperations.TrailingZeroCount(near)].Distance(place) == 0) return true;
        }
        return false;
    }

    /// <summary>
    /// Tests eight obstacles, from an index on, by their circles. Returns a bit for each that the line could touch, or
    /// Blocked if it certainly crosses one.
    /// </summary>
    uint Near(int from, Vector2 start, Vector2 way, float length)
    {
        var toX = Vector256.LoadUnsafe(ref x[from]) - Vector256.Create(start.X);
        var toY = Vector256.LoadUnsafe(ref y[from]) - Vector256.Create(start.Y);
        var (wayX, wayY) = (Vector256.Create(way.X), Vector256.Create(way.Y));
        var along =
            Vector256.Min(Vector256.Max(toX * wayX + toY * wayY, Vector256<float>.Zero), Vector256.Create(length));
        var (asideX, asideY) = (toX - along * wayX, toY - along * wayY);
        var aside = asideX * asideX + asideY * asideY;
        var (most, least) = (Vector256.LoadUnsafe(ref around[from]), Vector256.LoadUnsafe(ref within[from]));
        return Vector256.LessThanAny(aside, least * least)
            ? CertainlyBlocked
            : Vector256.LessThan(aside, most * most).ExtractMostSignificantBits();
    }
}
