namespace Fablemarch.Game;

/// <summary>
/// A window into a place: the image beside it shows what the camera of a template sees, <c>&lt;ScenePreview of="templates/lobby/square/wood"/&gt;</c>.
/// It is painted once and then costs no more than any picture; a live one moves.
/// </summary>
public sealed class ScenePreview : Widget
{
    SceneObject? place;
    Coroutine? opening;
    StillPicture? shown, asked, own;
    Vector2 size;
    string opened = ""; // The name of that place, while another may be asked for already.
    LivePicture? live;
    int seat = -1;

    /// <summary>The name of a template with a stage, whoever stands there, and a camera.</summary>
    public string Template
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
    public Action<SceneObject>? Preparing { get; set; }

    /// <summary>The place itself, while it is live.</summary>
    public SceneObject? Place => place.OrNull();

    protected override void OnShow() => Look();

    protected override void OnLate()
    {
        live?.HasReducedRate = PopupManager.Instance.IsAnyOpen && Object.GetAbove<Popup>() == null;
        if (shown is { Drawn: false, Asked: false }) Look(); // It has made room for others while it was out of sight.
    }

    protected override void OnHide() => Leave();

    protected override void OnDestroy() => own?.Return();

    void Look()
    {
        Leave();
        opening = Start(Open());
    }

    IEnumerator<Wait> Open()
    {
        if (Template == "") yield break;
        var image = Object.GetOrAdd<Image>(); // What it covers cannot be touched, whether anybody looks or not.
        if (!Loop.View.HasWindow) yield break;
        var places = ScenePreviewCache.Of(Loop);
        var picture = Live ? live = places.NewLive(Rect.Size) : asked = Preparing == null ? places.Still(Template, Rect.Size) : Own(places);
        (image.Sprite, image.Color) = (picture.Sprite, Color.White);
        shown = asked;
        if (asked is { Drawn: true }) yield break;
        asked?.Asked = true;
        image.Color = Color.None; // Until it is painted, the frame is empty.
        while (Clock.Frame < 2) yield return Wait.Frame; // The player's first picture does not wait for places.
        while ((seat = places.Take()) < 0) yield return Wait.Frame;

        place = Resources.Load<SceneObject>(opened = Template)!.Copy(Loop.Scenes.Persistent);
        place.Transform.Position = ScenePreviewCache.At(seat);
        place.SetLayerBelow(ScenePreviewCache.Layer(Loop, seat));
        Preparing?.Invoke(place);
        place.Active = true;
        var camera = place.GetBelow<Camera>(hiddenToo: true)!;
        (camera.Layers, camera.Picture, image.Color) = (1 << place.Layer, picture, Color.White);
        if (asked is not { } still) yield break;
        yield return Wait.Until(() => still.Drawn);
        Leave();
    }

    /// <summary>What was painted once for all is not kept itself: with its ground and whoever stands there it takes a megabyte or two.</summary>
    void Forget(SceneObject painted)
    {
        var (grounds, figures) = (new List<StageView>(), new List<Figure>());
        painted.CollectBelow(grounds);
        painted.CollectBelow(figures);
        foreach (var ground in grounds)
            if (ground.Stage is { } stage) Loop.Assets.Forget(stage);
        foreach (var figure in figures)
            if (figure.Model is { } model) Loop.Assets.Forget(model);
        Loop.Assets.Forget<SceneObject>(opened);
    }

    /// <summary>What is furnished anew each time is painted anew, too, always in the same place.</summary>
    StillPicture Own(ScenePreviewCache places)
    {
        if (own == null || size != Rect.Size)
        {
            own?.Return();
            (own, size) = (places.NewStill(Rect.Size), Rect.Size);
        }
        else own.Renew();
        return own;
    }

    void Leave()
    {
        live = null;
        opening?.Stop();
        asked?.Asked = false;
        asked = null;
        if (place != null)
        {
            if (!Live && Preparing == null) Forget(place); // Also where nobody waited for the picture.
            place.Destroy();
        }
        place = null;
        if (seat >= 0) ScenePreviewCache.Of(Loop).Free(seat);
        seat = -1;
    }
}
