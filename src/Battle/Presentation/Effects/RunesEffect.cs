using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a magic hit: a ring of symbols closes around the target and breaks into letters.</summary>
public sealed class RunesEffect : Effect
{
    const int LetterCount = 8; // Number of letters into which the ring breaks.

    public Color Color { get; set; } = new(197, 139, 255);

    public float Size { get; set; } = 1;

    public override void Draw(Quads quads)
    {
        Vector3 at = Transform.Position + new Vector3(0, 0, -0.9f);
        float t = Progress;
        float size = Size;
        var color = Color.ToVector();
        at.Y = MathF.Max(at.Y, size); // Otherwise the ground would cut the ring.
        float closing = EaseOut(t * 3.5f), scatter = EaseOut((t - 0.25f) * 1.6f), ring = 1 - scatter;
        quads.Billboard(EffectSprite.Soft, at, size * (1 - t), 0, Quads.Rgba(color, 0.8f * (1 - t), 0.7f));
        quads.Billboard(EffectSprite.Rune, at, size * (1.5f - 0.7f * closing + 0.05f), t * 3,
            Quads.Rgba(color * 0.3f, ring));
        quads.Billboard(EffectSprite.Rune, at, size * (1.5f - 0.7f * closing), t * 3,
            Quads.Rgba(Lighten(color, 0.4f), ring, 0.4f));
        for (int i = 0; i < LetterCount && scatter > 0; i++)
        {
            float a = i * MathF.Tau / LetterCount + Id, fade = Fade(t, 0.5f);
            var way = new Vector3(MathF.Cos(a), MathF.Sin(a) * 0.8f, 0);
            var p = at + way * size * (0.7f + 0.8f * scatter);
            quads.Billboard(EffectSprite.Shard, p, size * 0.2f, a + t * 5, Quads.Rgba(color * 0.3f, fade));
            quads.Billboard(EffectSprite.Shard, p, size * 0.15f, a + t * 5,
                Quads.Rgba(Lighten(color, 0.5f), fade, 0.3f));
        }
    }
}
