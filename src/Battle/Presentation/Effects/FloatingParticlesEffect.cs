using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a buff: a few particles in its colour that rise, fall, circle or stay.</summary>
public sealed class FloatingParticlesEffect : Effect
{
    const float OutlineWidth = 0.035f; // Metres by which the dark shape behind a particle is larger.

    public enum ParticleMotion { Rise, Fall, Circle, Hold }

    public FloatingParticlesEffect() => Length = 1.5f;

    public EffectSprite What { get; set; } = EffectSprite.Leaf;

    public ParticleMotion Moves { get; set; }

    public Color Color { get; set; } = new(255, 217, 128);

    public int Count { get; set; } = 8;

    public float Size { get; set; } = 0.14f;

    public float Radius { get; set; } = 0.55f;

    /// <summary>Distance that the particles rise or fall.</summary>
    public float High { get; set; } = 1.6f;

    /// <summary>
    /// Distance of the particles behind their object, as seen from the camera, so that they don't hide who stands
    /// there.
    /// </summary>
    public float Behind { get; set; }

    public override void Draw(Quads quads)
    {
        var (at, color) = (Transform.Position + new Vector3(0, 0, Behind), Color.ToVector());
        float phase = Progress * MathF.Tau;
        // Without a repetition, many particles are still on their way at the end.
        float whole = Color.A / 255f * (Repeats ? 1 : MathF.Min(1, Progress * 10) * Fade(Progress, 0.7f));
        for (int i = 0; i < Count; i++)
        {
            float turn = i * MathF.Tau / Count, shown = whole;
            Vector3 place;
            if (Moves is ParticleMotion.Rise or ParticleMotion.Fall)
            {
                float s = (Progress + Noise(i, 1)) % 1;
                float risen = Moves == ParticleMotion.Rise ? s : 1 - s;
                place = OnCircle(turn, Radius * (0.5f + 0.5f * Noise(i, 2)), risen * High);
                shown *= MathF.Min(1, s * 6) * MathF.Min(1, (1 - s) * 3);
            }
            else
            {
                if (Moves == ParticleMotion.Circle) turn += phase;
                place = OnCircle(turn, Radius, 0.06f * MathF.Sin(turn * 2 + phase));
            }
            float size = Size * (0.85f + 0.15f * MathF.Sin(phase + i));
            float lean = Moves == ParticleMotion.Hold ? 0 : 0.35f * MathF.Sin(phase + i * 2);
            quads.Billboard(What, at + place, size + OutlineWidth, lean, Quads.Rgba(color * 0.3f, shown));
            quads.Billboard(What, at + place + new Vector3(0, 0, -0.01f), size, lean,
                Quads.Rgba(Lighten(color, 0.15f), shown));
        }
    }
}
