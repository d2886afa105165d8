/*
 * Turns a JSON description into the patches and strokes of one eye, which Brush lays on the head.
 * The constructor reads the measures that several shapes share, and the drawing methods read the
 * rest when they run. Draw picks a style by kind; its ovals pass through Cut, which pushes their
 * points onto the eyelids, so iris and highlights end where the white does. Brow and blush are
 * separate calls that reuse the eye's position. Layer numbers decide what covers what, from blush
 * at 0 to lash and brow at 5.
 */
using System.Text.Json;

namespace Fablemarch.Engine;

/// <summary>Draws one eye with its eyebrow. Left and right eye use the same description, mirrored.</summary>
sealed class Eye
{
    readonly Brush brush;
    readonly Func<string, uint> color;
    /// <summary>
    /// Still read while drawing, so the JsonDocument behind it must not be disposed before the last
    /// draw call.
    /// </summary>
    readonly JsonElement eyes;
    readonly int side; // 1 for the left eye, -1 for the right.
    /// <summary>
    /// Centre of the eye and its half width and half height, because Oval uses the size as a
    /// radius.
    /// </summary>
    readonly Vector2 at, size;
    /// <summary>
    /// A lid of 1 lies at the top of the oval, 0.5 at its middle and 0 at its bottom. The lower
    /// edge lies under times the half height below the centre.
    /// </summary>
    readonly float lid, slant, lash, under;
    readonly uint dark, iris;

    public Eye(Brush brush, Func<string, uint> color, JsonElement eyes, int side)
    {
        this.brush = brush;
        this.color = color;
        this.eyes = eyes;
        this.side = side;
        at = new(side * eyes.Number("gap", 0.37f), eyes.Number("y", -0.12f));
        size = eyes.Get("size")?.Point() ?? new(0.165f, 0.23f);
        lid = eyes.Number("lid", 0.92f);
        slant = eyes.Number("slant");
        lash = eyes.Number("lash", 0.035f);
        under = eyes.Number("under", 0.95f);
        (dark, iris) = (color("ink"), color(eyes.Text("iris", "iris")));
    }

    public void DrawBlush(float strength)
    {
        // The absolute value keeps the cheek outward of the eye on either side. Strength scales
        // the patch, not its colour.
        var cheek = new Vector2(side * (MathF.Abs(at.X) + 0.13f), at.Y - 0.3f);
        brush.Fill(brush.Oval(cheek, new Vector2(0.15f, 0.085f) * strength), color("blush"), 0, "head");
    }

    public void Draw()
    {
        switch (eyes.Text("kind", "open"))
        {
            case "closed": DrawClosed(); break;
            case "glow": FillOval(at, size, iris, 2, VertexSurface.Glow); break;
            case "dot": DrawDot(); break;
            default: DrawOpen(); break;
        }
    }

    public void DrawBrow(JsonElement brows)
    {
        // A thickness of 0 or less means no eyebrow.
        if (brows.ValueKind == JsonValueKind.Undefined || brows.Number("thick", 0.04f) is not (> 0 and var thick))
            return;
        float tilt = brows.Number("tilt"), wide = brows.Number("wide", 0.2f), bow = brows.Number("bow", 1);
        // Raise lifts the eyebrow on side 1 alone, which makes the face lopsided on purpose.
        float high = brows.Number("y", at.Y + size.Y + 0.13f) + (side > 0 ? brows.Number("raise") : 0);
        brush.Stroke(t =>
        {
            // Since x is mirrored below, t = 0 is the end at the nose. A positive tilt lifts that
            // end and lowers the outer one.
            float x = t * 2 - 1, tilted = high + tilt * (0.5f - t);
            return new(at.X + side * x * wide, tilted + 0.06f * (1 - x * x) * bow);
        }, thick, color(brows.Text("color", "hair")), 5, "brows", 0.7f);
    }

    void DrawClosed()
    {
        float bow = eyes.Number("bow", -0.1f);
        brush.Stroke(t =>
        {
            float x = t * 2 - 1;
            // Subtracting half the bow centres the curve on the eye: with -0.1 the middle lies
            // 0.05 below and the ends 0.05 above.
            return at + new Vector2(x * size.X, bow * (1 - x * x) - bow * 0.5f);
        }, 0.035f, dark, 3, "eyes");
    }

    void DrawDot()
    {
        FillOval(at, size, dark, 2, VertexSurface.None);
        // The offset isn't multiplied by side, so the highlight sits on the same side in both
        // eyes.
        FillOval(at + new Vector2(size.X * 0.3f, size.Y * 0.35f), size * 0.32f, ~0u, 3, VertexSurface.Glow);
    }

    // Without detail an eye consists of white, iris and highlight.
    void DrawOpen()
    {
        uint white = color(eyes.Text("white", "#fffaf0")), deep = ColorGradient.Mix(iris, dark, 0.62f);
        // Mix clamps its share to 0 to 1, so the lower half stays plain and the shade grows from
        // the centre to the top.
        FillOval(at, size, point => ColorGradient.Mix(white, 0xFFC8B4BE, (point.Y - at.Y) / size.Y), 1);

        // Both eyes look a little towards the nose.
        float aside = -side * size.X * 0.12f + eyes.Number("look") * size.X;
        // Look isn't mirrored, so both eyes glance the same way, unlike the inward shift.
        var look = at + new Vector2(aside, eyes.Number("up") * size.Y);
        var big = new Vector2(MathF.Min(size.X * 0.74f, size.Y * 0.72f), size.Y * 0.8f) * eyes.Number("pupil", 1);
        FillOval(look, big, point => ColorGradient.Mix(iris, deep, 0.5f + (point.Y - at.Y) / big.Y), 2);
        if (eyes.Flag("slit")) FillOval(look, new(big.X * 0.22f, big.Y * 0.8f), dark, 3);
        else if (brush.Close) FillOval(look, big * 0.5f, dark, 3);

        FillOval(look + new Vector2(big.X * 0.35f, big.Y * 0.42f), big * 0.3f, ~0u, 4, VertexSurface.Glow);
        if (brush.Close)
            FillOval(look + new Vector2(-big.X * 0.35f, -big.Y * 0.5f), big * 0.16f, ~0u, 4, VertexSurface.Glow);
        brush.Stroke(Lash, lash, dark, 5, "eyes", 0.8f);
    }

    /// <summary>Draws a part of the eye: an oval that ends at the eyelids.</summary>
    void FillOval(Vector2 middle, Vector2 half, Func<Vector2, uint> paint, int layer,
        VertexSurface surface = VertexSurface.Flat) =>
        brush.Fill(brush.Oval(middle, half, Cut), paint, layer, "eyes", surface);

    void FillOval(Vector2 middle, Vector2 half, uint paint, int layer, VertexSurface surface = VertexSurface.Flat) =>
        FillOval(middle, half, _ => paint, layer, surface);

    /// <summary>
    /// Point on the upper eyelash; t goes from 0 at one end to 1 at the other. The lash follows the edge of the eye and
    /// ends in a point.
    /// </summary>
    Vector2 Lash(float t)
    {
        // The lash reaches 8% beyond the oval, where the root would be of a negative number and
        // give NaN without the Max.
        float x = (t * 2 - 1) * 1.08f, top = MathF.Sqrt(MathF.Max(0, 1 - x * x)) * size.Y;
        var point = new Vector2(at.X + side * x * size.X, at.Y + top);
        float wing = x > 0.8f ? (x - 0.8f) * eyes.Number("wing", 0.12f) : 0;
        // Follows whichever is lower, oval or eyelid. The wing lifts the outer end, by 0.28 * 0.12
        // = 0.034 at its tip by default.
        return new(point.X, MathF.Min(point.Y, GetLidHeight(point.X)) + lash * 0.6f + wing);
    }

    /// <summary>
    /// A positive slant raises the outer corner of either eye, because side mirrors it.
    /// </summary>
    float GetLidHeight(float x) => at.Y + size.Y * (lid * 2 - 1) + slant * side * (x - at.X);

    Vector2 Cut(Vector2 point)
    {
        float upper = GetLidHeight(point.X), lower = at.Y - size.Y * under;
        // Math.Clamp throws if its minimum exceeds its maximum. With an eyelid below the lower
        // edge, the points all land on the eyelid.
        return new(point.X, Math.Clamp(point.Y, MathF.Min(lower, upper), upper));
    }
}
