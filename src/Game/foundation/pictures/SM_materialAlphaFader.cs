namespace Fablemarch.Game;

/// <summary>Lets its picture fade from a first strength on.</summary>
public sealed class SM_materialAlphaFader : Component
{
    /// <summary>A second.</summary>
    public float fadeSpeed { get; set; } = 1;

    public float beginTintAlpha { get; set; } = 0.5f;

    protected override void OnFrame()
    {
        beginTintAlpha -= Clock.Delta * fadeSpeed;
        if (Object.Get<Image>() is { } image) image.Color = Color.White.Fade(MathF.Max(0, beginTintAlpha));
    }
}
