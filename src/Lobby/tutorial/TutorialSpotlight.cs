namespace Fablemarch.Lobby;

/// <summary>Highlights an element: the rest of the screen turns dark, and a ring pulses around the element.</summary>
public sealed class TutorialSpotlight : Widget
{
    /// <summary>
    /// Largest ratio of an element's sides for a round hole. Longer elements get a wide hole, because a ring would reach far into their neighbours.
    /// </summary>
    const float Round = 1.2f;

    /// <summary>Diameters of the round hole and of the ring, as multiples of the element's longer side. The ring lies within the rim of the hole.</summary>
    const float HoleShare = 2.05f, RingShare = 1.62f;

    /// <summary>How far the wide hole and its ring reach beyond the element on each side.</summary>
    const float WideRim = 26, WideRing = 14;

    /// <summary>Largest diameter for the normal ring. Larger ones use a picture with a finer line.</summary>
    const float LargestRing = 260;

    /// <summary>Where the drumstick points at the ring, to the right of its middle and below it, as a share of its diameter.</summary>
    const float Diagonal = 0.354f;

    Func<Box>? place;

    /// <summary>Area of the highlighted element.</summary>
    public Box Place => place?.Invoke() ?? default;

    /// <summary>Offset from the head of the drumstick to its middle.</summary>
    static readonly Vector2 StickReach = new(24, 26);

    public required Sprite Ring { get; set; }
    public required Sprite LargeRing { get; set; }
    public required SceneObject DarkPanel { get; set; }
    public required Rect AlphaPanel { get; set; }
    public required Rect AlphaRectPanel { get; set; }
    public required Rect ClickPointEffect { get; set; }
    public required Rect ClickRectEffect { get; set; }

    /// <summary>Receives the touch on the highlighted element.</summary>
    public required Rect ClickPoint { get; set; }

    public bool IsOn => place != null;

    /// <param name="where">Area on the screen. It is asked for every frame, because the screen may still move.</param>
    /// <param name="asksForTouch">Whether the player has to touch the element itself.</param>
    public void Highlight(Func<Box> where, bool asksForTouch)
    {
        place = where;
        DarkPanel.Active = false;
        ClickPoint.Object.Active = asksForTouch;
        foreach (var stick in (ReadOnlySpan<Rect>)[ClickPointEffect, ClickRectEffect]) stick.Object.Part("Stick").Active = asksForTouch;
        Aim();
    }

    /// <param name="staysDark">Whether the screen stays dark, because the next step highlights something at once.</param>
    public void Fade(bool staysDark)
    {
        DarkPanel.Active = staysDark && (IsOn || DarkPanel.Active);
        place = null;
        foreach (var part in (ReadOnlySpan<Rect>)[AlphaPanel, AlphaRectPanel, ClickPointEffect, ClickRectEffect, ClickPoint]) part.Object.Active = false;
    }

    protected override void OnLate() => Aim();

    void Aim()
    {
        if (place == null) return;
        var box = place();
        var (at, size) = (box.Center - Interface.Size / 2, new Vector2(box.Width, box.Height));
        float longest = MathF.Max(size.X, size.Y);
        bool isRound = longest < Round * MathF.Min(size.X, size.Y), isNight = LanternScene.IsOn; // The lantern scene is dark already.
        (AlphaPanel.Object.Active, AlphaRectPanel.Object.Active) = (isRound && !isNight, !isRound && !isNight);
        (ClickPointEffect.Object.Active, ClickRectEffect.Object.Active) = (isRound, !isRound);
        float ring = longest * RingShare;
        ClickPoint.AnchorTo(Anchor.Center, at, isRound ? new(ring) : size + new Vector2(2 * WideRing)); // Everything within the ring can be touched.
        if (isRound)
        {
            AlphaPanel.AnchorTo(Anchor.Center, at, new(longest * HoleShare));
            ClickPointEffect.AnchorTo(Anchor.Center, at, new(ring));
            ClickPointEffect.Object.Part<Image>("Beat").Sprite = ring > LargestRing ? LargeRing : Ring;
            ClickPointEffect.Object.Part<Rect>("Stick").Offset = new(ring * Diagonal + StickReach.X, -ring * Diagonal - StickReach.Y);
        }
        else
        {
            AlphaRectPanel.AnchorTo(Anchor.Center, at, size + new Vector2(2 * WideRim));
            ClickRectEffect.AnchorTo(Anchor.Center, at, size + new Vector2(2 * WideRing));
        }
    }
}
