/*
 * Each showing starts a coroutine that blends the image's opacity from _startAlpha over _midAlpha
 * to _endAlpha; an object without an image is skipped.
 */
namespace Fablemarch.Game;

/// <summary>Fades its image in and out once each time the object is shown.</summary>
public sealed class HexaAnimation : Component
{
    public float _1stTime { get; set; } = 0.5f;

    public float _2ndTime { get; set; } = 0.5f;

    public float _startAlpha { get; set; }

    public float _midAlpha { get; set; } = 1;

    public float _endAlpha { get; set; }

    protected override void OnShow()
    {
        if (Object.Get<Image>() is { } image) Start(Fade(image));
    }

    IEnumerator<Wait> Fade(Image image)
    {
        // Read once at full alpha, so that no opacity left by an earlier run carries over.
        var color = image.Color with { A = 255 };
        image.Enabled = true;
        yield return Wait.Over(_1stTime, share => image.Color = color.Fade(float.Lerp(_startAlpha, _midAlpha, share)));
        yield return Wait.Over(_2ndTime, share => image.Color = color.Fade(float.Lerp(_midAlpha, _endAlpha, share)));
        // Hides the image even if _endAlpha is above 0; the next run enables it again.
        image.Enabled = false;
    }
}
