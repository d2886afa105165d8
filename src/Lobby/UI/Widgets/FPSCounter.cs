namespace Fablemarch.Lobby;

/// <summary>
/// Shows in its own label how many pictures the window draws per second. The game itself always computes 60 frames.
/// </summary>
public sealed class FPSCounter : Component
{
    const double FpsMeasurePeriod = 0.5; // Real seconds over which the frame rate is measured.

    int countAtStart;
    double start; // Real time at which the measurement began. 0 if it hasn't begun.

    public int _currentFps { get; private set; }

    protected override void OnShow()
    {
        start = 0;
        Object.Get<Label>()?.Text = "";
    }

    protected override void OnFrame()
    {
        double passed = Clock.RealNow - start;
        if (start > 0 && passed < FpsMeasurePeriod) return;
        if (start > 0)
        {
            _currentFps = (int)Math.Round((Loop.View.PictureCount - countAtStart) / passed);
            Object.Get<Label>()?.Show(_currentFps, "0' FPS'");
        }
        (countAtStart, start) = (Loop.View.PictureCount, Clock.RealNow);
    }
}
