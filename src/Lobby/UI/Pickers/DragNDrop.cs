namespace Fablemarch.Lobby;

/// <summary>Element that the player can drag: it moves with the pointer.</summary>
public sealed class DragNDrop : Widget, IDrag
{
    void IDrag.OnDrag(Pointer pointer)
    {
        var above = Object.Parent!.Get<Rect>()!.ScreenBox();
        var anchor = new Vector2(above.Left, above.Bottom) + Rect.AnchorMin * new Vector2(above.Width, above.Height);
        Rect.Offset = pointer.At - anchor;
    }
}
