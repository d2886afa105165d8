/*
 * Builds boxes centred on the origin, whose top is scaled in x and z by the taper. A hard box has
 * 8 points and 6 sides; a soft one has its softness capped below the smallest half size, so that
 * no point crosses the middle, and splits each corner into three points. Both number corners by
 * the bits that Signs decodes.
 */
namespace Fablemarch.Engine;

static partial class Shapes
{
    /// <summary>A box with soft edges; the top may be narrower or wider than the foot.</summary>
    public static Solid Box(Vector3 half, float soft, Vector2 taper) =>
        soft <= 0 ? HardBox(half, taper) : SoftBox(half, MathF.Min(soft, MathF.Min(half.X, MathF.Min(half.Y, half.Z)) * 0.95f), taper);

    static Solid HardBox(Vector3 half, Vector2 taper)
    {
        var solid = new Solid();
        for (int corner = 0; corner < 8; corner++)
        {
            var at = Signs(corner) * half;
            bool top = (corner & 2) != 0;
            solid.Add(top ? at * new Vector3(taper.X, 1, taper.Y) : at, top ? 0 : 1);
        }
        // Points were added in corner order, so corner numbers serve as point indices. Each side
        // runs anticlockwise seen from outside.
        foreach (var (a, b, c, d) in ((int, int, int, int)[])[(0, 4, 6, 2), (1, 3, 7, 5), (0, 1, 5, 4), (2, 6, 7, 3), (0, 2, 3, 1), (4, 5, 7, 6)])
            solid.Quad(a, b, c, d);
        return solid;
    }

    // Each corner is a small triangle, each edge a narrow side.
    static Solid SoftBox(Vector3 half, float soft, Vector2 taper)
    {
        var solid = new Solid();
        int[,] corners = new int[8, 3];
        for (int corner = 0; corner < 8; corner++)
            for (int axis = 0; axis < 3; axis++)
            {
                // The point keeps its full distance on this axis and moves inwards on the other
                // two.
                var inset = new Vector3(soft) { [axis] = 0 };
                var at = (half - inset) * Signs(corner);
                float up = (at.Y / half.Y + 1) / 2;
                // With half.Y 1, soft 0.1 and taper.X 0.5, a point at y 0.9 has up 0.95, so its x
                // is scaled by 0.525.
                corners[corner, axis] = solid.Add(at * new Vector3(1 + (taper.X - 1) * up, 1, 1 + (taper.Y - 1) * up), 1 - up);
            }

        for (int axis = 0; axis < 3; axis++)
        {
            int second = (axis + 1) % 3, third = (axis + 2) % 3, along = 1 << axis, u = 1 << second, v = 1 << third;
            foreach (int side in (ReadOnlySpan<int>)[0, along])
                Outwards(solid, corners[side, axis], corners[side | u, axis], corners[side | u | v, axis], corners[side | v, axis]);
            // Four edges run along this axis; each strip joins the two sides that meet there.
            foreach (int edge in (ReadOnlySpan<int>)[0, u, v, u | v])
                Outwards(solid, corners[edge, second], corners[edge | along, second], corners[edge | along, third], corners[edge, third]);
        }
        for (int corner = 0; corner < 8; corner++) Outwards(solid, corners[corner, 0], corners[corner, 1], corners[corner, 2]);
        return solid;
    }

    /// <summary>Corners are numbered by the signs of x (1), y (2) and z (4).</summary>
    static Vector3 Signs(int corner) => new((corner & 1) * 2 - 1, (corner >> 1 & 1) * 2 - 1, (corner >> 2 & 1) * 2 - 1);

    /// <summary>Adds a side of three or four corners that looks away from the middle.</summary>
    static void Outwards(Solid solid, params int[] side)
    {
        Vector3 a = solid.Points[side[0]], b = solid.Points[side[1]], c = solid.Points[side[2]];
        // The box surrounds the origin, so the sum of three corners points outwards; a normal
        // against it means the order must be reversed.
        if (Vector3.Dot(Vector3.Cross(b - a, c - a), a + b + c) < 0) Array.Reverse(side);
        if (side.Length == 3) solid.Faces.Add((side[0], side[1], side[2]));
        else solid.Quad(side[0], side[1], side[2], side[3]);
    }
}
