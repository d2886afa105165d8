using System.Text.Json;

namespace Fablemarch.Engine;

/// <summary>Draws a mouth: a bowed line that may be open, with tongue, teeth, a gap between them, and fangs.</summary>
sealed class Mouth(Brush brush, Func<string, uint> color, JsonElement mouth)
{
    readonly Vector2 at = new(mouth.Number("x"), mouth.Number("y", -0.56f));
    readonly float wide = mouth.Number("wide", 0.17f), bow = mouth.Number("bow", 0.06f), skew = mouth.Number("skew"),
        open = mouth.Number("open");

    public void Draw()
    {
        if (open > 0) DrawInside();
        brush.Stroke(Line, mouth.Number("thick", 0.022f), color(mouth.Text("color", "lips")), 4, "mouth", 0.75f);
        if (mouth.Get("fangs") is not { } fangs) return;
        foreach (int side in (ReadOnlySpan<int>)[1, -1])
        {
            Vector2 root = Line(0.5f + side * 0.32f), aside = new(0.035f, 0), down = new(0, fangs.GetSingle());
            brush.Fill([root - aside, root + aside, root - down], ~0u, 5, "mouth", VertexSurface.Flat);
        }
    }

    Vector2 Line(float t)
    {
        float x = t * 2 - 1;
        float bowed = at.Y + bow * (x * x - 0.5f);
        return new(at.X + x * wide, bowed + skew * x);
    }

    void DrawInside()
    {
        uint inside = color("mouth"), tongue = color("tongue");
        float middle = Line(0.5f).Y;
        brush.Fill(Below(0, 0, open),
            point => ColorGradient.Mix(inside, tongue, (middle - point.Y) / open * 1.2f - 0.3f), 2, "mouth",
            VertexSurface.Flat);
        if (!mouth.Flag("teeth")) return;
        float deep = MathF.Min(0.085f, open * 0.45f);
        brush.Fill(Below(1, 0.004f, deep), ~0u, 3, "mouth", VertexSurface.Flat);
        if (!brush.Close || mouth.Get("gap") is not { } gap) return;
        Vector2 tooth = Line(gap.GetSingle()), aside = new(0.016f, 0), down = new(0, deep);
        Vector2 left = tooth - aside, right = tooth + aside;
        brush.Fill([left, right, right - down, left - down], inside, 4, "mouth", VertexSurface.Flat);
    }

    /// <summary>Outline of the open mouth: the area between the upper lip's line and a curve below it.</summary>
    /// <param name="inset">Number of steps by which the line is shortened at each end.</param>
    List<Vector2> Below(int inset, float gap, float deep)
    {
        int count = brush.Half;
        List<Vector2> edge = [];
        for (int i = inset; i <= count - inset; i++) edge.Add(Line(i / (float)count) - new Vector2(0, gap));
        for (int i = count - 1; i > 0; i--)
        {
            float share = i / (float)count, x = share * 2 - 1;
            edge.Add(Line(share) - new Vector2(0, deep * MathF.Sqrt(1 - x * x)));
        }
        return edge;
    }
}
