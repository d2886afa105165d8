namespace Fablemarch.Game;

/// <summary>Somebody in the scenery does one thing again and again, at his own pace: <c>&lt;Acts clip="move" pace="0.6" from="0.3"/&gt;</c>.</summary>
public sealed class Acts : Component
{
    public string Clip { get; set; } = "idle";

    public float Pace { get; set; } = 1;

    /// <summary>How many seconds he has been at it already: nobody keeps step by chance.</summary>
    public float From { get; set; }

    protected override void OnShow()
    {
        if (Object.GetOrAdd<ClipPlayer>().Play(Clip) is not { } state) return;
        (state.Speed, state.Time) = (Pace, From);
    }
}
