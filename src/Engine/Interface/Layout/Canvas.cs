namespace Fablemarch.Engine;

/// <summary>
/// Root of a screen or of a layer in it. A canvas with a higher Order is drawn in front of the others; if the order is
/// equal, the newer canvas is in front. A canvas inside another one is a separate layer.
/// </summary>
public sealed class Canvas : Widget
{
    public int Order { get; set { field = value; Redraw(); } }

    /// <summary>Whether the canvas is drawn and receives touches. Canvases inside it aren't affected.</summary>
    public bool Seen { get; set; } = true;

    protected override void OnShow()
    {
        Node.Canvas = this;
        Interface.Show(this);
    }

    protected override void OnHide()
    {
        Node.Canvas = null;
        Interface.Hide(this);
    }

    /// <summary>Resizes the canvas to the screen, unless it is inside another rectangle.</summary>
    internal void Cover(Vector2 screen)
    {
        if (Object.Parent.OrNull()?.Get<Rect>() != null) return;
        Rect.AnchorMin = Vector2.Zero;
        Rect.AnchorMax = Vector2.One;
        Rect.Pivot = new(0.5f);
        (Rect.Extra, Rect.Offset) = (screen, screen / 2);
    }
}
