namespace Fablemarch.Engine;

/// <summary>A component of the interface: it has a rectangle, and can have the picture drawn anew.</summary>
public abstract class Widget : Component
{
    /// <summary>Its rectangle. An object that was given no place fills the one above it.</summary>
    public Rect Rect => Object.Get<Rect>() ?? RectShorthand.Fill(Object);

    protected Interface Interface => Interface.Get(Loop);

    internal VisualNode Node => Object.GetOrAdd<VisualNode>();

    /// <summary>Call it when something changes that is seen, apart from places: these are noticed by themselves.</summary>
    protected void Redraw()
    {
        if (Running) Interface.NeedsRedraw = true;
    }
}
