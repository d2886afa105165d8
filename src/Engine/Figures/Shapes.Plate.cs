namespace Fablemarch.Engine;

static partial class Shapes
{
    /// <summary>
    /// Solid with a flat outline and a thickness. If <paramref name="sharp"/> is set, it gets thin towards the edge, as
    /// blades, leaves and feathers do.
    /// </summary>
    public static Solid Plate(List<Vector2> outline, float thick, bool sharp, int smooth)
    {
        if (smooth > 1) outline = Smoothed(outline, smooth);
        float top = outline.Max(point => point.Y), low = outline.Min(point => point.Y);
        var middle = outline.Aggregate(Vector2.Zero, (a, b) => a + b) / outline.Count;

        var solid = new Solid();
        int count = outline.Count, edge = count * 2;
        foreach (float side in (ReadOnlySpan<float>)[0.5f, -0.5f])
            foreach (var point in outline)
            {
                var face = sharp ? middle + (point - middle) * new Vector2(0.35f, 0.93f) : point;
                solid.Add(new(face, thick * side), Along(face));
            }
        if (sharp)
            foreach (var point in outline) solid.Add(new(point, 0), Along(point));

        foreach (var (a, b, c) in Triangulate(outline))
        {
            solid.Faces.Add((a, b, c));
            solid.Faces.Add((count + a, count + c, count + b));
        }
        bool anticlockwise = Area(outline) > 0;
        for (int i = 0; i < count; i++)
        {
            int next = (i + 1) % count;
            var (a, b) = anticlockwise ? (i, next) : (next, i);
            if (!sharp)
            {
                solid.Quad(a, count + a, count + b, b);
                continue;
            }
            solid.Quad(a, edge + a, edge + b, b);
            solid.Quad(count + b, edge + b, edge + a, count + a);
        }
        return solid;

        float Along(Vector2 point) => (top - point.Y) / MathF.Max(top - low, 1e-4f);
    }

    /// <summary>Splits a polygon into anticlockwise triangles by ear clipping.</summary>
    public static List<(int, int, int)> Triangulate(List<Vector2> outline)
    {
        var left = Enumerable.Range(0, outline.Count).ToList();
        if (Area(outline) < 0) left.Reverse();
        var triangles = new List<(int, int, int)>();
        while (left.Count > 3)
        {
            // An outline that crosses itself may have no ear: any corner will do.
            int ear = Math.Max(0, Enumerable.Range(0, left.Count).FirstOrDefault(i => IsEar(outline, left, i), -1));
            var (before, at, after) = Corner(left, ear);
            triangles.Add((before, at, after));
            left.RemoveAt(ear);
        }
        triangles.Add((left[0], left[1], left[2]));
        return triangles;
    }

    /// <summary>
    /// Whether a corner of the polygon is an "ear": a triangle that can be cut off without crossing the rest of the
    /// outline.
    /// </summary>
    static bool IsEar(List<Vector2> outline, List<int> left, int place)
    {
        var (before, at, after) = Corner(left, place);
        Vector2 a = outline[before], b = outline[at], c = outline[after];
        return Turn(a, b, c) > 1e-9f && !left.Exists(point => IsInside(outline[point]));

        bool IsInside(Vector2 point)
        {
            if (point == a || point == b || point == c) return false;
            return Turn(a, b, point) >= 0 && Turn(b, c, point) >= 0 && Turn(c, a, point) >= 0;
        }
    }

    /// <summary>Returns a corner of an outline with its neighbours.</summary>
    static (int, int, int) Corner(List<int> left, int place) =>
        (left[(place + left.Count - 1) % left.Count], left[place], left[(place + 1) % left.Count]);

    /// <summary>Cross product for three points: positive if the path from a over b to c turns left.</summary>
    static float Turn(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);

    static float Area(List<Vector2> outline)
    {
        float sum = 0;
        for (int i = 0; i < outline.Count; i++)
        {
            var (a, b) = (outline[i], outline[(i + 1) % outline.Count]);
            sum += a.X * b.Y - b.X * a.Y;
        }
        return sum / 2;
    }

    /// <summary>Returns an outline with rounded corners.</summary>
    static List<Vector2> Smoothed(List<Vector2> outline, int smooth)
    {
        var corners = outline.ConvertAll(point => new Vector3(point, 0));
        return [.. Smooth(corners, smooth, loop: true).Select(point => new Vector2(point.X, point.Y))];
    }
}
