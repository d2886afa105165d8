using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect that announces a skill: light gathers in the unit, then leaves it as a ring.</summary>
public sealed class BreathEffect : Effect
{
    public Color Color { get; set; } = new(255, 200, 56);

    public float Size { get; set; } = 1;

    public override void Draw(Quads quads)
    {
        const float GatheringShare = 0.62f; // Share of the duration in which the light gathers.
        Vector3 at = Transform.Position;
        float t = Progress;
        float size = Size;
        var color = Color.ToVector();
        var (chest, light) = (at + new Vector3(0, 0.95f * size, 0), Vector3.Lerp(color, Vector3.One, 0.45f));
        float drawn = MathF.Min(1, t / GatheringShare), left = Math.Clamp((1 - t) / (1 - GatheringShare), 0, 1),
            wide = size
                * (t < GatheringShare ? float.Lerp(2.1f, 0.8f, EaseOut(drawn)) : float.Lerp(2.3f, 0.8f, left * left));
        quads.Ground(EffectSprite.Soft, at + new Vector3(0, 0.05f, 0), size * 1.5f, size * 1.5f, 0,
            Quads.Rgba(color, 0.75f * drawn * left, 0.5f));
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.06f, 0), wide * 1.05f, wide * 1.05f, 0,
            Quads.Rgba(color * 0.35f, 0.8f * MathF.Min(drawn * 3, left)));
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.07f, 0), wide, wide, 0,
            Quads.Rgba(light, MathF.Min(drawn * 3, left)));
        for (int i = 0; i < 14 && t < GatheringShare; i++)
        {
            float way = Math.Clamp(drawn * 1.5f - 0.5f * Noise(i, 3), 0, 1), far = size * 2 * (1 - way * way),
                a = i * MathF.Tau / 14 + Noise(i);
            var side = new Vector3(MathF.Cos(a), MathF.Sin(a) * 0.8f, -0.2f);
            if (way < 1)
                quads.Line(EffectSprite.Spark, chest + side * far, chest + side * (far + 0.6f * size * (0.3f + way)),
                    0.075f * size, Quads.Rgba(Vector3.One, way), Quads.Rgba(color, way * 0.8f));
        }
    }
}
