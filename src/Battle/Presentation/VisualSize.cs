namespace Fablemarch.Battle;

/// <summary>
/// Visible size of a unit, in units of length: half width (Girth) and height. Only for drawing: the battle's rules must
/// not use it, because it is only estimated without a window.
/// </summary>
/// <param name="Girth">Distance from the middle to the side.</param>
/// <param name="Height">Height with the hat.</param>
public readonly record struct VisualSize(float Girth, float Height)
{
    static Vector2 Usual => new(0.6f, 1.9f);

    public static VisualSize Of(SceneObject unit)
    {
        if (unit.Get<Figure>() is not { Model: { } model } figure) return new(Usual.X, Usual.Y);
        // PERF: without a window, no meshes are built.
        var body = (unit.Loop.View.HasWindow ? model.Body : Usual) * figure.Size * unit.Transform.LocalScale.Y;
        return new(body.X, body.Y);
    }

    /// <summary>
    /// Returns how far a unit that looks at the player reaches to the left and to the right of the picture at the end
    /// of a clip, with everything that it wears and holds.
    /// </summary>
    /// <param name="turn">Degrees by which the unit is turned from the player to the right.</param>
    public static (float Left, float Right) ReachOf(SceneObject unit, string clip = "idle", float turn = 0)
    {
        if (!unit.Loop.View.HasWindow || unit.Get<Figure>() is not { Model: { } model } figure)
            return (Usual.X, Usual.X);
        var reach = model.MeasureReach(clip, turn * (MathF.PI / 180)) * figure.Size * unit.Transform.LocalScale.Y;
        return (reach.X, reach.Y);
    }

    /// <summary>
    /// Returns how far a standing unit reaches to any side, with everything that it wears and holds, whatever its
    /// direction is.
    /// </summary>
    public static float FarthestReachOf(SceneObject unit)
    {
        var (left, right) = ReachOf(unit);
        var (back, front) = ReachOf(unit, turn: 90);
        return MathF.Max(MathF.Max(left, right), MathF.Max(back, front));
    }
}
