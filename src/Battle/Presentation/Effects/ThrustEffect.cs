/*
 * Draws a thrust at the moment given by Progress: a long streak towards the side that the unit
 * faces, a short upright one, a brief dot and, if requested, feathers. Draw stores nothing between
 * frames, but computes each shape anew from t and a seed. Size scales all of it.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a thrust: a narrow star that goes through the target. For an arrow, feathers remain.</summary>
public sealed class ThrustEffect : Effect
{
    public Color Color { get; set; } = new(102, 191, 255);

    public float Size { get; set; } = 1;

    public int Feathers { get; set; }

    public override void Draw(Quads quads)
    {
        Vector3 at = Transform.Position + new Vector3(0, 0, -0.9f);
        float t = Progress;
        float size = Size;
        // Depends on Id and not on t, so slope and feathers don't jump between frames.
        int seed = Id % 83;
        var color = Color.ToVector();
        float left = 1 - t;
        float reach = size * (0.5f + 1.3f * EaseOut(t * 2.5f));
        float gone = size * 1.6f * EaseOut((t - 0.2f) * 2); // Length by which the tail has followed the tip.
        var way = new Vector3(Transform.Forward.X < 0 ? -1 : 1, 0.14f * (Noise(seed) - 0.5f), 0);
        var up = new Vector3(0, size * 0.5f * left, 0);
        // While gone is 0, the streak reaches equally far to both sides of the centre. Then its
        // tail moves forwards.
        Vector3 tail = at - way * (reach - gone), tip = at + way * reach;
        uint edge = Quads.Rgba(color * 0.3f, left), ink = Quads.Rgba(color, left);
        quads.Line(EffectSprite.Spark, tail, tip, size * 0.26f * left, edge, edge);
        quads.Line(EffectSprite.Spark, tail, tip, size * 0.18f * left, ink, Quads.Rgba(1, 1, 0.96f, left, 0.4f));
        quads.Line(EffectSprite.Spark, at - up, at + up, size * 0.12f * left, ink, ink);
        // The dot's size reaches 0 just at this limit (1 - 0.4 * 2.5), and would be negative after
        // it.
        if (t < 0.4f)
            quads.Billboard(EffectSprite.Dot, at, size * 0.2f * (1 - t * 2.5f), 0, Quads.Rgba(1, 1, 0.96f, 1));
        uint feather = Quads.Rgba(0.98f, 0.95f, 0.88f, Fade(t, 0.5f));
        for (int i = 0; i < Feathers; i++)
        {
            float x = (Noise(i, seed) - 0.5f) * 1.6f * EaseOut(t);
            // The squared term grows slowly at first, so feathers rise before they sink.
            float y = 0.5f * EaseOut(t * 2) * Noise(i, 3) - t * t * 0.5f;
            float turn = Noise(i, 5) * 6 + t * 4;
            quads.Billboard(EffectSprite.Leaf, at + new Vector3(x, y, 0) * size, size * 0.17f, turn, feather);
        }
    }
}
