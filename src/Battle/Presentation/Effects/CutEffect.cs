using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a cut across a unit: one crescent, or three short ones for claws.</summary>
public sealed class CutEffect : Effect
{
    const int ArcPieces = 12; // Number of pieces of which the arc consists.

    /// <summary>
    /// ArcStart: angle in radians at which the arc of the cut starts. Arc: its length in radians. CentreOffset:
    /// distance of its circle's centre from the effect, as a share of the size.
    /// </summary>
    const float ArcStart = 2.3f, Arc = -2.5f, CentreOffset = 0.75f;

    public Color Color { get; set; } = new(255, 153, 51);

    public float Size { get; set; } = 1;

    public int Cuts { get; set; } = 1;

    public override void Draw(Quads quads)
    {
        Vector3 at = Transform.Position + new Vector3(0, 0.25f, -0.9f);
        float size = Cuts > 1 ? Size * 0.62f : Size;
        int seed = Id % 79;
        var color = Color.ToVector();
        float lean = 0.5f * (Noise(seed) - 0.5f);
        for (int cut = 0; cut < Cuts; cut++)
        {
            float t = Math.Clamp(Progress * 1.3f - cut * 0.08f, 0, 1), fade = Fade(t, 0.45f);
            if (t == 0) continue;
            var middle = at + new Vector3((cut - (Cuts - 1) / 2f) * 0.5f, 0, -0.01f * cut) * size;
            Crescent(quads, middle, size, 0.34f, lean, t, Quads.Rgba(color * 0.3f, fade));
            Crescent(quads, middle, size, 0.24f, lean, t, Quads.Rgba(color, fade, 0.3f));
            Crescent(quads, middle, size, 0.1f, lean, t, Quads.Rgba(1, 1, 0.96f, fade, 0.4f));
        }
        float left = 1 - Progress;
        for (int i = 0; i < 2 * Cuts; i++)
        {
            var spark = at + RandomDirection(i, seed) * size * (0.4f + EaseOut(Progress));
            quads.Billboard(EffectSprite.Spark, spark, size * 0.2f * left, i, Quads.Rgba(1, 1, 0.9f, left));
        }
    }

    static void Crescent(Quads quads, Vector3 at, float size, float wide, float lean, float t, uint ink)
    {
        float head = EaseOut(t * 4), tail = EaseOut((t - 0.5f) * 1.8f);
        for (int i = 0; i < ArcPieces; i++)
        {
            var (inner, outer) = Edge(i);
            var (inner2, outer2) = Edge(i + 1);
            quads.Quad(EffectSprite.Full, inner, inner2, outer2, outer, ink, ink);
        }

        (Vector3, Vector3) Edge(int i)
        {
            float share = i / (float)ArcPieces, half = wide / 2 * MathF.Sin(share * MathF.PI);
            float angle = ArcStart + lean + Arc * float.Lerp(tail, head, share), bisector = ArcStart + lean + Arc / 2;
            var way = new Vector3(MathF.Cos(angle), MathF.Sin(angle), 0);
            var offset = new Vector3(CentreOffset * MathF.Cos(bisector), CentreOffset * MathF.Sin(bisector), 0);
            var middle = at - offset * size;
            return (middle + way * (size * (1 - half)), middle + way * (size * (1 + half)));
        }
    }
}
