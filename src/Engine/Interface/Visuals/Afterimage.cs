namespace Fablemarch.Engine;

/// <summary>
/// Shows for a moment how other objects looked before they changed, while the player can already use what they have
/// become. The object must be in front of them. It is hidden when there is nothing to show.
/// </summary>
public sealed class Afterimage : Visual
{
    const float TurnSeconds = 0.22f; // Duration of turning a page.
    const float FadeSeconds = 0.1f, SceneryFadeSeconds = 0.2f; // Duration of fading, and for a picture of the world.
    const int BehindInterface = -20; // Order of the canvas for a picture of the world.
    const float TurnedWidth = 0.001f; // Relative width of a turned page. With 0, its position would be undefined.

    DrawList? picture;
    Matrix3x2? toObject; // From the screen to this object when it first shows the picture, which then moves with it.
    int epoch; // See Interface.LetterEpoch.
    bool isPage; // Whether the picture turns over, and is bent meanwhile.
    DrawList? world; // What is behind the picture, if it turns over as a page in front of the world.
    Coroutine running;
    SceneObject? turning; // Object in the picture, while that turns over as a page. Null if the player goes back.
    SceneObject? below; // Shows what the page has opened, while the page turns back.

    /// <summary>
    /// Turns a picture from <see cref="Interface.Capture"/> like the page of a book: it becomes narrower towards the
    /// pivot of this object.
    /// </summary>
    /// <param name="before">Picture of the page.</param>
    /// <param name="isBack">
    /// Whether the player turns back. The page then moves in the opposite direction: the parent of this object is
    /// mirrored.
    /// </param>
    /// <param name="scenery">Picture of the world behind the page.</param>
    /// <param name="page">Object in the picture, for <see cref="TurnBack"/>.</param>
    public void TurnPage(DrawList before, bool isBack, LivePicture? scenery = null, SceneObject? page = null)
    {
        RemoveBelow();
        world = scenery == null ? null : PictureOf(scenery);
        Object.Parent!.Transform.LocalScale = new(isBack ? -1 : 1, 1, 1);
        Transform.LocalScale = Vector3.One;
        isPage = true;
        Show(before, Turn());
        turning = isBack ? null : page;
    }

    /// <summary>
    /// Lets a page return from where it is, because the player goes back while it is still turning. Returns false if
    /// another page or none is turning.
    /// </summary>
    /// <param name="page">Object to which the player goes back.</param>
    /// <param name="before">Picture of the object that he leaves. It lies behind the page.</param>
    /// <param name="scenery">Picture of the world behind the object that he leaves.</param>
    public bool TurnBack(SceneObject page, DrawList before, LivePicture? scenery)
    {
        if (!Running || picture == null || turning != page) return false;
        running.Stop();
        turning = null;
        below = new SceneObject(nameof(TurnBack), Object.Parent) { SiblingIndex = Object.SiblingIndex };
        RectShorthand.Fill(below);
        if (scenery != null) below.Add<Image>().Sprite = scenery.Sprite;
        below.Add<Afterimage>().Show(before, null);
        running = Start(Return());
        return true;
    }

    /// <summary>Destroys an object and lets its picture fade. The picture takes no touches.</summary>
    /// <param name="front">
    /// Object behind which the picture fades, such as one that has opened in the same place. Null for the place of the
    /// destroyed object.
    /// </param>
    public static void FadeAndDestroy(SceneObject gone, SceneObject? front = null)
    {
        var before = Interface.Get(gone.Loop).CaptureLast(gone);
        var next = front.OrNull() ?? gone;
        if (before.Pieces > 0)
        {
            var place = Fade(before, next.Parent, next.SiblingIndex);
            // Among canvases with the same order, the newest would be in front.
            if (next.Get<Canvas>() is { } canvas) place.Add<Canvas>().Order = canvas.Order - 1;
        }
        gone.Destroy();
    }

    /// <summary>
    /// Lets a picture from <see cref="Interface.Capture"/> fade in front of the object that has taken its place.
    /// </summary>
    /// <param name="order">
    /// Order of a canvas for the picture, see <see cref="Canvas.Order"/>. Needed if the object has canvases of its own.
    /// </param>
    /// <param name="seconds">Duration of fading.</param>
    public static void FadeInFrontOf(SceneObject next, DrawList before, int? order = null, float seconds = FadeSeconds)
    {
        var place = Fade(before, next.Parent, next.SiblingIndex + 1, seconds);
        if (order is { } front) place.Add<Canvas>().Order = front;
    }

    /// <summary>Lets a picture of the world fade behind an object.</summary>
    public static void FadeBehind(SceneObject front, LivePicture scenery)
    {
        // If the previous one is still fading, it stays in front.
        int first = front.SiblingIndex;
        while (first > 0 && front.Parent!.Children[first - 1].Get<Afterimage>() != null) first--;
        var place = new SceneObject(nameof(Afterimage), front.Parent) { SiblingIndex = first };
        RectShorthand.Fill(place);
        place.Add<Image>().Sprite = scenery.Sprite;
        var image = place.Add<Afterimage>();
        image.Show(new(), image.FadeAndEnd(SceneryFadeSeconds));
    }

    /// <summary>
    /// Lets a picture of an object leave with an animation, behind the object's next contents. Call this before the
    /// contents of the object change.
    /// </summary>
    public static void Leave(SceneObject shown, Tweens movement)
    {
        var before = Interface.Get(shown.Loop).CaptureLast(shown);
        if (before.Pieces == 0) return;
        var place = new SceneObject(nameof(Afterimage), shown.Parent) { SiblingIndex = shown.SiblingIndex };
        RectShorthand.Fill(place);
        var image = place.Add<Afterimage>();
        var player = place.Add<TweenPlayer>();
        player.Tweens = movement;
        player.Play(player.First);
        image.Show(before, image.EndWith(player));
    }

    /// <summary>
    /// Lets an object fade that is just being hidden. Call this before, or from OnHide of one of its components.
    /// </summary>
    public static void Fade(SceneObject hidden)
    {
        var ui = Interface.Get(hidden.Loop);
        var node = hidden.GetOrAdd<VisualNode>();
        // Some of the object's own components may already be hidden.
        Visual[] gone = [.. hidden.GetEnabled<Visual>().Except(node.Visuals)];
        foreach (var visual in gone) node.Visuals.InsertByAge(visual);
        var before = ui.CaptureLast(hidden);
        foreach (var visual in gone) node.Visuals.Remove(visual);
        if (before.Pieces == 0) return;
        var place = Fade(before, hidden.Parent, hidden.SiblingIndex + 1);
        if (hidden.Get<Canvas>() is { } canvas) place.Add<Canvas>().Order = canvas.Order;
    }

    /// <summary>
    /// Lets the picture of the world that the player still sees fade, while figures in it have already been replaced.
    /// The fading picture is drawn behind the interface.
    /// </summary>
    public static void FadeWorld(Loop loop)
    {
        if (loop.View.Capture() is not { } before) return;
        var place = new SceneObject(nameof(FadeWorld));
        place.Add<Canvas>().Order = BehindInterface;
        var world = place.Add<Image>();
        (world.Sprite, world.Touchable) = (before.Sprite, false);
        var image = place.Add<Afterimage>();
        image.Show(new(), image.FadeAndEnd(FadeSeconds));
    }

    static SceneObject Fade(DrawList before, SceneObject? parent, int siblingIndex, float seconds = FadeSeconds)
    {
        var place = new SceneObject(nameof(Afterimage), parent) { SiblingIndex = siblingIndex };
        RectShorthand.Fill(place);
        var image = place.Add<Afterimage>();
        image.Show(before, image.FadeAndEnd(seconds));
        return place;
    }

    protected override void OnCreate() => Touchable = false;

    protected override void OnHide()
    {
        base.OnHide();
        picture = world = null;
        turning = null;
        RemoveBelow();
        Object.Active = false; // If only the screen around it was hidden, it must not return with that.
    }

    protected internal override void Draw(Painter painter, in Box box)
    {
        // If the letters were given new places meanwhile, the picture would show others.
        if (picture == null || epoch != Interface.LetterEpoch) return;
        // On a slow computer, the page may have begun to turn before it is drawn for the first time.
        toObject ??= painter.FromScreen
            * Matrix3x2.CreateScale(Transform.LocalScale.X, Transform.LocalScale.Y);
        Func<float, float>? bend = isPage && Transform.LocalScale.X < 1 ? Bend : null;
        if (world != null) painter.Repeat(world, toObject.Value, bend);
        painter.Repeat(picture, toObject.Value, bend);
    }

    /// <summary>Returns a picture of the world as a single quad that fills the screen.</summary>
    DrawList PictureOf(LivePicture scenery)
    {
        var list = new DrawList();
        var four = list.Add(scenery, grey: false);
        ReadOnlySpan<Vector2> corners = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];
        for (int i = 0; i < four.Length; i++)
            four[i] = new() { At = corners[i] * Interface.Size, On = corners[i], Color = Color.White.Packed(1) };
        return list;
    }

    /// <summary>
    /// Bends the page where it rises, instead of making all of it narrower: its other part stays as it was. What lies
    /// beyond the bend is hidden.
    /// </summary>
    /// <param name="x">Distance from the pivot if the page were flat.</param>
    float Bend(float x)
    {
        const float LargestRadius = 0.2f; // Relative to the width of the page, like all values below.
        float seen = Transform.LocalScale.X, radius = MathF.Min(LargestRadius, seen);
        // An arc is shorter than its chord by about angle³ / 6 for each unit of its radius.
        float angle = MathF.Min(MathF.Cbrt(6 * (1 - seen) / radius), MathF.PI / 2);
        float flat = seen - radius * MathF.Sin(angle), width = Rect.Size.X, risen = MathF.Max(0, x / width - flat);
        float place = x / width - risen + radius * MathF.Sin(MathF.Min(risen / radius, MathF.PI / 2));
        return place * width / seen;
    }

    void Show(DrawList before, IEnumerator<Wait>? movement)
    {
        running.Stop();
        Object.Active = true;
        if (!Running) return;
        (picture, toObject) = (before, null);
        epoch = Interface.LetterEpoch;
        Redraw();
        if (movement != null) running = Start(movement);
    }

    void RemoveBelow()
    {
        below.OrNull()?.Destroy();
        below = null;
    }

    IEnumerator<Wait> FadeAndEnd(float seconds)
    {
        var group = Object.Add<Group>();
        group.Whole = true;
        try
        {
            yield return Wait.Over(seconds, share => group.Alpha = 1 - share, isReal: true);
        }
        finally
        {
            Object.Destroy(); // Also if the screen around it is hidden meanwhile.
        }
    }

    IEnumerator<Wait> EndWith(TweenPlayer movement)
    {
        try
        {
            yield return Wait.Until(() => movement.Ended);
        }
        finally
        {
            Object.Destroy();
        }
    }

    IEnumerator<Wait> Turn()
    {
        yield return Wait.Frame; // The next screen is built in this one, which can take longer than the whole turn.
        yield return Wait.Over(TurnSeconds,
            share => Transform.LocalScale = new(MathF.Max(1 - share, TurnedWidth), 1, 1), Ease.Soft, isReal: true);
        Object.Active = false;
    }
    IEnumerator<Wait> Return()
    {
        float width = Transform.LocalScale.X;
        yield return Wait.Over(TurnSeconds * MathF.Sqrt(1 - width),
            share => Transform.LocalScale = new(float.Lerp(width, 1, share), 1, 1), Ease.Soft, isReal: true);
        Object.Active = false;
    }
}
