/*
 * Each showing starts one routine that leads the image's alpha from _startAlpha through _midAlpha
 * to _endAlpha and then disables the image.
 */
namespace Fablemarch.Game;

/// <summary>Fades its image in and out each time it is shown.</summary>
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
        // The previous run left its end alpha in the image's colour, so the base starts from full
        // alpha again.
        var color = image.Color with { A = 255 };
        image.Enabled = true;
        // A time of 0 skips the loop, and with it the division by zero.
        for (double begun = Clock.Now; Clock.Now - begun < _1stTime;)
        {
            image.Color = color.Fade(float.Lerp(_startAlpha, _midAlpha, (float)(Clock.Now - begun) / _1stTime));
            yield return Wait.Frame;
        }
        for (double begun = Clock.Now; Clock.Now - begun < _2ndTime;)
        {
            image.Color = color.Fade(float.Lerp(_midAlpha, _endAlpha, (float)(Clock.Now - begun) / _2ndTime));
            yield return Wait.Frame;
        }
        // The loop stops before its share reaches 1, so the exact end value is set here.
        image.Color = color.Fade(_endAlpha);
        image.Enabled = false;
    }
}
