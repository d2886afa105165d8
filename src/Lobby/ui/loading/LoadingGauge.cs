namespace Fablemarch.Lobby;

/// <summary>How far a load has come: the bar follows softly, so that no step is seen.</summary>
public sealed class LoadingGauge : Component
{
    const float Haste = 6;

    float shown;

    protected override void OnShow() => shown = 0;

    protected override void OnFrame()
    {
        float now = GameMaster.Instance.LoadingGauge;
        shown = now < shown ? now : shown + (now - shown) * MathF.Min(1, Haste * Clock.RealDelta);
        Object.Get<Image>()!.Amount = shown;
    }
}
