namespace Fablemarch.Engine;

/// <summary>
/// Temporary change of a figure's drawn posture, on top of its clips. It doesn't affect the object's position or the
/// clips' times and events.
/// </summary>
public readonly struct PoseOffset
{
    /// <summary>Distance in the world by which the figure is drawn away from its object's position.</summary>
    public Vector3 Shift { get; init; }

    /// <summary>
    /// Direction on the ground (x, z) in which the whole figure leans; the vector's length is the angle in radians. The
    /// feet don't move.
    /// </summary>
    public Vector2 Lean { get; init; }

    /// <summary>Share by which it is stretched upwards and made thinner; below 0 it is flattened.</summary>
    public float Stretch { get; init; }

    /// <summary>Degrees by which back and head are bent forward.</summary>
    public float Bend { get; init; }

    /// <summary>Degrees by which chest and head are turned to the figure's left.</summary>
    public float Turn { get; init; }

    /// <summary>
    /// Seconds by which the drawn pose lags behind the clips. It freezes the figure for a moment when a blow lands.
    /// Below 0, the pose is ahead of the clips.
    /// </summary>
    public float Late { get; init; }

    /// <summary>
    /// Direction on the ground (x, z) in which the legs run while a clip with steps plays; the vector's length is a
    /// factor for the length of the steps. Zero for the steps of the clip, in the figure's own direction.
    /// </summary>
    public Vector2 Steps { get; init; }

    internal bool IsNone =>
        Shift == Vector3.Zero && Lean == Vector2.Zero && Stretch == 0 && Bend == 0 && Turn == 0 && Late == 0;

    /// <summary>Combines the offset with a figure's world matrix.</summary>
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
