namespace Fablemarch.Engine;

public static class RectExtensions
{
    /// <summary>The rectangle as its own children and pictures see it: the pivot is at 0, 0.</summary>
    public static Box LocalBox(this Rect rect) => Box.Round(rect.Size, rect.Pivot);

    /// <summary>Where it is on the screen.</summary>
    public static Box ScreenBox(this Rect rect) => rect.LocalBox().Through(VisualTree.Flat(rect.Transform));

    /// <summary>Ties it to one spot of the rectangle above, with its pivot there too.</summary>
    public static void AnchorTo(this Rect rect, Anchor spot, Vector2 offset, Vector2 size)
    {
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = spot.ToFraction();
        (rect.Extra, rect.Offset) = (size, offset);
    }

    /// <summary>The component at the end of a path of names, as in <c>Object.Get&lt;Label&gt;("Panel/Price")</c>.</summary>
    public static T? Get<T>(this SceneObject from, string path) where T : class => from.Find(path)?.Get<T>();

    /// <summary>A component somewhere below, which the template promises to be there.</summary>
    public static T Part<T>(this SceneObject from, string path) where T : class =>
        from.Get<T>(path) ?? throw new InvalidOperationException($"'{from.Name}' needs a {typeof(T).Name} at '{path}': its template lacks it.");

    /// <summary>An object somewhere below, which the template promises to be there.</summary>
    public static SceneObject Part(this SceneObject from, string path) =>
        from.Find(path) ?? throw new InvalidOperationException($"'{from.Name}' needs an object at '{path}': its template lacks it.");
}
