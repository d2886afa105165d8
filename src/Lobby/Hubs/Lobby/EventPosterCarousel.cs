namespace Fablemarch.Lobby;

/// <summary>
/// Shows the event posters one after another on the lobby's main screen. The frame around them is the button: a poster
/// can slide away between the press and the release.
/// </summary>
public sealed class EventPosterCarousel : Component
{
    const float PosterSeconds = 3; // Seconds for which a poster stays.
    const float SlideSeconds = 0.6f; // Seconds in which the next poster slides in.
    const float PosterGap = 24; // Distance between two posters.

    IReadOnlyList<EventPoster> all = [];
    int first;

    /// <summary>The poster that is shown. The next one slides in from the right.</summary>
    public required SceneObject Event { get; set; }

    SceneObject? coming;

    /// <summary>
    /// Whether the pointer is within the frame and nothing covers it. A badge that stands out of the frame doesn't
    /// count: it slides away under the pointer.
    /// </summary>
    bool IsPointedAt => Pointer.IsOn(Object) && Object.Get<Rect>()!.ScreenBox().Contains(Pointer.At);

    Pointer Pointer => Interface.Get(Loop).Pointer;

    protected override void OnCreate()
    {
        Object.GetOrAdd<Mask>().Margin = 8;
        Event.Active = false; // Hidden until the posters are known.
        coming = Event.Copy(Object);
    }

    protected override void OnShow()
    {
        all = EventPoster.All;
        Event.Active = all.Count > 0;
        coming!.Active = false;
        if (all.Count == 0) return;
        var size = Event.Part<ScenePreview>("View").Rect.Size;
        // Load the scenes now, behind the loading screen. Later this would delay frames while a poster slides in.
        foreach (var poster in all)
            if (!ScenePreviewCache.Of(Loop).IsPainted(poster.Place, size)) Resources.Load<SceneObject>(poster.Place);
        // The screen may have been closed while a poster was sliding.
        (first, Event.Get<Rect>()!.Offset) = (0, Vector2.Zero);
        ShowPoster(Event, 0);
        Object.Get<Button>()!.Tapped = all[0].Open;
        Start(Slide());
        NotificationBadges.Changed += Mark;
    }

    protected override void OnHide() => NotificationBadges.Changed -= Mark;

    /// <summary>
    /// Moves the posters on. If the pointer comes while they move, the one that is leaving returns: the player has seen
    /// it and is about to tap it.
    /// </summary>
    IEnumerator<Wait> Slide()
    {
        float width = Object.Get<Rect>()!.Size.X + PosterGap;
        while (true)
        {
            yield return Wait.Seconds(PosterSeconds);
            while (IsPointedAt) yield return Wait.Frame;
            Renew();
            if (all.Count == 1)
            {
                ShowPoster(Event, first);
                Object.Get<Button>()!.Tapped = all[first].Open;
                continue;
            }
            ShowPoster(coming!, first + 1);
            coming!.Active = true;
            float time = 0;
            do
            {
                time = Math.Clamp(time + (IsPointedAt ? -Clock.Delta : Clock.Delta), 0, SlideSeconds);
                float share = Ease.Out.At(time / SlideSeconds);
                Event.Get<Rect>()!.Offset = new(-width * share, 0);
                coming.Get<Rect>()!.Offset = new(width * (1 - share), 0);
                yield return Wait.Frame;
            }
            while (time is > 0 and < SlideSeconds);
            if (time > 0)
            {
                first = (first + 1) % all.Count;
                (Event, coming) = (coming, Event);
                Object.Get<Button>()!.Tapped = all[first].Open;
            }
            Event.Get<Rect>()!.Offset = Vector2.Zero;
            coming.Active = false;
        }
    }

    /// <summary>
    /// Reads the events again, because some begin or end at midnight, while the player is on the main screen. If the
    /// shown one has ended, the first poster follows.
    /// </summary>
    void Renew()
    {
        string shown = all[first].Place;
        all = EventPoster.All;
        int place = all.ToList().FindIndex(poster => poster.Place == shown);
        first = place < 0 ? all.Count - 1 : place;
    }

    /// <summary>
    /// Updates the badge for a ready reward on the visible poster, if the changed button belongs to this poster.
    /// </summary>
    void Mark(string button)
    {
        if (button == Event.Name) Event.Part("New").Active = all[first].Waits();
    }

    void ShowPoster(SceneObject paper, int number)
    {
        var poster = all[number % all.Count];
        paper.Part("New").Active = poster.Waits();
        paper.Part<ScenePreview>("View").Template = poster.Place;
        paper.Part<Label>("Title").Text = poster.Title;
        paper.Part<Label>("Left").Text =
            UIDefine.COUNTDOWN_STRING((poster.End - ServerTime.Now).TotalSeconds, addText: true, onlyDay: false);
    }
}
