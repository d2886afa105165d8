/*
 * Draws the light or dust around a hero after an upgrade, working out each piece anew from
 * Progress whenever Draw is called. Draw chooses the parts by What: dust alone, or rising rings
 * and stars, to which Gold adds a burst with flying pieces. No piece is stored between calls. Its
 * variation comes from Noise with its index, so it keeps a steady path only if equal arguments
 * give equal values. Positive Z counts as behind the hero, which several steps use to keep his
 * face visible.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Lobby;

/// <summary>
/// Visual effect around a hero after an upgrade: rising rings of light, a burst of gold, or dust after a failed
/// overclock.
/// </summary>
public sealed class HeroUpgradeEffect : Effect
{
    public enum Kind { Rings, Gold, Dust }

    const float HeadHeight = 2.1f; // Height to which the rings of light rise, in units.

    public HeroUpgradeEffect() => Length = 1.6f;

    public Kind What { get; set; }

    public Color Color { get; set; } = new(255, 216, 110);

    public override void Draw(Quads quads)
    {
        var (at, color) = (Transform.Position, Color.ToVector());
        if (What == Kind.Dust) DrawEnd(quads, at, color);
        else
        {
            DrawRings(quads, at, color);
            if (What == Kind.Gold) DrawSparks(quads, at, color);
        }
    }

    void DrawRings(Quads quads, Vector3 at, Vector3 color)
    {
        var white = Vector3.Lerp(color, Vector3.One, 0.75f);
        quads.Ground(EffectSprite.Soft, at + new Vector3(0, 0.03f, 0), 1.5f, 1.5f, 0,
            Quads.Rgba(color, 0.7f * Fade(Progress, 0.5f), 0.6f));
        for (int i = 0; i < 4; i++)
        {
            // The rings start 0.24 apart in t. Ring 3 starts at Progress 0.72 / 1.9 = 0.38 and
            // ends at 1.72 / 1.9 = 0.91, so the last one is gone before Progress reaches 1.
            float t = Progress * 1.9f - i * 0.24f;
            if (t is <= 0 or >= 1) continue;
            float radius = 0.95f - 0.2f * t, shown = MathF.Min(1, t * 6) * Fade(t, 0.55f);
            Band(quads, at + new Vector3(0, 0.05f + EaseOut(t) * HeadHeight, 0), radius, 0.16f, color, shown, 0);
            Band(quads, at + new Vector3(0, 0.03f + EaseOut(t) * HeadHeight, 0), radius * 1.01f, 0.035f, white, shown,
                shown);
        }
        for (int i = 0; i < 16; i++) DrawRisingStar(quads, at, color, white, i);
    }

    void DrawRisingStar(Quads quads, Vector3 at, Vector3 color, Vector3 white, int i)
    {
        float t = Progress * 1.5f - 0.4f * Noise(i, 5);
        if (t is <= 0 or >= 1) return;
        float turn = i * MathF.Tau / 16 + Noise(i), away = 0.65f + 0.45f * Noise(i, 2);
        var place = at + OnCircle(turn, away, t * HeadHeight * (0.6f + 0.6f * Noise(i, 4)));
        if (place.Z < at.Z + 0.2f && place.Y > at.Y + 0.95f) return; // Keeps the hero's face free.
        // Stars keep their full size until t is 2/3, then shrink to nothing at t = 1; at t = 0.9
        // the factor is 0.3.
        float shrinking = MathF.Min(1, (1 - t) * 3), size = (0.07f + 0.07f * Noise(i, 3)) * shrinking;
        quads.Billboard(EffectSprite.Star, place, size + 0.03f, t * 2, Quads.Rgba(color * 0.55f, 1));
        quads.Billboard(EffectSprite.Star, place, size, t * 2, Quads.Rgba(white, 1));
    }

    /// <summary>
    /// Draws a ring of light around the hero. Above his chest, only the half behind him is drawn, so that his face
    /// stays visible.
    /// </summary>
    static void Band(Quads quads, Vector3 at, float radius, float high, Vector3 color, float foot, float top)
    {
        const int Segments = 28; // Number of straight pieces from which a ring is drawn.
        // This is 1 up to a height of 0.95 and 0 from 1.25 on; a ring at 1.1 gets 0.5. The height
        // is measured in the world, so the limits fit a hero who stands at Y 0.
        float chest = Math.Clamp((1.25f - at.Y) / 0.3f, 0, 1);
        var rim = new Vector3(0, high, 0);
        for (int i = 0; i < Segments; i++)
        {
            var (from, to) = (Edge(i), Edge(i + 1));
            // A piece at least 0.15 behind the centre is drawn at full strength, one at least 0.15
            // in front only at the strength of chest, with a smooth change between them.
            float shown = float.Lerp(chest, 1, Math.Clamp((from.Z + to.Z) / 2 - at.Z + 0.15f, 0, 0.3f) / 0.3f);
            quads.Quad(EffectSprite.Full, from, from + rim, to + rim, to, Quads.Rgba(color, foot * shown),
                Quads.Rgba(color, top * shown));
        }

        Vector3 Edge(int i) => at + OnCircle(i * MathF.Tau / Segments, radius);
    }

    void DrawSparks(Quads quads, Vector3 at, Vector3 color)
    {
        var heart = at + new Vector3(0, 1.1f, 0.4f); // Behind the hero, so that his face stays free.
        float burst = EaseOut(MathF.Min(1, Progress * 3));
        quads.Billboard(EffectSprite.Soft, heart, 2.1f * burst, 0,
            Quads.Rgba(color, 0.8f * Fade(Progress, 0.4f), 0.7f));
        quads.Billboard(EffectSprite.Burst, heart, 1.75f * burst, Progress * 0.5f,
            Quads.Rgba(Vector3.Lerp(color, Vector3.One, 0.5f), 0.85f * Fade(Progress, 0.35f)));
        for (int i = 0; i < 44; i++) DrawSpark(quads, heart, color, i);
    }

    /// <summary>Draws a piece of gold that flies out of the burst and falls.</summary>
    void DrawSpark(Quads quads, Vector3 heart, Vector3 color, int i)
    {
        float t = Progress * 1.3f, shrinking = MathF.Min(1, (1.3f - t) * 3);
        float size = (0.05f + 0.09f * Noise(i, 7)) * shrinking;
        // The size reaches 0 when t is 1.3. Without this return, the darker copy below, which is
        // 0.03 larger, would remain as a dot.
        if (size <= 0) return;
        float turn = i * 2.4f, speed = 1.5f + 1.5f * Noise(i, 6);
        float x = MathF.Cos(turn) * speed * 0.75f, z = 0.3f + 0.3f * MathF.Sin(turn);
        // The depth lies between 0 and 0.6, so no piece flies forward past the hero's face.
        var way = new Vector3(x, 1.2f + 1.7f * Noise(i, 8), z);
        // The flight outwards ends at t = 1, while the fall goes on growing with the square of t
        // until 1.3.
        var place = heart + way * EaseOut(MathF.Min(1, t)) + new Vector3(0, -2.2f * t * t, 0);
        var sprite = i % 3 == 0 ? EffectSprite.Star : EffectSprite.Shard;
        quads.Billboard(sprite, place, size + 0.03f, turn + t * 5, Quads.Rgba(color * 0.5f, 1));
        quads.Billboard(sprite, place, size, turn + t * 5, Quads.Rgba(Lighten(color, 0.35f * Noise(i, 9)), 1));
    }

    void DrawEnd(Quads quads, Vector3 at, Vector3 color)
    {
        float t = Progress;
        for (int i = 0; i < 18; i++)
        {
            float turn = i * MathF.Tau / 18 + Noise(i), high = 0.12f + 0.5f * t * Noise(i, 3);
            float away = (0.45f + 0.75f * EaseOut(t)) * (0.8f + 0.4f * Noise(i, 2));
            // Only the offset is flattened in depth, to 70 percent; the hero's own position is
            // added unscaled.
            var place = at + OnCircle(turn, away, high) * new Vector3(1, 1, 0.7f);
            float size = (0.14f + 0.16f * Noise(i, 4)) * (0.6f + 0.6f * EaseOut(t)), shown = Fade(t, 0.45f);
            var shade = Vector3.Lerp(color, new(1, 0.97f, 0.9f), 0.5f * Noise(i, 5));
            quads.Billboard(EffectSprite.Puff, place, size, turn, Quads.Rgba(shade, shown * 0.95f));
        }
    }
}
