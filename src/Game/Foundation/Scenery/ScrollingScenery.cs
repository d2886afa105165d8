namespace Fablemarch.Game;

/// <summary>
/// Moves a scenery object past the camera endlessly. When it leaves at one side, it comes back at the other.
/// </summary>
public sealed class ScrollingScenery : Component
{
    /// <summary>Speed in world units per second, to the right; negative to the left.</summary>
    public float Speed { get; set; } = -1;

    /// <summary>Distance from the centre at which the object jumps to the other side.</summary>
    public float Half { get; set; } = 14;

    protected override void OnFrame()
    {
        var at = Transform.LocalPosition;
        at.X += Speed * Clock.Delta;
        if (MathF.Abs(at.X) > Half) at.X -= MathF.CopySign(Half * 2, at.X);
        Transform.LocalPosition = at;
    }
}
