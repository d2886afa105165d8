namespace Fablemarch.Game;

/// <summary>The pictures of all places that were seen, and the room behind the world where a few at a time are set up.</summary>
public sealed class ScenePreviewCache : Component
{
    const float Largest = 1000; // In pixels: what a page has room for.

    readonly Dictionary<(string Place, Vector2 Size), StillPicture> album = [];
    readonly bool[] taken = new bool[4];

    public static ScenePreviewCache Of(Loop loop) => loop.Scenes.Persistent.GetOrAdd<ScenePreviewCache>();

    /// <summary>Far from the world, from each other, and from whoever sits for a portrait.</summary>
    public static Vector3 At(int seat) => new(seat * 400, 0, -9000);

    /// <summary>Each open place has a layer of its own, for its light.</summary>
    public static int Layer(Loop loop, int seat) => loop.Layers.Add(loop.StringCache.Get($"vista_{seat}"));

    /// <param name="size">In units of the interface.</param>
    public LivePicture NewLive(Vector2 size)
    {
        var pixels = size * Density;
        return new LivePicture((int)pixels.X, (int)pixels.Y);
    }

    /// <summary>The picture of a place, also one that was painted before.</summary>
    public StillPicture Still(string place, Vector2 size) => album.TryGetValue((place, size), out var known) ? known : album[(place, size)] = NewStill(size);

    public bool IsPainted(string place, Vector2 size) => album.GetValueOrDefault((place, size)) is { Drawn: true };

    public StillPicture NewStill(Vector2 size)
    {
        float density = MathF.Min(Density, Largest / MathF.Max(size.X, size.Y));
        return Interface.Get(Loop).PictureAtlas.NewStill((int)(size.X * density), (int)(size.Y * density), density);
    }

    /// <summary>A free seat, or -1.</summary>
    public int Take()
    {
        int seat = Array.IndexOf(taken, false);
        if (seat >= 0) taken[seat] = true;
        return seat;
    }

    public void Free(int seat) => taken[seat] = false;

    float Density => Math.Clamp(Interface.Get(Loop).Density, 1, 2);
}
