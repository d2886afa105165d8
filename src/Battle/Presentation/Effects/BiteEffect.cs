/*
 * Draws two rows of teeth that approach each other, then a flash once they have nearly met. Draw
 * places the roots in a bow, and Tooth turns each root into a triangle that points at the other
 * row. Each tooth is drawn twice, first larger and dark as an outline, then light and slightly
 * nearer to the camera.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a bite: two rows of teeth that close.</summary>
public sealed class BiteEffect : Effect
{
    const int TeethPerRow = 5;
    const float OutlineWidth = 0.3f; // Width of a tooth's dark edge, as a share of the tooth.

    public Color Color { get; set; } = new(255, 122, 92);

    public float Size { get; set; } = 0.8f;

    public override void Draw(Quads quads)
    {
        var at = Transform.Position - new Vector3(0, 0, 0.5f * Size); // In front of the body, not inside of it.
        var t = Progress;
        var color = Color.ToVector();
        // The factor 3 lets the rows close within the first third of the effect.
        float open = 1 - EaseOut(t * 3), fade = Fade(t, 0.6f);
        for (int side = -1; side <= 1; side += 2)
            for (int i = 0; i < TeethPerRow; i++)
            {
                float x = (i - (TeethPerRow - 1) / 2f) / TeethPerRow * 1.9f * Size;
                // The bow is 1 for the middle tooth and 0.62 for the outer ones, whose x is 0.76 *
                // Size. Those are smaller and closer to the other row.
                float bow = 1 - MathF.Abs(x) / Size * 0.5f;
                float y = side * Size * (0.34f + open * 0.5f) * bow;
                // The rows are shifted in opposite directions, so that their tips don't meet
                // exactly.
                var root = at + new Vector3(x + side * 0.06f * Size, y, -0.02f * side);
                Tooth(quads, root, side, bow * (1 + OutlineWidth), Quads.Rgba(color * 0.3f, fade));
                Tooth(quads, root + new Vector3(0, 0, -0.02f), side, bow, Quads.Rgba(Lighten(color, 0.75f), fade));
            }
        if (open >= 0.2f) return;
        uint flash = Quads.Rgba(color, fade * (1 - t));
        quads.Billboard(EffectSprite.Burst, at + new Vector3(0, 0, 0.05f), Size * (0.4f + t * 0.5f), t, flash);
    }

    void Tooth(Quads quads, Vector3 root, int side, float size, uint color)
    {
        float wide = 0.16f * Size * size, high = 0.42f * Size * size;
        // When closed, a middle root is 0.34 * Size from the centre and its light tooth 0.42 *
        // Size long, so the tips pass each other.
        var tip = root - new Vector3(0, side * high, 0);
        quads.Quad(EffectSprite.Full, root - new Vector3(wide, 0, 0), root + new Vector3(wide, 0, 0), tip, tip, color,
            color);
    }
}
