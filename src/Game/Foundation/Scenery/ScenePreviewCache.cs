namespace Fablemarch.Game;

/// <summary>
/// Caches the pictures of all scene previews, and assigns the few locations, far away from the visible world, at which
/// the scenes are built.
/// </summary>
public sealed class ScenePreviewCache : Component
{
    // Longest side of a picture in pixels. Larger ones don't fit on a page of the atlas.
    const float LongestSide = 1000;

    readonly Dictionary<(string Place, Vector2 Size), StillPicture> album = [];
    readonly bool[] taken = new bool[4];

    public static ScenePreviewCache Of(Loop loop) => loop.Scenes.Persistent.GetOrAdd<ScenePreviewCache>();

    /// <summary>
    /// World position of a location for scene previews, far from the visible world, the other locations and the
    /// portraits. Farther away, coordinates would be too coarse for layers as thin as those of a face.
    /// </summary>
    public static Vector3 At(int seat) => new(seat * 300, 0, -900);

    /// <summary>
    /// Render layer of a location. Each location has its own, so that its light doesn't affect the others.
    /// </summary>
    public static int Layer(Loop loop, int seat) => loop.Layers.Add(loop.StringCache.Get($"vista_{seat}"));

    /// <summary>Creates a live picture that is sharp at this size.</summary>
    /// <param name="size">Size in units of the interface.</param>
    public LivePicture NewLive(Vector2 size)
    {
        var pixels = size * Density;
        return new LivePicture((int)pixels.X, (int)pixels.Y);
    }

    /// <summary>Picture of a scene preview in the given size. It is created on first use and then reused.</summary>
    public StillPicture Still(string place, Vector2 size) =>
        album.TryGetValue((place, size), out var known) ? known : album[(place, size)] = NewStill(size);

    public bool IsPainted(string place, Vector2 size) => album.GetValueOrDefault((place, size)) is { Drawn: true };

    public StillPicture NewStill(Vector2 size)
    {
        float density = MathF.Min(Density, LongestSide / MathF.Max(size.X, size.Y));
        return Interface.Get(Loop).PictureAtlas.NewStill((int)(size.X * density), (int)(size.Y * density), density);
    }

    /// <summary>Reserves a location for building a scene preview and returns its number; -1 if none is free.</summary>
    public int Take()
    {
        int seat = Array.IndexOf(taken, false);
        if (seat >= 0) taken[seat] = true;
        return seat;
    }

    public void Free(int seat) => taken[seat] = false;

    float Density => Math.Clamp(Interface.Get(Loop).Density, 1, 2);
}
