using System.Globalization;

namespace Fablemarch.Engine;

/// <summary>
/// The short form of a place: a spot, then size, or position and size. x and y lead from the spot to the right and up.
/// <code>
/// center 620 300            in the middle, so large
/// left 40 -90 250 72        its left edge 40 from that of the parent, 90 below the middle
/// top 0 0 * 66              as wide as the parent; "*-40" is 40 less
/// fill, fill 8, fill 10 20 30 40   all of the parent, less the margins: everywhere, or left, top, right and bottom
/// </code>
/// </summary>
static class RectShorthand
{
    public static void Apply(SceneObject target, string text)
    {
        var rect = target.Get<Rect>() ?? Fill(target);
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (parts is ["fill", ..])
        {
            float[] margins = [.. parts.Skip(1).Select(Number)];
            if (margins.Length == 1) margins = [margins[0], margins[0], margins[0], margins[0]];
            if (margins.Length is not (0 or 4)) throw new FormatException("fill takes no number, one margin or four");
            FillParent(rect);
            if (margins is not [var left, var top, var right, var bottom]) return;
            rect.Extra = -new Vector2(left + right, top + bottom);
            rect.Offset = new Vector2(left - right, bottom - top) / 2;
            return;
        }
        if (parts.Length is not (3 or 5) || !Enum.TryParse(parts[0], ignoreCase: true, out Anchor spot)
            || char.IsDigit(parts[0][0]))
        {
            throw new FormatException(
                "it should be 'fill', or a spot like center, left or topright with 2 numbers for its size, or 4 for its position and size");
        }

        var (across, wide) = Along(parts[^2], spot.ToFraction().X);
        var (up, high) = Along(parts[^1], spot.ToFraction().Y);
        rect.AnchorMin = new(across.X, up.X);
        rect.AnchorMax = new(across.Y, up.Y);
        rect.Pivot = spot.ToFraction();
        rect.Extra = new(wide, high);
        rect.Offset = parts.Length == 5 ? new(Number(parts[1]), Number(parts[2])) : Vector2.Zero;
    }

    /// <summary>
    /// Gives an object a rectangle that fills its parent. In a canvas or a template, a parent without a rectangle gets
    /// one in the same way.
    /// </summary>
    public static Rect Fill(SceneObject target)
    {
        var parent = target.Parent.OrNull();
        if (parent != null && parent.Get<Rect>() == null && NeedsRect(parent, target)) Fill(parent);
        var rect = target.Add<Rect>();
        FillParent(rect);
        return rect;
    }

    static bool NeedsRect(SceneObject parent, SceneObject child)
    {
        if (parent.GetAbove<Canvas>() != null) return true;
        // A template doesn't know yet where it will be, so its objects get one. Only an object with a canvas of its own
        // begins a screen, as in a battlefield, and needs nothing above it.
        return !parent.ActiveInScene && child.Get<Canvas>() == null;
    }

    /// <summary>Makes a rectangle as large as its parent.</summary>
    static void FillParent(Rect rect)
    {
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.Pivot = new(0.5f);
        (rect.Extra, rect.Offset) = (Vector2.Zero, Vector2.Zero);
    }

    /// <summary>Parses the size in one direction. Returns the two anchors and the size beyond their distance.</summary>
    static (Vector2 Anchors, float Extra) Along(string size, float anchor) =>
        size[0] != '*' ? (new(anchor), Number(size)) : (new(0, 1), size.Length > 1 ? Number(size[1..]) : 0);

    static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
}
