namespace Fablemarch.Engine;

/// <summary>
/// Data of an interface object for layout, drawing and touch. The object's widgets register here while they are shown.
/// </summary>
sealed class VisualNode : Component
{
    internal readonly List<Visual> Visuals = [];
    internal Canvas? Canvas;
    internal FitToContent? FitToContent;
    internal Group? Group;
    internal Layout? Layout;
    internal Mask? Mask;
    internal Opening? Opening;
    internal SlideIn? SlideIn;

    /// <summary>
    /// Offset at which the object and its children are drawn. It doesn't affect the layout, so animations don't move
    /// neighbours.
    /// </summary>
    internal Vector2 VisualOffset;

    /// <summary>Additional offset while the object is pressed.</summary>
    internal Vector2 Sunk;

    /// <summary>
    /// Offset at which only the children are drawn, not the object itself, such as the label of a pressed button.
    /// </summary>
    internal Vector2 Inner;

    /// <summary>Item of a list that the object shows. Lists use their rows again for other items.</summary>
    internal object? Item;

    /// <summary>Item of the list row that contains an object; null if it isn't in a list.</summary>
    internal static object? ItemOf(SceneObject? shown)
    {
        for (var at = shown; at != null; at = at.Parent.OrNull())
            if (at.Get<VisualNode>()?.Item is { } item) return item;
        return null;
    }
}
