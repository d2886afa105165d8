namespace Fablemarch.Engine;

public static class RectExtensions
{
    /// <summary>The rectangle in its own space, where the pivot is at (0, 0).</summary>
    public static Box LocalBox(this Rect rect) => Box.Round(rect.Size, rect.Pivot);

    /// <summary>Area of the rectangle on the screen, in interface units.</summary>
    public static Box ScreenBox(this Rect rect) => rect.LocalBox().Through(VisualTree.Flat(rect.Transform));

    /// <summary>
    /// Anchors a rectangle to one point of its parent, such as the top left corner, and sets its pivot to the same
    /// point of the rectangle itself.
    /// </summary>
    public static void AnchorTo(this Rect rect, Anchor spot, Vector2 offset, Vector2 size)
    {
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = spot.ToFraction();
        (rect.Extra, rect.Offset) = (size, offset);
    }

    /// <summary>
    /// The component at the end of a path of names, as in <c>Object.Get&lt;Label&gt;("Panel/Price")</c>. Null if there
    /// is none.
    /// </summary>
    public static T? Get<T>(this SceneObject from, string path) where T : class => from.Find(path)?.Get<T>();

    /// <summary>A component at a path below an object. Throws if the template lacks it.</summary>
    public static T Part<T>(this SceneObject from, string path) where T : class =>
        from.Get<T>(path)
        ?? throw new InvalidOperationException(
            $"'{from.Name}' needs a {typeof(T).Name} at '{path}': its template lacks it.");

    /// <summary>An object at a path below another. Throws if the template lacks it.</summary>
    public static SceneObject Part(this SceneObject from, string path) =>
        from.Find(path)
        ?? throw new InvalidOperationException($"'{from.Name}' needs an object at '{path}': its template lacks it.");
}
