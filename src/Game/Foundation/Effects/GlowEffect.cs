using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>
/// Particle effect: sparks that rise along a weapon of super rank. At the highest strength they look like a flame.
/// </summary>
public sealed class GlowEffect : Effect
{
    public GlowEffect() => Length = 0;

    /// <summary>Strength of the effect, from 1 (a few sparks) to 3 (a flame).</summary>
    public int Strength { get; set; } = 1;

    public Color Color { get; set; } = new(255, 138, 40);

    /// <summary>Length of the weapon along which the sparks appear.</summary>
    public float Reach { get; set; } = 0.95f;

    public override void Draw(Quads quads)
    {
        const float SparkSeconds = 0.9f; // Seconds for which each spark glows.
        var (hand, color) = (Object.GetAbove<BoneAttachment>(), Color.ToVector());
        for (int i = 0; i < 4 + Strength * 5; i++)
        {
            float s = (Age / SparkSeconds + Noise(i, 1)) % 1; // Share of the spark's life that has passed.
            float fade = MathF.Min(1, s * 5) * (1 - s);
            float size = (0.05f + 0.03f * Strength) * (1 - s * 0.6f);
            var along = new Vector3(0, (0.1f + 0.85f * Noise(i, 2)) * Reach, 0);
            var start = hand != null ? hand.At(Transform, along) : Transform.Position + along;
            var at = start + new Vector3((Noise(i, 3) - 0.5f) * 0.16f, s * 0.12f * Strength, -0.08f);
            if (Strength > 2)
                quads.Billboard(EffectSprite.Soft, at, size * 2.2f, 0, Quads.Rgba(color, fade * 0.4f, 0.7f));
            quads.Billboard(EffectSprite.Spark, at, size * 1.3f, Noise(i, 4) * 3, Quads.Rgba(color, fade), 1.6f);
            quads.Billboard(EffectSprite.Dot, at, size * 0.45f, 0, Quads.Rgba(1, 1, 0.86f, fade));
        }
    }
}
