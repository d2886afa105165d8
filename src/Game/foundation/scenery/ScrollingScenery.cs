namespace Fablemarch.Game;

/// <summary>Scenery that goes by, as for somebody who walks: it leaves at one side and comes again from the other.</summary>
public sealed class ScrollingScenery : Component
{
    /// <summary>In units a second, to the right; below 0 to the left.</summary>
    public float Speed { get; set; } = -1;

    /// <summary>How far to each side it is seen.</summary>
    public float Half { get; set; } = 14;

    protected override void OnFrame()
    {
        var at = Transform.LocalPosition;
        at.X += Speed * Clock.Delta;
        if (MathF.Abs(at.X) > Half) at.X -= MathF.CopySign(Half * 2, at.X);
        Transform.LocalPosition = at;
    }
}
