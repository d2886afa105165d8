using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a ring on the ground that marks a selected unit, or the place of the next hit.</summary>
public sealed class GroundRingEffect : Effect
{
    public GroundRingEffect() => Length = 0;

    public Color Color { get; set; } = new(255, 200, 56);

    public float Radius { get; set; } = 0.9f;

    /// <summary>Rotation speed of the ring, in turns per second.</summary>
    public float Spin { get; set; } = 0.1f;

    public override void Draw(Quads quads)
    {
        var (at, color) = (Transform.Position, Color.ToVector());
        float radius = Radius * (1 + 0.04f * MathF.Sin(Age * 4)), edge = radius * 1.06f;
        float turn = Age * Spin * MathF.Tau;
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.05f, 0), edge, edge, 0, Quads.Rgba(color * 0.35f, 0.8f));
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.055f, 0), radius, radius, turn,
            Quads.Rgba(Lighten(color, 0.25f), 1));
    }
}
