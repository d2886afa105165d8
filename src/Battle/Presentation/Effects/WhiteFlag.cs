namespace Fablemarch.Battle;

/// <summary>
/// White flag behind a defeated boss that sits or lies on the battlefield while the fight goes on, or behind the last
/// enemy of a round. Is a child of this unit, and folds up or burns away with it.
/// </summary>
public sealed class WhiteFlag : Component
{
    /// <summary>Height of the figure's pole.</summary>
    const float PoleHeight = 2.5f;

    float shown; // Seconds since it has appeared.
    float height; // Height of the pole's top above the ground.
    float scale; // Of the unit before it folds up.

    /// <summary>Lets a defeated unit show a white flag.</summary>
    public static void Raise(SceneObject unit)
    {
        if (unit.Loop.View.HasWindow) Resources.Load<SceneObject>("white_flag")?.Copy(unit);
    }

    // The first picture may be drawn before the flag has its place.
    protected override void OnShow() => Object.Get<Figure>()?.Opacity = 0;

    protected override void OnLate()
    {
        const float Rising = 0.5f; // Seconds in which the flag comes up from behind the unit.
        const float AboveUnit = 0.7f; // Height of the pole above the unit and everything that it wears.
        const float Sway = 0.09f, SwaysPerSecond = 0.7f; // Angle in radians to each side.
        var unit = Object.Parent;
        if (unit == null || unit.Get<Figure>() is not { } body) return;
        var feet = LastBlow.FindDrawnPlace(unit);
        if (shown == 0) (height, scale) = (body.MeasurePose().High.Y - feet.Y + AboveUnit, unit.Transform.LocalScale.Y);
        shown += Clock.Delta;
        float girth = VisualSize.Of(unit).Girth * VisibleUnit.Solid;
        float rise = Ease.Soft.At(MathF.Min(1, shown / Rising));
        // Behind the body, so that the pole seems to stand in its hand or in the ground.
        Transform.Position = feet + new Vector3(girth / 2, height * (rise - 1), girth / 2);
        Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ,
            Sway * MathF.Sin(shown * SwaysPerSecond * MathF.Tau)) * Angles.Yaw(180);
        if (Object.Get<Figure>() is not { } flag) return;
        (flag.Size, flag.Opacity) = (height / PoleHeight / scale, body.Opacity);
        if (body.Material is { Burn: > 0 } burning)
            flag.Material = flag.Material with { Burn = burning.Burn, Glow = burning.Glow };
    }
}
