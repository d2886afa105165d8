/*
 * Draws three billboards at the object's position, a soft glow and two sparks in the same slow
 * rotation, all scaled by one curve.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a flash in a hero's eye.</summary>
public sealed class GlintEffect : Effect
{
    public GlintEffect() => Length = 0.4f;

    public Color Color { get; set; } = new(255, 248, 231);

    public float Size { get; set; } = 0.3f;

    public override void Draw(Quads quads)
    {
        var (at, t) = (Transform.Position, Progress);
        // Half a sine wave: the size peaks at Size when the eased progress is 0.5.
        float grow = MathF.Sin(EaseOut(t) * MathF.PI) * Size;
        quads.Billboard(EffectSprite.Soft, at, grow * 1.2f, 0, Quads.Rgba(Color.ToVector(), 0.35f, 0.8f));
        quads.Billboard(EffectSprite.Spark, at, grow * 1.5f, t * 1.6f, Quads.Rgba(Color.ToVector(), 1));
        quads.Billboard(EffectSprite.Spark, at, grow * 0.8f, t * 1.6f + MathF.PI / 4, Quads.Rgba(Vector3.One, 1));
    }
}
