namespace Fablemarch.Engine;

static partial class Shapes
{
    /// <summary>A round or flat rope through points (x, y, z) with a radius each: horns, locks, tails, feathers, ribbons, snakes.</summary>
    /// <param name="dome">Round shoulders instead of sawn-off ones.</param>
    public static Solid Tube(IReadOnlyList<Vector3> path, IReadOnlyList<float> radius, int around, int smooth, float flat, Vector3 side, bool loop = false,
        bool dome = false)
    {
        int count = loop ? path.Count * smooth : (path.Count - 1) * smooth + 1;
        var rings = new List<Vector3[]>();
        var across = side;
        for (int i = 0; i < count; i++)
        {
            float at = i / (float)smooth;
            var middle = Curve(path, at, loop);
            var ahead = Vector3.Normalize(Curve(path, at + 0.05f, loop) - Curve(path, at - 0.05f, loop));
            across = Upright(across, ahead); // From ring to ring it turns as little as it can.
            var up = Vector3.Cross(ahead, across);
            float wide = Radius(radius, at, loop);
            rings.Add(Round(around, angle => middle + across * (wide * MathF.Cos(angle)) + up * (wide * flat * MathF.Sin(angle))));
        }
        if (dome)
        {
            var (first, last) = (Shoulder(rings[0], Curve(path, 0.3f), radius[0]), Shoulder(rings[^1], Curve(path, path.Count - 1.3f), radius[^1]));
            rings.Insert(0, first);
            rings.Add(last);
        }
        var solid = new Solid();
        solid.Rings(rings, loop: loop);
        return solid;
    }

    /// <summary>The direction nearest to a given one that stands upright on the way ahead.</summary>
    static Vector3 Upright(Vector3 wanted, Vector3 ahead)
    {
        wanted -= ahead * Vector3.Dot(wanted, ahead);
        if (wanted.LengthSquared() < 1e-6f) wanted = Vector3.Cross(ahead, MathF.Abs(ahead.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX);
        return Vector3.Normalize(wanted);
    }

    static float Radius(IReadOnlyList<float> radius, float at, bool loop)
    {
        int point = Math.Min((int)at, radius.Count - 1), next = loop ? (point + 1) % radius.Count : Math.Min(point + 1, radius.Count - 1);
        return MathF.Max(0.002f, float.Lerp(radius[point], radius[next], at - (int)at));
    }

    static Vector3[] Shoulder(Vector3[] ring, Vector3 next, float radius)
    {
        var middle = ring.Aggregate(Vector3.Zero, (a, b) => a + b) / ring.Length;
        var away = Vector3.Normalize(middle - next) * radius * 0.6f;
        return [.. ring.Select(point => middle + (point - middle) * 0.62f + away)];
    }
}
