namespace Fablemarch.Engine;

/// <summary>
/// Rectangle of an interface object, placed relative to its parent rectangle by two anchors: (0, 0) is the parent's
/// lower left corner, (1, 1) its upper right one. When the parent changes, Offset and Extra stay the same. The object's
/// position is the pivot.
/// </summary>
public sealed class Rect : Component
{
    /// <summary>Size and pivot of the parent rectangle.</summary>
    internal readonly record struct ParentSpace(Vector2 Size, Vector2 Pivot);

    public Vector2 AnchorMin { get; set => SetAnchorPoint(ref field, value); } = new(0.5f);

    public Vector2 AnchorMax { get; set => SetAnchorPoint(ref field, value); } = new(0.5f);

    /// <summary>
    /// The point of the rectangle, from (0, 0) to (1, 1), that stays where it is when the size changes.
    /// </summary>
    public Vector2 Pivot { get; set => SetAnchorPoint(ref field, value); } = new(0.5f);

    /// <summary>
    /// Vector from the anchor to the pivot. If the two anchors differ, it starts at the point between them that
    /// corresponds to the pivot: halfway for a pivot in the centre.
    /// </summary>
    public Vector2 Offset
    {
        get => Place - GetAnchorOffset(Above);
        set => Place = GetAnchorOffset(Above) + value;
    }

    /// <summary>
    /// Size in addition to the distance between the anchors. If both anchors are the same point, this is the whole
    /// size.
    /// </summary>
    public Vector2 Extra
    {
        get;
        set
        {
            var before = Inside;
            field = value;
            ResizeChildren(before);
        }
    }

    [NotCopied]
    public Vector2 Size
    {
        // PERF: most rectangles need not ask those above.
        get => AnchorMax == AnchorMin ? Extra : (AnchorMax - AnchorMin) * Above.Size + Extra;
        set => Extra += value - Size;
    }

    internal ParentSpace Inside => new(Size, Pivot);

    ParentSpace Above => Object.Parent.OrNull()?.Get<Rect>()?.Inside ?? default;

    Vector2 Place
    {
        get => new(Transform.LocalPosition.X, Transform.LocalPosition.Y);
        set => Transform.LocalPosition = new Vector3(value, Transform.LocalPosition.Z);
    }

    /// <summary>Updates position and size after the parent rectangle has changed or was replaced.</summary>
    internal void Follow(ParentSpace before)
    {
        var offset = Place - GetAnchorOffset(before);
        var inside = new ParentSpace((AnchorMax - AnchorMin) * before.Size + Extra, Pivot);
        Offset = offset;
        ResizeChildren(inside);
    }

    Vector2 GetAnchorOffset(ParentSpace space) =>
        (AnchorMin + (AnchorMax - AnchorMin) * Pivot - space.Pivot) * space.Size;

    void SetAnchorPoint(ref Vector2 point, Vector2 value)
    {
        if (ReferenceEquals(Object, null)) return; // The constructor sets the first values.
        var (offset, before) = (Offset, Inside);
        point = value;
        Offset = offset;
        ResizeChildren(before);
    }

    void ResizeChildren(ParentSpace before)
    {
        if (before == Inside) return;
        foreach (var child in Object.Children) child.Get<Rect>()?.Follow(before);
    }
}
