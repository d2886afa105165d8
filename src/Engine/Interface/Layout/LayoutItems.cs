namespace Fablemarch.Engine;

/// <summary>
/// The children that a layout arranges: active ones with a rectangle. Each is anchored to the upper left corner, so
/// that its size doesn't depend on the layout's.
/// </summary>
struct LayoutItems(SceneObject.ChildList list)
{
    int next;

    public Rect Current { get; private set; } = null!;

    public readonly LayoutItems GetEnumerator() => this;

    public bool MoveNext()
    {
        while (next < list.Count)
        {
            var child = list[next++];
            if (!child.Active || child.Get<Rect>() is not { } rect) continue;
            AnchorUpperLeft(rect);
            child.Get<VisualNode>()?.FitToContent.OrNull()?.Apply();
            Current = rect;
            return true;
        }
        return false;
    }

    static void AnchorUpperLeft(Rect rect)
    {
        var corner = Vector2.UnitY;
        if (rect.AnchorMin == corner && rect.AnchorMax == corner) return;
        var size = rect.Size;
        rect.AnchorMin = corner;
        rect.AnchorMax = corner;
        rect.Extra = size;
    }
}
