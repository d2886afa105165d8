namespace Fablemarch.Engine;

/// <summary>
/// Shape on the ground: a rectangle with rounded corners, at any position and angle. A circle is one with size 0 and a
/// wall is one without depth, so the same formulas serve all.
/// </summary>
public readonly struct Footprint
{
    readonly Vector2 centre, along, half;
    readonly float radius;

    /// <param name="centre">Centre on the ground: x and z of the world.</param>
    /// <param name="along">Direction of its first side, of length 1.</param>
    /// <param name="half">Half the length of both sides, without the rounding.</param>
    /// <param name="radius">How far the rounding reaches beyond the sides.</param>
    public Footprint(Vector2 centre, Vector2 along, Vector2 half, float radius)
    {
        this.centre = centre;
        this.along = along;
        this.half = half;
        this.radius = radius;
    }

    public static Footprint Circle(Vector2 centre, float radius) => new(centre, Vector2.UnitX, Vector2.Zero, radius);

    public Vector2 Centre => centre;

    /// <summary>Radius of the smallest circle that contains the shape.</summary>
    public float Around => half.Length() + radius;

    /// <summary>Radius of the largest circle inside the shape.</summary>
    internal float Within => MathF.Min(half.X, half.Y) + radius;

    /// <summary>Half the width and depth of the box around it whose sides are parallel to x and z.</summary>
    public Vector2 Extent
    {
        get
        {
            var a = Vector2.Abs(along);
            float width = a.X * half.X + a.Y * half.Y, depth = a.Y * half.X + a.X * half.Y;
            return new Vector2(width + radius, depth + radius);
        }
    }

    public Footprint Grown(float by) => new(centre, along, half, radius + by);

    /// <summary>Distance of a point from the shape's edge; 0 inside.</summary>
    public float Distance(Vector2 point) => MathF.Max(0, GetPartOutside(ToLocal(point)).Length() - radius);

    /// <summary>The point of the shape that is nearest to a given one.</summary>
    public Vector2 Closest(Vector2 point)
    {
        var local = ToLocal(point);
        var away = GetPartOutside(local);
        float length = away.Length();
        return length <= radius ? point : ToWorld(local - away + away * (radius / length));
    }

    /// <summary>
    /// Shortest vector that moves an overlapping circle out of the shape; zero if they don't overlap. The circle has
    /// its centre at the point, and width is its radius.
    /// </summary>
    public Vector2 PushOut(Vector2 point, float width)
    {
        float reach = radius + width;
        var local = ToLocal(point);
        var away = GetPartOutside(local);
        float squared = away.LengthSquared();
        if (squared >= reach * reach && squared > 0) return Vector2.Zero;
        if (squared > 0) return RotateToWorld(away * (reach / MathF.Sqrt(squared) - 1));

        // Deep inside, the way to the nearest side is the shortest. At the very centre of a circle all ways are equal,
        // and this always takes the same one.
        var left = half - Vector2.Abs(local);
        var way = left.X <= left.Y
            ? new Vector2(MathF.CopySign(left.X + reach, local.X), 0)
            : new Vector2(0, MathF.CopySign(left.Y + reach, local.Y));
        return RotateToWorld(way);
    }

    public bool Touches(in Footprint other)
    {
        float reach = radius + other.radius;
        if (half == Vector2.Zero) return other.GetPartOutside(other.ToLocal(centre)).LengthSquared() <= reach * reach;
        if (other.half == Vector2.Zero) return GetPartOutside(ToLocal(other.centre)).LengthSquared() <= reach * reach;
        return Overlaps(other) || MathF.Min(CornerGap(other), other.CornerGap(this)) <= reach;
    }

    /// <summary>
    /// Distance that a circle can move in a direction of length 1 before it touches the shape: 0 if it touches already,
    /// null if it doesn't within the given length. Width is the circle's radius.
    /// </summary>
    public float? Sweep(Vector2 from, Vector2 direction, float length, float width)
    {
        float reach = radius + width;
        if (PassesBy(from, direction, length, width)) return null;
        var start = ToLocal(from);
        if (GetPartOutside(start).LengthSquared() <= reach * reach) return 0;

        // The rounded rectangle consists of two crossed rectangles and a circle at each corner. The first of them that
        // is hit counts.
        var way = new Vector2(Vector2.Dot(direction, along), Vector2.Dot(direction, Across));
        float wide = EnterBox(start, way, half + new Vector2(reach, 0));
        float deep = EnterBox(start, way, half + new Vector2(0, reach));
        float first = MathF.Min(wide, deep);
        for (int corner = 0; corner < 4; corner++)
            first = MathF.Min(first, EnterCircle(start - half * Signs(corner), way, reach));
        return first <= length ? first : null;
    }

    /// <summary>
    /// Quick test whether a moving circle certainly misses the shape. Width is the circle's radius. PERF: most do miss,
    /// so that the exact test is rarely needed.
    /// </summary>
    bool PassesBy(Vector2 from, Vector2 direction, float length, float width)
    {
        const float Tolerance = 0.01f; // Metres. Tolerance for rounding errors.
        float most = half.X + half.Y + radius + width + Tolerance;
        var away = centre - from;
        float nearest = MathF.Max(0, MathF.Min(length, Vector2.Dot(away, direction)));
        return (away - direction * nearest).LengthSquared() > most * most;
    }

    /// <summary>
    /// Returns one of the eight corners of an octagon around the shape, at the distance beyond from it. Paths lead
    /// along these corners.
    /// </summary>
    internal Vector2 Corner(int index, float beyond)
    {
        const float Bevel = 0.41421356f; // Tangent of 22.5 degrees: with it the slanted sides just clear the rounding.
        float reach = radius + beyond;
        var corner = half + ((index & 4) == 0 ? new Vector2(reach, reach * Bevel) : new Vector2(reach * Bevel, reach));
        return ToWorld(corner * Signs(index));
    }

    Vector2 Across => new(-along.Y, along.X);

    static Vector2 Signs(int corner) => new((corner & 1) == 0 ? 1 : -1, (corner & 2) == 0 ? 1 : -1);

    Vector2 ToLocal(Vector2 point)
    {
        var away = point - centre;
        return new Vector2(Vector2.Dot(away, along), Vector2.Dot(away, Across));
    }

    Vector2 RotateToWorld(Vector2 local) => along * local.X + Across * local.Y;

    Vector2 ToWorld(Vector2 local) => centre + RotateToWorld(local);

    Vector2 GetPartOutside(Vector2 local) => local - Vector2.Clamp(local, -half, half);

    // Two rectangles overlap unless a side of one of them separates them.
    bool Overlaps(in Footprint other) => !IsSeparatedFrom(other) && !other.IsSeparatedFrom(this);

    bool IsSeparatedFrom(in Footprint other)
    {
        var gap = Vector2.Abs(ToLocal(other.centre));
        var turn = Vector2.Abs(new Vector2(Vector2.Dot(other.along, along), Vector2.Dot(other.along, Across)));
        float width = half.X + turn.X * other.half.X + turn.Y * other.half.Y;
        float depth = half.Y + turn.Y * other.half.X + turn.X * other.half.Y;
        return gap.X > width || gap.Y > depth;
    }

    /// <summary>Distance between the corners of another shape and this one.</summary>
    float CornerGap(in Footprint other)
    {
        float gap = float.MaxValue;
        for (int i = 0; i < 4; i++)
            gap = MathF.Min(gap, GetPartOutside(ToLocal(other.ToWorld(other.half * Signs(i)))).Length());
        return gap;
    }

    /// <summary>Distance after which a ray enters a box.</summary>
    static float EnterBox(Vector2 start, Vector2 way, Vector2 half)
    {
        float enter = 0, leave = float.MaxValue;
        for (int axis = 0; axis < 2; axis++)
        {
            if (way[axis] == 0)
            {
                if (MathF.Abs(start[axis]) > half[axis]) return float.MaxValue;
                continue;
            }
            float near = (-MathF.CopySign(half[axis], way[axis]) - start[axis]) / way[axis];
            float far = (MathF.CopySign(half[axis], way[axis]) - start[axis]) / way[axis];
            enter = MathF.Max(enter, near);
            leave = MathF.Min(leave, far);
        }
        return enter <= leave ? enter : float.MaxValue;
    }

    /// <summary>Distance after which a ray enters a circle.</summary>
    static float EnterCircle(Vector2 start, Vector2 way, float radius)
    {
        float along = Vector2.Dot(start, way);
        float left = along * along - start.LengthSquared() + radius * radius;
        return along < 0 && left >= 0 ? -along - MathF.Sqrt(left) : float.MaxValue;
    }
}
