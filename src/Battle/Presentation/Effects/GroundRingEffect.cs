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
        float breath = 1 + 0.04f * MathF.Sin(Age * 4);
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.05f, 0), Radius * breath * 1.06f, Radius * breath * 1.06f,
            0, Quads.Rgba(color * 0.35f, 0.8f));
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.055f, 0), Radius * breath, Radius * breath,
            Age * Spin * MathF.Tau, Quads.Rgba(Vector3.Lerp(color, Vector3.One, 0.25f), 1));
    }
}
