using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of paper scraps and torn pages that fly up in a ring and fall back to the ground.</summary>
public sealed class ScrapsEffect : Effect
{
    const int ScrapCount = 70; // Number of scraps of paper.

    public ScrapsEffect() => Length = 2.6f;

    public Color Color { get; set; } = new(255, 248, 231);

    public Color Other { get; set; } = new(242, 182, 60);

    public float Size { get; set; } = 1;

    public override void Draw(Quads quads)
    {
        Vector3 at = Transform.Position;
        float age = Age;
        float size = Size;
        for (int i = 0; i < ScrapCount; i++)
        {
            float turn = Noise(i, 1) * MathF.Tau, far = (0.4f + 2.4f * Noise(i, 2)) * size * EaseOut(age / 0.7f),
                leap = (1.1f + 2.6f * Noise(i, 3)) * size;
            float high = leap * EaseOut(age / 0.45f) - MathF.Max(0, age - 0.3f) * (0.7f + 0.8f * Noise(i, 4)) * size;
            if (high < 0.03f) continue;
            float sway = 0.25f * MathF.Sin(age * 4 + i) * size;
            var place = at + new Vector3(MathF.Cos(turn) * far + sway, high, MathF.Sin(turn) * far * 0.5f);
            var color = (i % 3 == 0 ? Other : Color).ToVector() * (0.86f + 0.14f * MathF.Cos(age * 6 + i));
            quads.Billboard(i % 4 == 0 ? EffectSprite.Page : EffectSprite.Shard, place,
                (i % 4 == 0 ? 0.17f : 0.1f) * size, age * (4 * Noise(i, 5) - 2) + i,
                Quads.Rgba(color, Fade(age / Length, 0.7f)), 0.35f + 0.65f * MathF.Abs(MathF.Cos(age * 5 + i * 2)));
        }
    }
}
