namespace Fablemarch.Game;

/// <summary>
/// What a figure does while it only stands about in a place of the lobby: <c>&lt;Pastime clip="cheer" from="0.4"/&gt;</c>.
/// Each begins at another moment, so that nobody breathes in step.
/// </summary>
public sealed class Pastime : Component
{
    public string Clip { get; set; } = "idle";

    /// <summary>Seconds into the clip at which it begins.</summary>
    public float From { get; set; }

    public float Pace { get; set; } = 1;

    /// <summary>From 0 to 1: how far its colours are gone, as in one who is asleep.</summary>
    public float Grey { get; set; }

    /// <summary>How much it grows with each breath; for the great ones, whose sleep is seen from afar.</summary>
    public float Breath { get; set; }

    Vector3 size;

    protected override void OnFirstFrame()
    {
        size = Transform.LocalScale;
        if (Object.Get<Figure>() is { } figure && Grey > 0) figure.Material = figure.Material with { Grey = Grey };
        if (Object.GetOrAdd<ClipPlayer>().Play(Clip) is { } state) (state.Time, state.Speed) = (From, Pace);
    }

    protected override void OnFrame()
    {
        if (Breath > 0) Transform.LocalScale = size * new Vector3(1 + Breath * 0.4f * Swell, 1 + Breath * Swell, 1 + Breath * 0.4f * Swell);
    }

    float Swell => MathF.Sin((float)Clock.Now * 1.3f + From);
}
