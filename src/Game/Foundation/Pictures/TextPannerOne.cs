namespace Fablemarch.Game;

/// <summary>Scrolls an image endlessly. If no image is set, the one of the same object is used.</summary>
public sealed class TextPannerOne : Component
{
    /// <summary>Scrolling speed, in image widths per second.</summary>
    public float x_Speed { get; set; } = 0.25f;

    public float y_Speed { get; set; } = 0.25f;

    public Image? renderera { get; set; }

    protected override void OnCreate()
    {
        if (renderera == null) renderera = Object.Get<Image>();
    }

    protected override void OnFrame() => renderera.OrNull()?.Run(-Clock.Delta * new Vector2(x_Speed, y_Speed));
}
