using System.Runtime.Intrinsics;

namespace Fablemarch.Engine;

/// <summary>What is in a walker's way, grown by his own width. PERF: only what lies near a line or
/// place, by a circle around each, is looked at exactly.</summary>
sealed class Blocks
{
    const int Step = 8;
    const float Hair = 0.01f;

    readonly List<Footprint> all = [];
    float[] x = new float[4 * Step], y = new float[4 * Step], around = new float[4 * Step];

    public int Count => all.Count;

    public Footprint this[int index] => all[index];

    public void Clear() => all.Clear();

    public void Add(Footprint block)
    {
        if (all.Count + Step >= x.Length)
        {
            int room = 2 * x.Length;
            Array.Resize(ref x, room);
            Array.Resize(ref y, room);
            Array.Resize(ref around, room);
        }
        (x[all.Count], y[all.Count], around[all.Count]) = (block.Centre.X, block.Centre.Y, block.Around + Hair);
        all.Add(block);
    }

    /// <summary>The first from a number on that a line could touch. None: as many as there are.</summary>
    /// <param name="way">Of length 1.</param>
    public int Near(int from, Vector2 start, Vector2 way, float length)
    {
        var (wayX, wayY, most) = (Vector256.Create(way.X), Vector256.Create(way.Y), Vector256.Create(length));
        for (int i = from; i < all.Count; i += Step)
        {
            var (toX, toY, reach) = (Vector256.LoadUnsafe(ref x[i]) - Vector256.Create(start.X), Vector256.LoadUnsafe(ref y[i]) - Vector256.Create(start.Y),
                Vector256.LoadUnsafe(ref around[i]));
            var along = Vector256.Min(Vector256.Max(toX * wayX + toY * wayY, Vector256<float>.Zero), most);
            var (asideX, asideY) = (toX - along * wayX, toY - along * wayY);
            uint near = Vector256.LessThan(asideX * asideX + asideY * asideY, reach * reach).ExtractMostSignificantBits();
            if (near != 0) return Math.Min(all.Count, i + BitOperations.TrailingZeroCount(near));
        }
        return all.Count;
    }
}
