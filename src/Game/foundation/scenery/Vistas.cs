namespace Fablemarch.Game;

/// <summary>Paints views of places one after the other and keeps each, so that a place is only set up once.</summary>
public sealed class Vistas : Component
{
    const string Layer = "vista";
    const int Most = 1000; // Pixels each way: there is no more room for a still picture.

    readonly Dictionary<(string Place, Vector2 Size), StillPicture> album = [];
    readonly Queue<(string Place, StillPicture Picture)> waiting = [];
    SceneObject? place;
    StillPicture? wanted;

    public static Vistas Of(Loop loop) => loop.Scenes.Kept.GetOrAdd<Vistas>();

    /// <summary>The view of a place; it is empty until its turn has come.</summary>
    /// <param name="size">In units of the interface.</param>
    public Sprite Still(string template, Vector2 size)
    {
        if (album.TryGetValue((template, size), out var known)) return known.Sprite;
        float density = MathF.Min(Math.Clamp(Interface.Of(Loop).Density, 1, 2), Most / MathF.Max(size.X, size.Y));
        var picture = Interface.Of(Loop).Pages.NewStill((int)(size.X * density), (int)(size.Y * density), density);
        waiting.Enqueue((template, picture));
        return (album[(template, size)] = picture).Sprite;
    }

    protected override void OnLate()
    {
        if (!Loop.View.Watched || Clock.Frame < 2) return; // The player's first picture does not wait for it.
        if (wanted is { Drawn: false }) return;
        if (place != null) place.Destroy();
        (place, wanted) = (null, null);
        if (waiting.TryDequeue(out var next)) SetUp(next.Place, next.Picture);
    }

    void SetUp(string template, StillPicture picture)
    {
        place = (Loop.Assets.Load<SceneObject>(template) ?? throw new ArgumentException($"There is no place '{template}'.", nameof(template))).Copy(Object);
        place.Transform.Position = new(0, 0, -9000); // Far from the world, and from whoever sits for a portrait.
        place.SetLayerBelow(Loop.Layers.Add(Layer));
        var camera = place.GetBelow<Camera>(hiddenToo: true) ?? throw new ArgumentException($"Nobody looks at '{template}': it needs a camera.", nameof(template));
        (camera.Layers, camera.Picture) = (Loop.Layers.Mask(Layer), picture);
        wanted = picture;
        place.Active = true;
    }
}
