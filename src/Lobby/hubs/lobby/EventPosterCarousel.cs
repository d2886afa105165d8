namespace Fablemarch.Lobby;

/// <summary>Shows the event posters one after another on the lobby's main screen.</summary>
public sealed class EventPosterCarousel : Component
{
    const float Pause = 3, Sliding = 0.6f, Gap = 24; // Seconds for which a poster stays and slides, and units between two posters.

    IReadOnlyList<EventPoster> all = [];
    int first;

    /// <summary>The poster that is shown. The next one slides in from the right.</summary>
    public required SceneObject Event { get; set; }

    SceneObject? coming;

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
        foreach (var poster in all) // Load the scenes now, behind the loading screen. Later this would delay frames while a poster slides in.
            if (!ScenePreviewCache.Of(Loop).IsPainted(poster.Place, size)) Resources.Load<SceneObject>(poster.Place);
        (first, Event.Get<Rect>()!.Offset) = (0, Vector2.Zero); // The screen may have been closed while a poster was sliding.
        ShowPoster(Event, 0);
        if (all.Count > 1) Start(Slide());
        NotificationBadges.Changed += Mark;
    }

    protected override void OnHide() => NotificationBadges.Changed -= Mark;

    IEnumerator<Wait> Slide()
    {
        float width = Object.Get<Rect>()!.Size.X + Gap;
        while (true)
        {
            yield return Wait.Seconds(Pause);
            while (Interface.Get(Loop).Pointer.IsOn(Object)) yield return Wait.Frame; // Don't change the poster while the player points at it.
            ShowPoster(coming!, first + 1);
            coming!.Active = true;
            Event.Get<Button>()!.Usable = coming.Get<Button>()!.Usable = false; // A tap could hit the wrong poster while they move.
            yield return Wait.Over(Sliding, share =>
                (Event.Get<Rect>()!.Offset, coming.Get<Rect>()!.Offset) = (new(-width * share, 0), new(width * (1 - share), 0)), Ease.Out);
            first = (first + 1) % all.Count;
            (Event, coming) = (coming, Event);
            Event.Get<Rect>()!.Offset = Vector2.Zero;
            coming.Active = false;
            Event.Get<Button>()!.Usable = true;
        }
    }

    /// <summary>Updates the badge for a ready reward on the visible poster, if the changed button belongs to this poster.</summary>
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
        paper.Part<Label>("Left").Text = UIDefine.COUNTDOWN_STRING((poster.End - ServerTime.Now).TotalSeconds, addText: true, onlyDay: false);
        (paper.Get<Button>()!.Tapped, paper.Get<Button>()!.Usable) = (poster.Open, true);
    }
}
