namespace Fablemarch.Engine;

/// <summary>Base of the interface's components: it has a rectangle, and can have the interface drawn anew.</summary>
public abstract class Widget : Component
{
    /// <summary>Its rectangle. An object without one gets one that fills the rectangle above.</summary>
    public Rect Rect => Object.Get<Rect>() ?? RectShorthand.Fill(Object);

    protected Interface Interface => Interface.Get(Loop);

    internal VisualNode Node => Object.GetOrAdd<VisualNode>();

    /// <summary>Call this when something visible changes, apart from positions, which are noticed by themselves.</summary>
    protected void Redraw()
    {
        if (Running) Interface.NeedsRedraw = true;
    }
}
