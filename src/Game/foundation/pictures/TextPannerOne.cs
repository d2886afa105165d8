namespace Fablemarch.Game;

/// <summary>Scrolls an image endlessly: the given one, or else that of its object.</summary>
public sealed class TextPannerOne : Component
{
    /// <summary>Speed in image widths per second.</summary>
    public float x_Speed { get; set; } = 0.25f;

    public float y_Speed { get; set; } = 0.25f;

    public Image? renderera { get; set; }

    protected override void OnCreate()
    {
        if (renderera == null) renderera = Object.Get<Image>();
    }

    protected override void OnFrame() => renderera.OrNull()?.Run(-Clock.Delta * new Vector2(x_Speed, y_Speed));
}
