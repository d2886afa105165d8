namespace Fablemarch.Game;

/// <summary>Lets a picture run past, for ever: that of its own object, or another.</summary>
public sealed class TextPannerOne : Component
{
    /// <summary>Pictures a second.</summary>
    public float x_Speed { get; set; } = 0.25f;

    public float y_Speed { get; set; } = 0.25f;

    public Image? renderera { get; set; }

    protected override void OnCreate()
    {
        if (renderera == null) renderera = Object.Get<Image>();
    }

    protected override void OnFrame() => renderera.OrNull()?.Run(-Clock.Delta * new Vector2(x_Speed, y_Speed));
}
