namespace Fablemarch.Engine;

/// <summary>A screen or a layer of it. Canvases are drawn by their order, and by age where that is equal. One inside another is a layer of its own.</summary>
public sealed class Canvas : Widget
{
    public int Order { get; set { field = value; Redraw(); } }

    /// <summary>Whether it is drawn and can be touched. Canvases inside it don't depend on this.</summary>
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

    /// <summary>Makes it as large as the screen, unless it is inside another rectangle.</summary>
    internal void Cover(Vector2 screen)
    {
        if (Object.Parent.OrNull()?.Get<Rect>() != null) return;
        (Rect.AnchorMin, Rect.AnchorMax, Rect.Pivot) = (Vector2.Zero, Vector2.One, new(0.5f));
        (Rect.Extra, Rect.Offset) = (screen, screen / 2);
    }
}
