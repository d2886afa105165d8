using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>
/// Particle effect: small flames behind the blade of a weapon of super rank. They must not hide the hero's face.
/// </summary>
public sealed class GlowEffect : Effect
{
    float lastSpark; // Age at which flames could last begin. After a fight, the last ones burn down.

    public GlowEffect() => Length = 0;

    /// <summary>Strength of the effect, from 1 to 3, which is also the number of flames.</summary>
    public int Strength { get; set; } = 1;

    public Color Color { get; set; } = new(255, 138, 40);

    /// <summary>Length of the weapon along which the flames appear.</summary>
    public float Reach { get; set; } = 0.95f;

    protected override void OnShow()
    {
        base.OnShow();
        lastSpark = float.MinValue; // Heroes who return after a fight have no flames.
    }

    public override void Draw(Quads quads)
    {
        const float FlameSeconds = 1.1f; // Seconds for which each flame burns.
        const float Behind = 0.07f; // Metres by which the flames are farther from the camera than the weapon.
        const float Rise = 0.15f; // Metres by which a flame rises.
        if (Age <= 0) return; // The hand that holds the weapon isn't at its place yet.
        if (!IBattleState.Current.IsFightOver) lastSpark = Age;
        var (hand, color) = (Object.GetAbove<BoneAttachment>(), Color.ToVector());
        uint outer = Quads.Rgba(Lighten(color, 0.25f), 1), inner = Quads.Rgba(Lighten(color, 0.7f), 1);
        for (int i = 0; i < Strength; i++)
        {
            float s = (Age / FlameSeconds + (float)i / Strength) % 1; // Share of the flame's life that has passed.
            if (Age - s * FlameSeconds > lastSpark) continue;
            float size = (0.1f + 0.015f * Strength) * MathF.Min(1, s * 6) * MathF.Min(1, 2.2f * (1 - s));
            var along = new Vector3(0, (0.4f + 0.6f * (i + 0.5f) / Strength) * Reach, 0);
            var start = hand != null ? hand.At(Transform, along) : Transform.Position + along;
            var at = start + new Vector3((Noise(i, 3) - 0.5f) * 0.12f, s * Rise, Behind);
            quads.Billboard(EffectSprite.Flame, at, size, 0, outer, 1.4f);
            quads.Billboard(EffectSprite.Dot, at - new Vector3(0, size * 0.5f, 0.01f), size * 0.3f, 0, inner);
        }
    }
}
