/*
 * Draws scraps whose place, tilt and light are worked out anew in each call from the effect's age
 * and the noise of the scrap's index. Nothing is stored between frames, so a change to a formula
 * moves the whole path of a scrap.
 */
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
            float leap = (1.1f + 2.6f * Noise(i, 3)) * size * EaseOut(age / 0.45f);
            // The fall starts after 0.3 seconds and is subtracted from the leap. With noise 0.5
            // and size 1, a scrap has lost 1.1 of its height at 1.3 seconds.
            float fall = MathF.Max(0, age - 0.3f) * (0.7f + 0.8f * Noise(i, 4)) * size;
            float high = leap - fall;
            // A landed scrap is left out, otherwise it would sink below the ground.
            if (high < 0.03f) continue;
            float turn = Noise(i, 1) * MathF.Tau, sway = 0.25f * MathF.Sin(age * 4 + i) * size;
            float far = (0.4f + 2.4f * Noise(i, 2)) * size * EaseOut(age / 0.7f);
            var place = at + new Vector3(MathF.Cos(turn) * far + sway, high, MathF.Sin(turn) * far * 0.5f);
            var color = i % 3 == 0 ? Other : Color;
            float light = 0.86f + 0.14f * MathF.Cos(age * 6 + i), lean = age * (4 * Noise(i, 5) - 2) + i;
            uint ink = Quads.Rgba(color.ToVector() * light, Fade(age / Length, 0.7f));
            var (sprite, half) = i % 4 == 0 ? (EffectSprite.Page, 0.17f) : (EffectSprite.Shard, 0.1f);
            quads.Billboard(sprite, place, half * size, lean, ink, Flip(age * 5 + i * 2));
        }
    }
}
