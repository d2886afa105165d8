namespace Fablemarch.Game;

/// <summary>Fades its image out, beginning at a given opacity.</summary>
public sealed class SM_materialAlphaFader : Component
{
    /// <summary>Decrease of the opacity per second.</summary>
    public float fadeSpeed { get; set; } = 1;

    public float beginTintAlpha { get; set; } = 0.5f;

    protected override void OnFrame()
    {
        beginTintAlpha -= Clock.Delta * fadeSpeed;
        if (Object.Get<Image>() is { } image) image.Color = Color.White.Fade(MathF.Max(0, beginTintAlpha));
    }
}
