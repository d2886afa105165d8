namespace Fablemarch.Engine;

/// <summary>A screen or a layer of it. Canvases are drawn by order, those of one order by age; one inside another is a layer of its own.</summary>
public sealed class Canvas : Widget
{
    public int Order { get; set { field = value; Redraw(); } }

    /// <summary>Off, it is neither drawn nor touched; canvases inside it are.</summary>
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

    /// <summary>A canvas that hangs in no other rectangle is as large as the screen.</summary>
    internal void Cover(Vector2 screen)
    {
        if (Object.Parent.OrNull()?.Get<Rect>() != null) return;
        (Rect.AnchorMin, Rect.AnchorMax, Rect.Pivot) = (Vector2.Zero, Vector2.One, new(0.5f));
        (Rect.Extra, Rect.Offset) = (screen, screen / 2);
    }
}
