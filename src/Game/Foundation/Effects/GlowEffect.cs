using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>
/// Particle effect: small flames behind the blade of a weapon of super rank. They must not hide the hero's face.
/// </summary>
public sealed class GlowEffect : Effect
{
    public GlowEffect() => Length = 0;

    /// <summary>Strength of the effect, from 1 (a few flames) to 3 (many).</summary>
    public int Strength { get; set; } = 1;

    public Color Color { get; set; } = new(255, 138, 40);

    /// <summary>Length of the weapon along which the flames appear.</summary>
    public float Reach { get; set; } = 0.95f;

    public override void Draw(Quads quads)
    {
        const float FlameSeconds = 0.8f; // Seconds for which each flame burns.
        const float Behind = 0.07f; // Metres by which the flames are farther from the camera than the weapon.
        const float Outline = 0.016f; // Metres by which the dark shape behind a flame is larger.
        var (hand, color) = (Object.GetAbove<BoneAttachment>(), Color.ToVector());
        uint dark = Quads.Rgba(color * 0.35f, 1), light = Quads.Rgba(Lighten(color, 0.7f), 1);
        for (int i = 0; i < 2 + Strength * 2; i++)
        {
            float s = (Age / FlameSeconds + Noise(i, 1)) % 1; // Share of the flame's life that has passed.
            float size = (0.07f + 0.014f * Strength) * MathF.Min(1, s * 5) * (1 - s);
            var along = new Vector3(0, (0.25f + 0.7f * Noise(i, 2)) * Reach, 0);
            var start = hand != null ? hand.At(Transform, along) : Transform.Position + along;
            var at = start + new Vector3((Noise(i, 3) - 0.5f) * 0.14f, s * 0.16f, Behind);
            quads.Billboard(EffectSprite.Leaf, at, size + Outline * MathF.Min(1, 8 * size), MathF.PI, dark, 1.5f);
            quads.Billboard(EffectSprite.Leaf, at - new Vector3(0, 0, 0.005f), size, MathF.PI, Quads.Rgba(color, 1),
                1.5f);
            quads.Billboard(EffectSprite.Dot, at - new Vector3(0, size * 0.4f, 0.01f), size * 0.4f, 0, light);
        }
    }
}
