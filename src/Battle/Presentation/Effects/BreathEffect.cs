/*
 * Draws a glow and a ring on the ground in two phases that are split at GatheringShare. While the
 * light gathers, the ring shrinks and streaks run towards the chest. Afterwards only the ground
 * parts remain, and the ring widens while it fades.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect that announces a skill: light gathers in the unit, then leaves it as a ring.</summary>
public sealed class BreathEffect : Effect
{
    public Color Color { get; set; } = new(255, 200, 56);

    public float Size { get; set; } = 1;

    public override void Draw(Quads quads)
    {
        const float GatheringShare = 0.62f; // Share of the duration in which the light gathers.
        Vector3 at = Transform.Position;
        float t = Progress;
        float size = Size;
        var color = Color.ToVector();
        bool isGathering = t < GatheringShare;
        // Only one of these changes in each phase. At t = 0.31 drawn is 0.5 and left is 1; at t =
        // 0.81 drawn is 1 and left is 0.5.
        float drawn = MathF.Min(1, t / GatheringShare), left = Math.Clamp((1 - t) / (1 - GatheringShare), 0, 1);
        // Both phases meet at 0.8 * size, so the ring doesn't jump when it turns outwards. With
        // left = 0.5 it is already 1.925 * size wide.
        float wide = size * float.Lerp(isGathering ? 2.1f : 2.3f, 0.8f, isGathering ? EaseOut(drawn) : left * left);
        quads.Ground(EffectSprite.Soft, at + new Vector3(0, 0.05f, 0), size * 1.5f, size * 1.5f, 0,
            Quads.Rgba(color, 0.75f * drawn * left, 0.5f));
        float edge = wide * 1.05f, shown = MathF.Min(drawn * 3, left);
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.06f, 0), edge, edge, 0,
            Quads.Rgba(color * 0.35f, 0.8f * shown));
        quads.Ground(EffectSprite.Ring, at + new Vector3(0, 0.07f, 0), wide, wide, 0,
            Quads.Rgba(Lighten(color, 0.45f), shown));
        if (!isGathering) return;
        var chest = at + new Vector3(0, 0.95f * size, 0);
        for (int i = 0; i < 14; i++)
        {
            // Noise delays each streak. With noise 0.5 it starts when drawn is 1/6 and arrives at
            // 5/6, after which it is skipped.
            float way = Math.Clamp(drawn * 1.5f - 0.5f * Noise(i, 3), 0, 1);
            if (way >= 1) continue;
            // The square makes the streak faster as it nears the chest, while its tail grows
            // longer.
            float near = size * 2 * (1 - way * way), far = near + 0.6f * size * (0.3f + way);
            float a = i * MathF.Tau / 14 + Noise(i);
            var side = new Vector3(MathF.Cos(a), MathF.Sin(a) * 0.8f, -0.2f);
            quads.Line(EffectSprite.Spark, chest + side * near, chest + side * far, 0.075f * size,
                Quads.Rgba(Vector3.One, way), Quads.Rgba(color, way * 0.8f));
        }
    }
}
