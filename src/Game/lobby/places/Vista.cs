namespace Fablemarch.Game;

/// <summary>
/// A window into a place: the image beside it shows what the camera of a template sees, <c>&lt;Vista of="templates/lobby/square/wood"/&gt;</c>.
/// It is drawn once and then costs no more than any picture; a live one moves.
/// </summary>
public sealed class Vista : Widget
{
    const float Largest = 1000; // In pixels: what a page has room for.

    SceneObject? place;
    int seat = -1;

    /// <summary>The name of a template with a stage, whoever stands there, and a camera.</summary>
    public string Of { get; set; } = "";

    public bool Live { get; set; }

    /// <summary>Furnishes the place before it is seen: which stage it is, who stands there.</summary>
    public Action<SceneObject>? Opening { get; set; }

    /// <summary>The place itself, while it is live.</summary>
    public SceneObject? Place => place.OrNull();

    protected override void OnShow() => Start(Open());

    protected override void OnHide() => Leave();

    IEnumerator<Wait> Open()
    {
        if (Of == "" || !Loop.View.Watched) yield break;
        float density = Math.Clamp(Interface.Density, 1, 2);
        if (!Live) density = MathF.Min(density, Largest / MathF.Max(Rect.Size.X, Rect.Size.Y));
        var pixels = Rect.Size * density;
        var picture = Live ? new LivePicture((int)pixels.X, (int)pixels.Y) : Interface.Pages.NewStill((int)pixels.X, (int)pixels.Y, density);
        var image = Object.GetOrAdd<Image>();
        (image.Sprite, image.Color) = (picture.Sprite, Color.None); // Until it is drawn, the frame is empty.
        while (Clock.Frame < 2) yield return Wait.Frame; // The player's first picture does not wait for places.
        while ((seat = Seats.Of(Loop).Take()) < 0) yield return Wait.Frame;

        place = Resources.Load<SceneObject>(Of)!.Copy(Loop.Scenes.Kept);
        place.Transform.Position = new Vector3(seat * 400, 0, -9000);
        place.SetLayerBelow(Seats.Layer(Loop, seat));
        Opening?.Invoke(place);
        place.Active = true;
        var camera = place.GetBelow<Camera>(hiddenToo: true)!;
        (camera.Layers, camera.Picture, image.Color) = (1 << place.Layer, picture, Color.White);
        if (picture is not StillPicture still) yield break;
        yield return Wait.Until(() => still.Drawn);
        Leave();
    }

    void Leave()
    {
        if (place != null) place.Destroy();
        place = null;
        if (seat >= 0) Seats.Of(Loop).Free(seat);
        seat = -1;
    }

    /// <summary>Each open place has a layer of its own, for its light.</summary>
    sealed class Seats : Component
    {
        readonly bool[] taken = new bool[4];

        public static Seats Of(Loop loop) => loop.Scenes.Kept.GetOrAdd<Seats>();

        public static int Layer(Loop loop, int seat) => loop.Layers.Add(loop.Names.Of($"vista_{seat}"));

        public int Take()
        {
            int seat = Array.IndexOf(taken, false);
            if (seat >= 0) taken[seat] = true;
            return seat;
        }

        public void Free(int seat) => taken[seat] = false;
    }
}
