namespace Fablemarch.Game;

/// <summary>
/// Shows a small 3D scene in the image of the same object:
/// <c>&lt;ScenePreview of="templates/lobby/square/wood"/&gt;</c>. The scene is drawn once and then kept as a picture;
/// with <c>Live</c>, it stays animated.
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

    /// <summary>Name of an object template that contains the scene's stage, figures and camera.</summary>
    public string Template
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (Running) ShowScene();
        }
    } = "";

    public bool Live { get; set; }

    /// <summary>
    /// Called before the scene is drawn, to change it, for example its stage or figures. The scene is then drawn again
    /// each time it is shown.
    /// </summary>
    public Action<SceneObject>? Preparing { get; set; }

    /// <summary>Root object of the 3D scene while it exists; otherwise null.</summary>
    public SceneObject? Place => place.OrNull();

    protected override void OnShow() => ShowScene();

    protected override void OnLate()
    {
        live?.HasReducedRate = PopupManager.Instance.IsAnyOpen && Object.GetAbove<Popup>() == null;
        // The picture was removed from the memory while it was not visible.
        if (shown is { Drawn: false, Asked: false }) ShowScene();
    }

    protected override void OnHide() => HideScene();

    protected override void OnDestroy() => own?.Return();

    void ShowScene()
    {
        HideScene();
        opening = Start(Open());
    }

    IEnumerator<Wait> Open()
    {
        if (Template == "") yield break;
        var image = Object.GetOrAdd<Image>(); // The image takes touches also while nothing is drawn.
        if (!Loop.View.HasWindow) yield break;
        var places = ScenePreviewCache.Of(Loop);
        LivePicture picture;
        if (Live) picture = live = places.NewLive(Rect.Size);
        else picture = asked = Preparing == null ? places.Still(Template, Rect.Size) : Own(places);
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
        camera.Layers = 1 << place.Layer;
        camera.Picture = picture;
        image.Color = Color.White;
        if (asked is not { } still) yield break;
        yield return Wait.Until(() => still.Drawn);
        HideScene();
    }

    /// <summary>
    /// Unloads the stage and figures of a scene after it was drawn, because they take one or two megabytes.
    /// </summary>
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

    /// <summary>Picture for a scene that is drawn again each time it is shown. The same picture is reused.</summary>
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

    void HideScene()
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
