/*
 * Draws lightning that strikes the effect's position, at the moment given by Progress: a dark
 * burst, a jagged bolt in two layers, and sparks that fly outwards. Draw stores nothing between
 * frames. The local function Bend computes the bolt's corners from the seed, so both layers follow
 * the same path.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of lightning: a dark flash, and a bolt from above that changes its shape twice.</summary>
public sealed class ZigzagEffect : Effect
{
    const int BendCount = 6; // Number of straight pieces of which the lightning consists.

    public Color Color { get; set; } = new(255, 92, 128);

    public float Size { get; set; } = 1;

    public override void Draw(Quads quads)
    {
        Vector3 at = Transform.Position + new Vector3(0, 0, -0.9f);
        float t = Progress;
        float size = Size;
        var color = Color.ToVector();
        float left = 1 - t;
        // The jump at t = 0.3 gives bolt and sparks a new shape: with Id 75, the seed is 4 and
        // then 11.
        int seed = Id % 71 + (t < 0.3f ? 0 : 7);
        uint dark = Quads.Rgba(0.12f, 0.08f, 0.16f, left * 0.8f);
        quads.Billboard(EffectSprite.Burst, at + new Vector3(0, 0, 0.1f), size * (0.4f + 0.4f * EaseOut(t * 3)), seed,
            dark);
        if (t < 0.75f)
            for (int layer = 0; layer < 2; layer++)
            {
                var wide = layer == 0 ? 0.11f : 0.05f;
                var ink = layer == 0 ? Quads.Rgba(color, left) : Quads.Rgba(1, 1, 0.94f, left, 0.5f);
                for (int i = 0; i < BendCount; i++)
                {
                    quads.Line(EffectSprite.Full, Bend(i), Bend(i + 1), size * wide, ink, ink);
                    // Covers the joint between two straight pieces.
                    quads.Billboard(EffectSprite.Dot, Bend(i + 1), size * wide * 0.55f, 0, ink);
                }
            }
        for (int i = 0; i < 6; i++)
        {
            var spark = at + RandomDirection(i, seed) * size * EaseOut(t) * 1.1f;
            quads.Billboard(EffectSprite.Spark, spark, size * 0.16f * left, i, Quads.Rgba(color, left, 0.5f));
        }

        Vector3 Bend(int i)
        {
            // Corners alternate between left (even) and right (odd). The last has no offset, so
            // the bolt ends exactly at the target, while corner 0 is 6 * 0.42 = 2.52 sizes above
            // it.
            float x = i == BendCount ? 0 : (i % 2 - 0.5f) * (0.35f + 0.5f * Noise(i, seed));
            return at + new Vector3(x, (BendCount - i) * 0.42f, 0) * size;
        }
    }
}
