namespace Fablemarch.Lobby;

/// <summary>
/// Shows the average number of pictures per second, measured over <see cref="frequency"/> seconds, in the label among
/// its child objects.
/// </summary>
public sealed class ShowFps : Component
{
    public float frequency { get; set; } = 0.5f;

    public int FramesPerSec { get; private set; }

    protected override void OnShow() => Start(Measure());

    IEnumerator<Wait> Measure()
    {
        var ui = Interface.Get(Loop);
        while (Object.GetBelow<Label>() is { } fpsText)
        {
            var (drawn, time) = (ui.DrawCount, Clock.RealNow);
            yield return Wait.RealSeconds(frequency);
            FramesPerSec = (int)Math.Round((ui.DrawCount - drawn) / (Clock.RealNow - time));
            fpsText.Show(FramesPerSec, "0' fps'");
        }
    }
}
