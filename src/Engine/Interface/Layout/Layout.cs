namespace Fablemarch.Engine;

/// <summary>Base class for components that arrange the visible children of a rectangle in order.</summary>
public abstract class Layout : Widget, IMeasurable
{
    /// <summary>Space left free inside: left, top, right, bottom.</summary>
    public Vector4 Padding { get; set; }

    /// <summary>Space between two children.</summary>
    public Vector2 Gap { get; set; }

    /// <summary>Side or corner at which the children are placed if there is space left.</summary>
    public Anchor Align { get; set; } = Anchor.TopLeft;

    /// <summary>
    /// Shows a list of items with one child for each. The first child is the template for the others. Children without
    /// an item are hidden and used again later.
    /// </summary>
    public void Show<T>(IReadOnlyList<T> items, Action<SceneObject, T> show)
    {
        var rows = Object.Children;
        while (rows.Count < items.Count) rows[0].Copy(Object);
        for (int i = 0; i < rows.Count; i++)
        {
            rows[i].Active = i < items.Count;
            if (i >= items.Count) continue;
            rows[i].GetOrAdd<VisualNode>().Item = items[i];
            show(rows[i], items[i]);
        }
    }

    protected override void OnShow() => Node.Layout = this;

    protected override void OnHide() => Node.Layout = null;

    /// <summary>Total size of all children without the padding.</summary>
    private protected abstract Vector2 Extent(Vector2 room);

    /// <summary>Places the children in a rectangle of the size that <see cref="Extent"/> has returned.</summary>
    /// <param name="corner">Upper left corner of that rectangle, counted from that of this object.</param>
    private protected abstract void Put(Vector2 corner, Vector2 extent, Vector2 room);

    Vector2 IMeasurable.Measure(float width)
    {
        var frame = new Vector2(Padding.X + Padding.Z, Padding.Y + Padding.W);
        return Extent(new Vector2(width, Rect.Size.Y) - frame) + frame;
    }

    internal void Arrange(Vector2 size)
    {
        var room = size - new Vector2(Padding.X + Padding.Z, Padding.Y + Padding.W);
        var extent = Extent(room);
        var free = (room - extent) * Align.ToFraction();
        Put(new Vector2(Padding.X + free.X, extent.Y + free.Y - room.Y - Padding.Y), extent, room);
    }

    private protected LayoutItems Items => new(Object.Children);

    /// <summary>
    /// Sets the position of a child's upper left corner, relative to the upper left corner of this object.
    /// </summary>
    private protected void Set(Rect child, Vector2 corner)
    {
        // PERF: writes straight to the transform, from which the rectangle reads its offset, and only if something
        // differs.
        var own = Rect;
        var at = new Vector2(-own.Pivot.X, 1 - own.Pivot.Y) * own.Size + corner
            + new Vector2(child.Pivot.X, child.Pivot.Y - 1) * child.Extra;
        var now = child.Transform.LocalPosition;
        if (at.X != now.X || at.Y != now.Y) child.Transform.LocalPosition = new(at, now.Z);
    }
}
