namespace Fablemarch.Engine;

/// <summary>Base class of row and column: arranges children side by side or below each other.</summary>
public abstract class LinearLayout : Layout
{
    readonly bool down;

    private protected LinearLayout(bool down) => this.down = down;

    /// <summary>Whether all children get the full height of the row, or the full width of the column.</summary>
    public bool Stretch { get; set; }

    /// <summary>Whether all children get an equal share of the row's or column's length.</summary>
    public bool Even { get; set; }

    private protected override Vector2 Extent(Vector2 room)
    {
        int count = 0;
        foreach (var _ in Items) count++;
        float length = (down ? Gap.Y : Gap.X) * Math.Max(0, count - 1), breadth = 0;
        float share = ((down ? room.Y : room.X) - length) / Math.Max(1, count);
        foreach (var child in Items)
        {
            var size = child.Extra;
            if (Stretch) size = down ? size with { X = room.X } : size with { Y = room.Y };
            if (Even) size = down ? size with { Y = share } : size with { X = share };
            if (size != child.Extra) child.Extra = size;
            length += down ? size.Y : size.X;
            breadth = MathF.Max(breadth, down ? size.X : size.Y);
        }
        return down ? new(breadth, length) : new(length, breadth);
    }

    private protected override void Put(Vector2 corner, Vector2 extent, Vector2 room)
    {
        var share = Align.ToFraction();
        foreach (var child in Items)
        {
            var size = child.Extra;
            var shift = down
                ? new Vector2((extent.X - size.X) * share.X, 0)
                : new Vector2(0, (size.Y - extent.Y) * (1 - share.Y));
            Set(child, corner + shift);
            corner += down ? new(0, -size.Y - Gap.Y) : new Vector2(size.X + Gap.X, 0);
        }
    }
}
