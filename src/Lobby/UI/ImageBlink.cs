namespace Fablemarch.Lobby;

public sealed class ImageBlink : Component
{
    const float ShortestDelay = 0.1f; // In seconds. Shorter delays in templates are replaced by this one.

    /// <summary>Seconds between showing and hiding the image; at least <see cref="ShortestDelay"/>.</summary>
    public float Delay { get; set; }

    public bool Starting { get; private set; }

    Image Image => Object.Get<Image>()!;

    [FixedName] public void StartBlinking()
    {
        StopAll();
        Starting = true;
        Start(Blink());
    }

    public void StopBlinking()
    {
        Starting = false;
        StopAll();
        Show(true);
    }

    protected override void OnHide() => StopBlinking();

    IEnumerator<Wait> Blink()
    {
        while (true)
        {
            Show(Image.Color.A == 0);
            yield return Wait.Seconds(MathF.Max(Delay, ShortestDelay));
        }
    }

    void Show(bool isShown) => Image.Color = Image.Color with { A = isShown ? byte.MaxValue : byte.MinValue };
}
