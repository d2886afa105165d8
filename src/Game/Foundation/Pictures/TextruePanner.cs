namespace Fablemarch.Game;

/// <summary>
/// Scrolls several layers of a picture endlessly at different speeds. The layers are child objects with fixed names.
/// </summary>
public sealed class TextruePanner : Component
{
    static readonly IReadOnlyList<string> names = ["Tex1", "Tex2", "Mask1", "Mask2", "Mask3"];

    readonly Image?[] layers = new Image?[names.Count];

    public Vector2 SpeedT1 { get; set; } = new(0.25f);

    public Vector2 SpeedT2 { get; set; } = new(0.25f);

    public Vector2 SpeedM1 { get; set; } = new(0.25f);

    public Vector2 SpeedM2 { get; set; } = new(0.25f);

    public Vector2 SpeedM3 { get; set; } = new(0.25f);

    protected override void OnCreate()
    {
        for (int i = 0; i < layers.Length; i++) layers[i] = Object.Get<Image>(names[i]);
    }

    protected override void OnFrame()
    {
        ReadOnlySpan<Vector2> speeds = [SpeedT1, SpeedT2, SpeedM1, SpeedM2, SpeedM3];
        for (int i = 0; i < speeds.Length; i++)
            if (layers[i].OrNull() is { } layer) layer.Run(-Clock.Delta * speeds[i]);
    }
}
