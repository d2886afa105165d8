namespace Fablemarch.Engine;

/// <summary>
/// Small pictures from which shadows and effects are drawn. To add one, add a name here and its shape below.
/// </summary>
public enum EffectSprite
{
    Soft,
    Star,
    Spark,
    Ring,
    Puff,
    Leaf,
    Slash,
    Burst,
    Plus,
    Beam,
    Dot,
    Shard,
    Page,
    Rune,
    Flame,

    /// <summary>Plain white, for ribbons that have a shape of their own. It must stay the last value.</summary>
    Full,
}

/// <summary>
/// Functions for the shapes of the sprites: opacity and brightness at a point between -0.5 and 0.5. Most use the
/// distance to the edge.
/// </summary>
static class EffectSpriteShapes
{
    public static (float Alpha, float Light) Draw(EffectSprite sprite, Vector2 at)
    {
        float x = MathF.Abs(at.X), y = MathF.Abs(at.Y), away = at.Length(), angle = MathF.Atan2(at.Y, at.X);
        return sprite switch
        {
            EffectSprite.Soft => (Step(0, 1, 1 - away * 2), 1),
            EffectSprite.Star => (Edge(Star(away, angle)), 1),
            EffectSprite.Spark => (Edge(x * y * 26 + away * 0.9f - 0.42f), 1),
            EffectSprite.Ring => (Edge(MathF.Abs(away - 0.42f) - 0.035f * (1 + 0.6f * MathF.Sin(angle * 3))), 1),
            EffectSprite.Puff => Puff(at, away),
            EffectSprite.Leaf => (Edge(Leaf(at.Y, x, y)), x < 0.018f ? 0.7f : 1),
            EffectSprite.Slash => (Step(0, 0.5f, at.X + 0.5f) * Edge(y - 0.49f), 1),
            EffectSprite.Burst => (Edge((away - Burst(angle)) * 0.8f), 1),
            EffectSprite.Plus => (Edge(Plus(x, y)), 1),
            EffectSprite.Beam => (Step(0.5f, 0.3f, x) * Step(-0.5f, 0.4f, at.Y), 1),
            EffectSprite.Dot => (Edge(away - 0.44f), 1),
            EffectSprite.Shard => (Edge(x * 2.2f + y - 0.46f), at.X > 0 ? 0.78f : 1),
            EffectSprite.Page => Page(at, x, y),
            EffectSprite.Rune => (Edge(Rune(at, away, angle) * 1.5f), 1),
            EffectSprite.Flame => Flame(at),
            EffectSprite.Full => (1, 1),
        };
    }

    /// <summary>Opacity at a distance from the edge of a shape.</summary>
    static float Edge(float beyond) => Math.Clamp(0.5f - beyond * 85, 0, 1);

    /// <summary>Rises smoothly from 0 to 1 between two values.</summary>
    static float Step(float from, float to, float at)
    {
        at = Math.Clamp((at - from) / (to - from), 0, 1);
        return at * at * (3 - 2 * at);
    }

    static float Star(float away, float angle) =>
        (away - 0.3f - 0.14f * MathF.Cos(5 * (angle + MathF.PI / 2))) * 0.8f;

    static float Leaf(float height, float x, float y)
    {
        float width = 0.2f * MathF.Cos(height * 3.3f) * (1 - height * 0.6f);
        return MathF.Max(x - width, y - 0.46f);
    }

    static float Plus(float x, float y)
    {
        float upright = MathF.Max(x - 0.13f, y - 0.4f), level = MathF.Max(y - 0.13f, x - 0.4f);
        return MathF.Min(upright, level) - 0.03f;
    }

    /// <summary>Distance from the centre to the edge of a star-shaped sprite, at an angle.</summary>
    static float Burst(float angle)
    {
        float ray = MathF.Abs(MathF.Cos(angle * 4 + 0.4f * MathF.Sin(angle)));
        float length = 1 + 0.3f * MathF.Sin(angle * 3);
        return 0.26f + 0.2f * MathF.Pow(ray, 3) * length;
    }

    // Six balls around a middle one, shaded from the lower left.
    static (float, float) Puff(Vector2 at, float away)
    {
        float beyond = away - 0.18f;
        for (int i = 0; i < 6; i++)
        {
            var ball = 0.22f * new Vector2(MathF.Cos(i * 1.05f), MathF.Sin(i * 1.05f));
            beyond = MathF.Min(beyond, Vector2.Distance(at, ball) - 0.15f - 0.03f * (i % 3));
        }
        return (Edge(beyond), Step(0, -0.05f, beyond - (at.X + at.Y) * 0.12f) * 0.25f + 0.75f);
    }

    // A drop whose tip leans to the right, with a dark outline.
    static (float, float) Flame(Vector2 at)
    {
        const float Outline = 0.07f;
        float height = Math.Clamp(0.5f + at.Y, 0, 1); // From the lower end to the tip.
        float middle = 0.1f * MathF.Sin(height * 5) * height;
        float beyond = MathF.Abs(at.X - middle) - 0.8f * MathF.Sqrt(height) * (1 - height);
        return (Edge(beyond * 0.7f), beyond > -Outline ? 0.3f : 1);
    }

    static (float, float) Page(Vector2 at, float x, float y)
    {
        float beyond = MathF.Max(x - 0.3f, y - 0.4f);
        bool text = x < 0.22f && y < 0.3f && (int)((at.Y + 0.5f) * 22) % 3 == 0;
        return (Edge(beyond), beyond > -0.03f || text ? 0.6f : 1);
    }

    // Three rings, two triangles, and marks like those of a clock.
    static float Rune(Vector2 at, float away, float angle)
    {
        float tick = MathF.Abs((angle / MathF.Tau * 24 + 24) % 1 - 0.5f);
        if (away is > 0.385f and < 0.435f && tick < 0.12f) return -1;
        float beyond = MathF.Min(Ring(0.46f, 0.012f), MathF.Min(Ring(0.36f, 0.006f), Ring(0.16f, 0.008f)));
        if (away >= 0.36f) return beyond;
        for (int side = 0; side < 6; side++)
        {
            float turned = side * MathF.Tau / 6, height = at.X * MathF.Cos(turned) + at.Y * MathF.Sin(turned);
            beyond = MathF.Min(beyond, MathF.Abs(height - 0.18f) - 0.007f);
        }
        return beyond;

        float Ring(float radius, float half) => MathF.Abs(away - radius) - half;
    }
}
