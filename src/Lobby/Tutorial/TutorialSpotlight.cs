namespace Fablemarch.Lobby;

/// <summary>Highlights an element: the rest of the screen turns dark, and a ring pulses around the element.</summary>
public sealed class TutorialSpotlight : Widget
{
    /// <summary>
    /// Largest ratio of an element's sides at which the hole in the dark overlay is round. Longer elements get a wide
    /// hole.
    /// </summary>
    const float LargestRoundRatio = 1.2f;

    /// <summary>
    /// Diameters of the round hole (HoleShare) and of the ring in it (RingShare), as multiples of the element's longer
    /// side.
    /// </summary>
    const float HoleShare = 2.05f, RingShare = 1.62f;

    /// <summary>
    /// Distances by which the wide hole (WideRim) and its ring (WideRing) reach beyond the element on each side.
    /// </summary>
    const float WideRim = 26, WideRing = 14;

    /// <summary>Largest diameter for the normal ring. Larger ones use a picture with a finer line.</summary>
    const float LargestRing = 260;

    /// <summary>
    /// Position of the pointer, a drumstick, at the ring: its distance to the right of and below the ring's middle, as
    /// a share of the diameter.
    /// </summary>
    const float Diagonal = 0.354f;

    Func<Box>? place;

    /// <summary>Area of the highlighted element.</summary>
    public Box Place => place?.Invoke() ?? default;

    /// <summary>
    /// Distances to the right and below, from the head of the pointer, a drumstick, to the middle of its picture
    /// (StickReach), and from the corner of a wide ring to this middle (WideStickReach).
    /// </summary>
    static readonly Vector2 StickReach = new(24, 26), WideStickReach = new(7, 16);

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

    /// <summary>Highlights an area of the screen.</summary>
    /// <param name="where">Area on the screen. It is asked for every frame, because the screen may still move.</param>
    /// <param name="asksForTouch">Whether the player has to touch the element itself.</param>
    public void Highlight(Func<Box> where, bool asksForTouch)
    {
        place = where;
        DarkPanel.Active = false;
        ClickPoint.Object.Active = asksForTouch;
        foreach (var stick in (ReadOnlySpan<Rect>)[ClickPointEffect, ClickRectEffect])
            stick.Object.Part("Stick").Active = asksForTouch;
        UpdatePosition();
    }

    /// <summary>Ends the highlighting.</summary>
    /// <param name="staysDark">Whether the screen stays dark, because the next step highlights something at
    /// once.</param>
    public void Fade(bool staysDark)
    {
        DarkPanel.Active = staysDark && (IsOn || DarkPanel.Active);
        place = null;
        foreach (var part in (ReadOnlySpan<Rect>)[AlphaPanel, AlphaRectPanel, ClickPointEffect, ClickRectEffect,
            ClickPoint])
            part.Object.Active = false;
    }

    protected override void OnLate() => UpdatePosition();

    void UpdatePosition()
    {
        if (place == null) return;
        var box = place();
        var (at, size) = (box.Center - Interface.Size / 2, new Vector2(box.Width, box.Height));
        float longest = MathF.Max(size.X, size.Y);
        // The lantern scene is dark already.
        bool isRound = longest < LargestRoundRatio * MathF.Min(size.X, size.Y), isNight = LanternScene.IsOn;
        AlphaPanel.Object.Active = isRound && !isNight;
        AlphaRectPanel.Object.Active = !isRound && !isNight;
        (ClickPointEffect.Object.Active, ClickRectEffect.Object.Active) = (isRound, !isRound);
        float ring = longest * RingShare;
        // Everything within the ring can be touched.
        ClickPoint.AnchorTo(Anchor.Center, at, isRound ? new(ring) : size + new Vector2(2 * WideRing));
        if (isRound)
        {
            AlphaPanel.AnchorTo(Anchor.Center, at, new(longest * HoleShare));
            ClickPointEffect.AnchorTo(Anchor.Center, at, new(ring));
            ClickPointEffect.Object.Part<Image>("Beat").Sprite = ring > LargestRing ? LargeRing : Ring;
            PlaceStick(ClickPointEffect, at, new Vector2(ring * Diagonal) + StickReach);
        }
        else
        {
            AlphaRectPanel.AnchorTo(Anchor.Center, at, size + new Vector2(2 * WideRim));
            ClickRectEffect.AnchorTo(Anchor.Center, at, size + new Vector2(2 * WideRing));
            PlaceStick(ClickRectEffect, at, size / 2 + new Vector2(WideRing) + WideStickReach);
        }
    }

    /// <summary>
    /// Places the pointer to the lower right of a ring, or mirrors it to the left or above where it would leave the
    /// screen.
    /// </summary>
    /// <param name="at">Middle of the ring, measured from the middle of the screen.</param>
    /// <param name="reach">Distances to the right and below, from the middle of the ring to the middle of the
    /// pointer.</param>
    void PlaceStick(Rect ring, Vector2 at, Vector2 reach)
    {
        var stick = ring.Object.Part<Rect>("Stick");
        var (end, edge) = (reach + stick.Size / 2, Interface.Size / 2);
        var side = new Vector2(at.X + end.X > edge.X ? -1 : 1, at.Y - end.Y < -edge.Y ? -1 : 1);
        stick.Offset = new(side.X * reach.X, -side.Y * reach.Y);
        stick.Transform.LocalScale = new(side, 1);
    }
}
