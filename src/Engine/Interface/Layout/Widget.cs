namespace Fablemarch.Engine;

/// <summary>
/// Base class of all interface components. It gives access to the rectangle and requests a new drawing of the
/// interface.
/// </summary>
public abstract class Widget : Component
{
    /// <summary>The object's rectangle. If it has none, one is added that fills the parent.</summary>
    public Rect Rect => Object.Get<Rect>() ?? RectShorthand.Fill(Object);

    protected Interface Interface => Interface.Get(Loop);

    internal VisualNode Node => Object.GetOrAdd<VisualNode>();

    /// <summary>
    /// Requests a new drawing. Call this when something visible has changed, except for positions, which are compared
    /// each frame.
    /// </summary>
    protected void Redraw()
    {
        if (Running) Interface.NeedsRedraw = true;
    }
}
