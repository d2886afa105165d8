namespace Fablemarch.Game;

/// <summary>
/// Shows a small scene in the image beside it, as the camera of a template sees it: <c>&lt;ScenePreview of="templates/lobby/square/wood"/&gt;</c>.
/// The scene is drawn once and then costs no more than a picture; a live one moves.
/// </summary>
public sealed class ScenePreview : Widget
{
    SceneObject? place;
    Coroutine? opening;
    StillPicture? shown, asked, own;
    Vector2 size;
    string opened = ""; // Name of the scene that is open. <see cref="Template"/> may already name another one.
    LivePicture? live;
    int seat = -1;

    /// <summary>Name of a template with a stage, figures and a camera.</summary>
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

    /// <summary>Changes the scene before it is drawn, for example its stage or figures. Such a scene is drawn again whenever it is shown.</summary>
    public Action<SceneObject>? Preparing { get; set; }

    /// <summary>The scene itself while it is live; otherwise null.</summary>
    public SceneObject? Place => place.OrNull();

    protected override void OnShow() => Look();

    protected override void OnLate()
    {
        live?.HasReducedRate = PopupManager.Instance.IsAnyOpen && Object.GetAbove<Popup>() == null;
        if (shown is { Drawn: false, Asked: false }) Look(); // The picture was removed from the memory while it was not visible.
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
        var image = Object.GetOrAdd<Image>(); // The image takes touches also while nothing is drawn.
        if (!Loop.View.HasWindow) yield break;
        var places = ScenePreviewCache.Of(Loop);
        var picture = Live ? live = places.NewLive(Rect.Size) : asked = Preparing == null ? places.Still(Template, Rect.Size) : Own(places);
        (image.Sprite, image.Color) = (picture.Sprite, Color.White);
        shown = asked;
        if (asked is { Drawn: true }) yield break;
        asked?.Asked = true;
        image.Color = Color.None; // The image stays transparent until the scene is drawn.
        while (Clock.Frame < 2) yield return Wait.Frame; // The first picture of the game does not wait for scenes.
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

    /// <summary>Removes the loaded parts of a scene that was drawn once. With its stage and figures it takes one or two megabytes.</summary>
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

    /// <summary>Picture for a scene that is drawn again whenever it is shown. It reuses the same place in memory.</summary>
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
            if (!Live && Preparing == null) Forget(place); // Also if nothing has waited for the picture.
            place.Destroy();
        }
        place = null;
        if (seat >= 0) ScenePreviewCache.Of(Loop).Free(seat);
        seat = -1;
    }
}
