using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>The warm air round lights: candles, windows, lamps. All lights of a place are one effect: <c>points="-3 1 0; 3 1 0"</c>.</summary>
public sealed class CandleEffect : Effect
{
    public CandleEffect() => Length = 0;

    public List<Vector3> Points { get; set; } = [];

    public float Size { get; set; } = 0.9f;

    public Color Color { get; set; } = new(255, 190, 92);

    /// <summary>How much of it falls on the ground, which lies at the height of its object.</summary>
    public float Pool { get; set; } = 1;

    /// <summary>From 0 to 1: how bright it is.</summary>
    public float Light { get; set; } = 0.5f;

    public override void Draw(Quads quads)
    {
        var color = Color.ToVector();
        for (int i = 0; i < Points.Count; i++)
        {
            float flicker = 0.9f + 0.07f * MathF.Sin(Age * 7 + i * 2.3f) + 0.05f * MathF.Sin(Age * 13.7f + i), size = Size * flicker;
            var at = Transform.Position + Points[i];
            if (Pool > 0) quads.Ground(Stamps.Soft, at with { Y = Transform.Position.Y + 0.04f }, size * 1.9f * Pool, size * 1.5f * Pool, 0, Quads.Rgba(color, Light * 0.5f, 1));
            quads.Billboard(Stamps.Soft, at, size, 0, Quads.Rgba(color, Light * 0.7f, 1));
            quads.Billboard(Stamps.Soft, at, size * 0.32f, 0, Quads.Rgba(1, 0.95f, 0.78f, Light, 1));
        }
    }
}
