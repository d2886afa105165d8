/*
 * Draws a flying shot every frame from where its object is and, when it has an FxThrow, from where
 * that flight began. Draw asks Seen for the point to show, lays a fading tail back toward the
 * start, then stacks four billboards as the head. No position is kept between frames, so the
 * picture follows the flight by itself.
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
        var (flight, color) = (Object.Get<FxThrow>(), Color.ToVector());
        var at = flight != null ? Seen(flight) : Transform.Position;
        var come = flight != null ? at - flight.startPos : Vector3.Zero;
        // Without a flight, or at its very start, there is no way to normalize, so the zero vector
        // skips the tail. The tail never reaches behind the start: after 0.5 it is 0.5 long, after
        // 5 it is 1.3.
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

    /// <summary>A flight ends where its target stands; what is seen of it goes to the chest.</summary>
    static Vector3 Seen(FxThrow flight)
    {
        var (at, start) = (flight.Transform.Position, flight.startPos);
        if (flight.target == null || flight.target.Get<Figure>() is not { Model: { } model } figure) return at with { Y = start.Y };
        var end = flight.target.Transform.Position;
        float way = Vector3.Distance(start with { Y = 0 }, end with { Y = 0 }), come = Vector3.Distance(start with { Y = 0 }, at with { Y = 0 });
        float aim = model.HasBone("chest") ? figure.At("chest").Y : end.Y + model.Height * figure.Size / 2;
        // Height follows the share of the ground way covered: from 1 to an aim of 2, halfway gives
        // 1.5. Min holds a target that comes closer at the aim, and a way of 0 takes the aim at
        // once.
        return at with { Y = float.Lerp(start.Y, aim, way > 0 ? MathF.Min(1, come / way) : 1) };
    }
}
