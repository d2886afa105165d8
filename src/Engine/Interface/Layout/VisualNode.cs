namespace Fablemarch.Engine;

/// <summary>What the walk over the interface has to know of an object. Its widgets enter themselves here for as long as they are shown.</summary>
sealed class VisualNode : Component
{
    internal readonly List<Visual> Visuals = [];
    internal Canvas? Canvas;
    internal FitToContent? FitToContent;
    internal Group? Group;
    internal Layout? Layout;
    internal Mask? Mask;

    /// <summary>Moves it with all below it for the eye alone: animations and pressed buttons never disturb a layout.</summary>
    internal Vector2 VisualOffset;

    /// <summary>How far it gives way to a finger, wherever it has been moved to.</summary>
    internal Vector2 Sunk;

    /// <summary>The same for what is below it alone.</summary>
    internal Vector2 Inner;
}
