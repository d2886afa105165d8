namespace Fablemarch.Game;

/// <summary>
/// A window into a place: the image beside it shows what the camera of a template sees, <c>&lt;Vista of="templates/lobby/square/wood"/&gt;</c>.
/// It is painted once and then costs no more than any picture; a live one moves.
/// </summary>
public sealed class Vista : Widget
{
    SceneObject? place;
    StillPicture? unpainted;
    Routine? opening;
    int seat = -1;

    /// <summary>The name of a template with a stage, whoever stands there, and a camera.</summary>
    public string Of
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (Running) Look();
        }
    } = "";

    public bool Live { get; set; }

    /// <summary>Furnishes the place before it is seen: which stage it is, who stands there. Such a place is painted anew whenever it is shown.</summary>
    public Action<SceneObject>? Opening { get; set; }

    /// <summary>The place itself, while it is live.</summary>
    public SceneObject? Place => place.OrNull();

    protected override void OnShow() => Look();

    protected override void OnHide() => Leave();

    void Look()
    {
        Leave();
        opening = Start(Open());
    }

    IEnumerator<Wait> Open()
    {
        if (Of == "" || !Loop.View.Watched) yield break;
        var places = Vistas.Of(Loop);
        var picture = Live ? places.NewLive(Rect.Size) : places.Still(Of, Rect.Size, Opening != null);
        var image = Object.GetOrAdd<Image>();
        (image.Sprite, image.Color) = (picture.Sprite, Color.White);
        if (picture is StillPicture { Drawn: true }) yield break;
        unpainted = picture as StillPicture;
        unpainted?.Awaited = true;
        image.Color = Color.None; // Until it is painted, the frame is empty.
        while (Clock.Frame < 2) yield return Wait.Frame; // The player's first picture does not wait for places.
        while ((seat = places.Take()) < 0) yield return Wait.Frame;

        place = Resources.Load<SceneObject>(Of)!.Copy(Loop.Scenes.Kept);
        place.Transform.Position = Vistas.At(seat);
        place.SetLayerBelow(Vistas.Layer(Loop, seat));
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
        opening?.Stop();
        unpainted?.Awaited = false;
        unpainted = null;
        if (place != null) place.Destroy();
        place = null;
        if (seat >= 0) Vistas.Of(Loop).Free(seat);
        seat = -1;
    }
}
