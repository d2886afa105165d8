namespace Fablemarch.Engine;

/// <summary>What is needed to lay out, draw and touch an object of the interface. Its widgets register here while they are shown.</summary>
sealed class VisualNode : Component
{
    internal readonly List<Visual> Visuals = [];
    internal Canvas? Canvas;
    internal FitToContent? FitToContent;
    internal Group? Group;
    internal Layout? Layout;
    internal Mask? Mask;

    /// <summary>Offset of the object and all below it, only in the picture: animations and pressed buttons don't disturb a layout.</summary>
    internal Vector2 VisualOffset;

    /// <summary>Further offset while a finger presses it.</summary>
    internal Vector2 Sunk;

    /// <summary>Offset of what is below the object, but not of the object itself.</summary>
    internal Vector2 Inner;
}
