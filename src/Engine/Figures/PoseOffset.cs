namespace Fablemarch.Engine;

/// <summary>How a figure bears itself for the moment, on top of what its clips do. It is only seen:
/// its object, its clips and their events go on as they are.</summary>
public readonly struct PoseOffset
{
    /// <summary>How far from its place it is shown.</summary>
    public Vector3 Shift { get; init; }

    /// <summary>Where it leans to as a whole, over the ground and in radians; its feet stay.</summary>
    public Vector2 Lean { get; init; }

    /// <summary>The share by which it is drawn out upwards and grows thinner; below 0 it is flattened.</summary>
    public float Stretch { get; init; }

    /// <summary>Degrees by which back and head are bent forward.</summary>
    public float Bend { get; init; }

    /// <summary>Seconds by which its clips are shown late: so a blow holds the picture.</summary>
    public float Late { get; init; }

    internal bool IsNone => Shift == Vector3.Zero && Lean == Vector2.Zero && Stretch == 0 && Bend == 0 && Late == 0;

    /// <summary>Of a figure that stands so in the world.</summary>
    internal Matrix4x4 Applied(Matrix4x4 stand)
    {
        var place = stand.Translation + Shift;
        stand.Translation = Vector3.Zero;
        if (Stretch != 0) stand *= Matrix4x4.CreateScale(1 - Stretch * 0.6f, 1 + Stretch, 1 - Stretch * 0.6f);
        float angle = Lean.Length();
        if (angle > 0) stand *= Matrix4x4.CreateFromAxisAngle(new Vector3(Lean.Y, 0, -Lean.X) / angle, angle);
        stand.Translation = place;
        return stand;
    }
}
