/*
 * Draws a hit in layers, slightly in front of the object: a short star, nine outlined lines and a
 * ring. Size and Force together scale the shapes, and the remaining share of the duration thins
 * and fades the lines and fades the ring.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a heavy hit: a white star for two frames, lines that fly apart, and a ring.</summary>
public sealed class ClashEffect : Effect
{
    public Color Color { get; set; } = new(255, 200, 56);

    public float Size { get; set; } = 1.2f;

    /// <summary>Factor for the size. It depends on the damage.</summary>
    [NotCopied]
    public float Force { get; set; } = 1;

    public override void Draw(Quads quads)
    {
        Vector3 at = Transform.Position + new Vector3(0, 0, -0.5f);
        float t = Progress;
        float size = Size * Force;
        // The seed comes from the Id and not from time, so the star and lines keep their angles
        // while they are shown, yet effects can differ from each other.
        int seed = Id % 89;
        var color = Color.ToVector();
        float left = 1 - t, turn = Noise(seed) * 3;
        // The star depends on progress, not on a count of frames: it lasts a quarter of Length.
        if (t < 0.25f)
        {
            quads.Billboard(EffectSprite.Burst, at, size * 0.62f, turn, Quads.Rgba(color * 0.25f, 1));
            quads.Billboard(EffectSprite.Burst, at, size * 0.54f, turn, Quads.Rgba(1, 1, 0.94f, 1));
        }
        for (int i = 0; i < 9; i++)
        {
            float a = turn + i * MathF.Tau / 9 + 0.3f * Noise(i, seed);
            var way = new Vector3(MathF.Cos(a), MathF.Sin(a), 0);
            float near = size * (0.45f + 1.1f * EaseOut(t));
            // Lines shorten as they fly outwards. With noise 0.5 and half of the time left, one is
            // 0.375 * size long.
            float far = near + size * (0.5f + 0.5f * Noise(i, 4)) * left;
            Vector3 from = at + way * near, to = at + way * far;
            uint edge = Quads.Rgba(color * 0.25f, left);
            quads.Line(EffectSprite.Spark, from, to, size * 0.13f * left, edge, edge);
            quads.Line(EffectSprite.Spark, from, to, size * 0.08f * left, Quads.Rgba(1, 1, 0.9f, left),
                Quads.Rgba(color, left));
        }
        quads.Billboard(EffectSprite.Ring, at, size * (0.5f + 1.3f * EaseOut(t)), 0,
            Quads.Rgba(1, 1, 0.94f, 0.7f * left * left));
    }
}
