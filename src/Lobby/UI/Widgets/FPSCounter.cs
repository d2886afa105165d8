namespace Fablemarch.Lobby;

/// <summary>Shows the frames per second in its own label.</summary>
public sealed class FPSCounter : Component
{
    const double FpsMeasurePeriod = 0.5; // Real seconds over which the frame rate is measured.

    int _fpsAccumulator;
    double _fpsNextPeriod;

    public int _currentFps { get; private set; }

    protected override void OnShow() => (_fpsAccumulator, _fpsNextPeriod) = (0, Clock.RealNow + FpsMeasurePeriod);

    protected override void OnFrame()
    {
        _fpsAccumulator++;
        if (Clock.RealNow <= _fpsNextPeriod) return;
        _currentFps = (int)(_fpsAccumulator / FpsMeasurePeriod);
        _fpsAccumulator = 0;
        _fpsNextPeriod += FpsMeasurePeriod;
        Object.Get<Label>()?.Show(_currentFps, "0' FPS'");
    }
}
