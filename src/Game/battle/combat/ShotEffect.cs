/*
 * Draws a shot from its object's current place and the start that its FxThrow holds. Nothing is
 * kept between frames, so the tail is a straight line towards the start even if the path was
 * curved.
 */
namespace Fablemarch.Game;

/// <summary>A shot where its object is now: a bright head and a tail back along the way it has come.</summary>
public sealed class ShotEffect : Effect
{
    public ShotEffect() => Length = 0;

    public Color Color { get; set; } = new(255, 92, 128);

    public float Size { get; set; } = 0.22f;

    public override void Draw(Quads quads)
    {
        const float Tail = 1.3f;
        const int Pieces = 6;
        var (at, color) = (Transform.Position, Color.ToVector());
        var come = at - (Object.Get<FxThrow>()?.startPos ?? at);
        // The tail is at most as long as the way flown, so it never reaches behind the start.
        // Without an FxThrow, or before the first move, there is none: normalizing a zero vector
        // would give NaN.
        var back = come == Vector3.Zero ? Vector3.Zero : -Vector3.Normalize(come) * MathF.Min(Tail, come.Length());
        for (int i = 0; i < Pieces && back != Vector3.Zero; i++)
        {
            float from = i / (float)Pieces, to = (i + 1f) / Pieces;
            quads.Line(Stamps.Full, at + back * from, at + back * to, Size * 0.5f * (1 - from), Quads.Rgba(color, (1 - from) * 0.85f, 0.4f), Quads.Rgba(color, (1 - to) * 0.85f, 0.4f));
        }
        quads.Billboard(Stamps.Soft, at, Size * 2.4f, 0, Quads.Rgba(color, 0.8f, 0.8f));
        quads.Billboard(Stamps.Burst, at, Size * 1.2f, Age * 20, Quads.Rgba(color * 0.45f, 1));
        quads.Billboard(Stamps.Burst, at, Size, Age * 20, Quads.Rgba(color, 1));
        quads.Billboard(Stamps.Dot, at, Size * 0.5f, 0, Quads.Rgba(1, 1, 0.96f, 1));
    }
}
