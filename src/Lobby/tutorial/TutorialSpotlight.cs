namespace Fablemarch.Lobby;

/// <summary>The world goes dark, a torn hole shows what is meant, and a ring beats round it.</summary>
public sealed class TutorialSpotlight : Widget
{
    /// <summary>What is longer than this beside its height gets a wide hole: a ring would reach far into its neighbours.</summary>
    const float Round = 1.2f;

    /// <summary>The hole beside what it shows, and the ring, which lies within its rim.</summary>
    const float HoleShare = 2.05f, RingShare = 1.62f;

    /// <summary>How much of its picture is rim, on each side.</summary>
    const float WideRim = 26, WideRing = 14;

    /// <summary>Larger rings are drawn with a finer line.</summary>
    const float LargestRing = 260;

    /// <summary>Where the drumstick strikes, from the middle of the ring to its lower right.</summary>
    const float Diagonal = 0.354f;

    Func<Box>? place;

    /// <summary>What is lit.</summary>
    public Box Place => place?.Invoke() ?? default;

    /// <summary>From the head of the drumstick to its middle.</summary>
    static readonly Vector2 StickReach = new(24, 26);

    public required Sprite Ring { get; set; }
    public required Sprite LargeRing { get; set; }
    public required SceneObject DarkPanel { get; set; }
    public required Rect AlphaPanel { get; set; }
    public required Rect AlphaRectPanel { get; set; }
    public required Rect ClickPointEffect { get; set; }
    public required Rect ClickRectEffect { get; set; }

    /// <summary>Takes the touch that is asked for.</summary>
    public required Rect ClickPoint { get; set; }

    public bool IsOn => place != null;

    /// <param name="where">On the screen; asked every frame, because a screen may still move.</param>
    /// <param name="asksForTouch">Whether it has to be touched itself.</param>
    public void Highlight(Func<Box> where, bool asksForTouch)
    {
        place = where;
        DarkPanel.Active = false;
        ClickPoint.Object.Active = asksForTouch;
        foreach (var stick in (ReadOnlySpan<Rect>)[ClickPointEffect, ClickRectEffect]) stick.Object.Part("Stick").Active = asksForTouch;
        Aim();
    }

    /// <param name="staysDark">The next thing is lit at once.</param>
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
        bool isRound = longest < Round * MathF.Min(size.X, size.Y), isNight = LanternScene.IsOn; // Which is dark enough.
        (AlphaPanel.Object.Active, AlphaRectPanel.Object.Active) = (isRound && !isNight, !isRound && !isNight);
        (ClickPointEffect.Object.Active, ClickRectEffect.Object.Active) = (isRound, !isRound);
        float ring = longest * RingShare;
        ClickPoint.AnchorTo(Anchor.Center, at, isRound ? new(ring) : size + new Vector2(2 * WideRing)); // All that lies within the ring can be touched.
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
