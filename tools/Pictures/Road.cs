/*
 * Paints one long road and saves it in pieces, in colour and as a sketch, along with single
 * pictures of places, signs and a torn edge. Painted yields the shapes from back to front, and
 * Draw gives a piece those whose x range touches it. Drawn adds ink outlines and Sketched pales
 * the colours, both by replacing text in the SVG that the pen returns, so they depend on how it
 * writes its attributes. Methods count tales from 0, while names such as tale_1 and the list of
 * things count from 1.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Fablemarch.Pictures;

/// <summary>
/// Draws the road through all tales: one painted picture in four pieces, and the same as a pencil sketch for tales that
/// aren't open yet. The things beside the road are in recipes/road.txt. Each place is a picture of its own, too.
/// </summary>
static partial class Road
{
    /// <summary>
    /// All is 4 * 1360 = 5440, the length of the road in the units of the shapes. Lands is indexed
    /// by tale, so it needs as many entries as Tales says.
    /// </summary>
    const int Pieces = 4, Wide = 1360, High = 720, All = Pieces * Wide, Tales = 15;

    /// <summary>Colours of each tale's land, of its lit edge, and of the hills behind it.</summary>
    static readonly (string Face, string Lip, string Far)[] Lands =
    [
        ("#6F9A72", "#9CC08F", "#8FB3A4"), ("#86C6CF", "#D9F3F1", "#B5DADB"), ("#94B962", "#BFDA8A", "#ADC9A0"),
        ("#D98F5E", "#F2BC8C", "#DDB08F"),
        ("#BEDCEA", "#F4FCFF", "#AFCDDE"),
        ("#7C83A6", "#A6AECB", "#9DA6C0"), ("#DEC88F", "#FBEDC6", "#DACCA2"), ("#55A9A2", "#97D6CB", "#93C4BE"),
        ("#6C6E9E", "#9A9CC6", "#9C9FBE"),
        ("#DFA283", "#FBD2B8", "#DFB49E"),
        ("#E0B25A", "#F9DD96", "#DDBE82"), ("#93BF58", "#C9E592", "#ADCB8C"), ("#F0C668", "#FFE9A8", "#A5CFD2"),
        ("#C8663F", "#F0A077", "#D0937A"),
        ("#E592A0", "#FFCDD0", "#E8B4BA"),
    ];

    /// <summary>
    /// A shape and the part of the road that it touches, so that each piece contains only its own shapes.
    /// </summary>
    /// <param name="Outline">Width of the ink around the shape. 0 for none.</param>
    readonly record struct Shape(float From, float To, string Recipe, float Outline = 0);

    static string N(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);

    /// <summary>Position of a tale's flag. The road passes in front of it.</summary>
    static (float X, float Y) At(int tale) => (560 + 318 * tale, tale % 2 == 0 ? 352 : 484);

    /// <summary>
    /// Skyline of the land, between 174 and 218. The far hills reach down to 240, so their lower
    /// edge stays hidden behind it.
    /// </summary>
    static float Ridge(float x) => 196 + 14 * MathF.Sin(x * 0.0061f + 1) + 8 * MathF.Sin(x * 0.0137f + 2);

    /// <summary>
    /// Returns a curve without the leading M, so that callers can place it in a path. The control
    /// point is chosen so that a segment passes through the true height at its middle: with ends at
    /// 100 and 110 and 120 between them, it is 2 * 120 - 105 = 135.
    /// </summary>
    static string Along(Func<float, float> height, float from, float to, float step = 40)
    {
        var path = new StringBuilder(N($"{from:0.#} {height(from):0.#}"));
        for (float x = from; x < to; x += step)
        {
            float next = Math.Min(x + step, to), middle = (x + next) / 2;
            path.Append(
                N(
                    $" Q{middle:0.#} {2 * height(middle) - (height(x) + height(next)) / 2:0.#} {next:0.#} {height(next):0.#}"));
        }
        return path.ToString();
    }

    /// <summary>x of the border between two tales at a height. It curves like torn paper.</summary>
    static float Border(int tale, float y) =>
        At(tale).X - 158 + 30 * MathF.Sin(y * 0.019f + tale * 1.9f) + 7 * MathF.Sin(y * 0.061f + tale)
        + (y - 400) * 0.12f;

    /// <summary>
    /// Outlines a land along the ridge, down its right end and up the curved border on the left.
    /// Shift and drop move the left and upper edges, which lets Painted stack copies as shadow, lip
    /// and face.
    /// </summary>
    static string Land(int tale, float shift, float drop)
    {
        // The right end runs 260 units under the next land, which is painted later and hides it.
        // That suffices, since a border moves at most about 136 to the right between y 200 and
        // 720.
        float from = Border(tale, 200) + shift, to = tale == Tales - 1 ? All : Border(tale + 1, 200) + 260;
        var path = new StringBuilder(N($"M{Along(x => Ridge(x) + drop, from, to)} V{High}"));
        for (float y = High; y > 200; y -= 8) path.Append(N($" L{Border(tale, y) + shift:0.#} {y:0}"));
        return path.Append(" Z").ToString();
    }

    /// <summary>
    /// Places a named recipe with its corner at x y. The range has a margin of 40 on both sides;
    /// wide is the width before scaling, so the castle at 60 with 130 * 1.9 covers 20 to 347.
    /// </summary>
    static Shape Put(string thing, float x, float y, float scale = 1, float wide = 64) =>
        new(x - 40, x + wide * scale + 40, N($"g translate({x:0.#} {y:0.#}) scale({scale:0.##})\n@{thing}\n/g\n"));

    static Shape Landmark(string thing, float x, float y, float scale, float wide = 64) =>
        Put(thing, x, y, scale, wide) with { Outline = Pen.Ink };

    /// <summary>
    /// Lays a smooth curve through the points 24 below the flags. It begins at x -90 and ends at
    /// 5520, outside the picture, so its ends don't show.
    /// </summary>
    static string Way()
    {
        var points = new List<(float X, float Y)> { (-90, 580), (110, 530), (330, 440) };
        for (int i = 0; i < Tales; i++) points.Add((At(i).X, At(i).Y + 24));
        points.AddRange([(All - 100, 430), (All + 80, 400)]);
        var path = new StringBuilder(N($"M{points[0].X} {points[0].Y}"));
        for (int i = 1; i < points.Count; i++)
        {
            // The neighbours on both sides set the direction at a point, so segments join without
            // a corner. At either end of the list the end point stands in for the missing
            // neighbour. The first segment, from -90 580 to 110 530, gets the control points -40
            // 567.5 and 5 565.
            var before = points[Math.Max(i - 2, 0)];
            var from = points[i - 1];
            var to = points[i];
            var after = points[Math.Min(i + 1, points.Count - 1)];
            path.Append(
                N(
                    $" C{from.X + (to.X - before.X) / 4:0.#} {from.Y + (to.Y - before.Y) / 4:0.#} {to.X - (after.X - from.X) / 4:0.#} {to.Y - (after.Y - from.Y) / 4:0.#} {to.X:0.#} {to.Y:0.#}"));
        }
        return path.ToString();
    }

    static IEnumerable<Shape> Painted()
    {
        yield return new(0, All,
            N(
                $"R #CFE6DE 0 0 {All} {High}\nP #E0EEE2 M{Along(x => 112 + 16 * MathF.Sin(x * 0.004f), 0, All, 80)} V{High} H0 Z\nP #F5F0D8 M{Along(x => 152 + 12 * MathF.Sin(x * 0.0047f + 2), 0, All, 80)} V{High} H0 Z\n"));
        // Remainders vary the height and size of the clouds, so the picture looks irregular but
        // comes out the same on each run.
        for (int i = 0; i < 17; i++)
            yield return Put("puff", 60 + i * 331, 70 + i * 37 % 34, 0.8f + i % 3 * 0.25f, 110);
        for (int i = 0; i < Tales; i++)
        {
            float x = At(i).X - 200;
            yield return new(x - 60, x + 420,
                N(
                    $"P {Lands[i].Far} M{x - 60:0} 240 Q{x + 40:0} {150 - i * 29 % 26:0} {x + 150:0} {176 - i * 17 % 22:0} Q{x + 250:0} {150 + i * 13 % 20:0} {x + 420:0} 240 Z\n"));
        }
        // Ground before the first tale. It runs on to 700, well beyond the first border near 426,
        // so that land covers its end.
        yield return new(0, 700,
            N(
                $"P #C4DC9C M{Along(Ridge, 0, 700)} V{High} H0 Z\nP #9DC069 M{Along(x => Ridge(x) + 6, 0, 700)} V{High} H0 Z\n"));
        // Going from left to right lets a land cover the surplus of the one before. The shadow
        // peeks out 7 units to the left, and the face, moved by 6 and 6, leaves the lip visible on
        // the left and upper edges.
        for (int i = 0; i < Tales; i++)
            yield return new(Border(i, 400) - 90, i == Tales - 1 ? All : At(i).X + 600,
                N($"P ink/14 {Land(i, -7, 0)}\nP {Lands[i].Lip} {Land(i, 0, 0)}\nP {Lands[i].Face} {Land(i, 6, 6)}\n"));

        // Soft folds in the paper, through all tales.
        yield return new(0, All,
            N(
                $"P white/13 M{Along(x => 268 + 20 * MathF.Sin(x * 0.0052f), 0, All, 80)} V{High} H0 Z\nP ink/5 M{Along(x => 410 + 34 * MathF.Sin(x * 0.0044f + 1), 0, All, 80)} V{High} H0 Z\nP ink/6 M{Along(x => 566 + 22 * MathF.Sin(x * 0.0057f + 3), 0, All, 80)} V{High} H0 Z\n"));

        yield return Landmark("castle", 60, 116, 1.9f, 130);
        yield return Landmark("cottage", 286, 190, 1.2f);
        yield return Landmark("cottage", 20, 232, 1.3f);
        yield return Landmark("tent", 226, 244, 1.2f);
        foreach (var thing in Things()) yield return thing;
        string way = Way();
        yield return new(0, All, N($"w 47 ink/16 {way}\nw 44 #C9A468 {way}\nw 38 #F3E0B4 {way}\nw 26 #FAEDCB {way}\n"));
        // Tales with an even index stand higher up at y 352 and so look further away. They come
        // first, and the nearer ones at 484 may overlap them.
        foreach (int i in Enumerable.Range(0, Tales).OrderBy(i => i % 2))
            yield return Landmark($"tale_{i + 1}", At(i).X - 46, At(i).Y - 232, 1.2f, 220);
    }

    /// <summary>Small things between the tales: name, tale, and distance from its flag.</summary>
    static IEnumerable<Shape> Things()
    {
        // A line holds name, tale, distance from the flag in x, absolute y, scale and, if wanted,
        // the unscaled width. With tale 3 and distance 50, x is 1196 + 50 = 1246. Empty lines and
        // those starting with # are skipped; fewer than five fields or a bad number end the
        // drawing with an exception.
        foreach (var line in File.ReadLines(Path.Combine(Home.Recipes, "road_things.csv")))
        {
            if (line == "" || line[0] == '#') continue;
            var part = line.Split(',', StringSplitOptions.TrimEntries);
            float F(int i) => float.Parse(part[i], CultureInfo.InvariantCulture);
            yield return Put(part[0], At((int)F(1) - 1).X + F(2), F(3), F(4), part.Length > 5 ? F(5) : 120);
        }
    }

    /// <summary>The torn edge of the bare paper at the end of the painted part.</summary>
    static string Torn()
    {
        // Follows the same wavy line for each layer, moved sideways. The shifts -14 and -8 put two
        // shadows to the left of the paper at 0, and 9 sets its darker inner part back.
        string Edge(float shift)
        {
            var path = new StringBuilder("M80 0 ");
            for (float y = 0; y <= High; y += 9)
                path.Append(
                    N(
                        $"L{34 + shift + 14 * MathF.Sin(y * 0.017f) + 6 * MathF.Sin(y * 0.067f + 1) + 3.2f * MathF.Sin(y * 1.9f):0.#} {y:0} "));
            return path.Append(N($"V{High} H80 Z")).ToString();
        }
        return $"P ink/10 {Edge(-14)}\nP ink/16 {Edge(-8)}\nP #FFFBEF {Edge(0)}\nP #F5EBD2 {Edge(9)}\nw 1.300 #B99D74 M73 -4 V{High + 4}\nw 2.500 #B99D74 M78 -4 V{High + 4}\n";
    }

    [GeneratedRegex("stroke=\"(#\\w{6})\"")]
    private static partial Regex Strokes();

    [GeneratedRegex("fill=\"(#\\w{6})\"")]
    private static partial Regex Fills();

    /// <summary>Changes a painted picture into a pencil sketch: pale colours, thin lines.</summary>
    static string Sketched(string svg)
    {
        // Takes the brightness of a colour written as # and six hex digits, and mixes dark and
        // light by it. Black gives dark, white gives light, and half brightness between C4 and E8
        // gives D6 in the red channel.
        static string Pale(string code, int dark, int light)
        {
            int At(int from) => Convert.ToInt32(code.Substring(from, 2), 16);
            float tone = (At(1) * 0.3f + At(3) * 0.59f + At(5) * 0.11f) / 255;
            int Mix(int shift) => (int)(((dark >> shift) & 255) * (1 - tone) + ((light >> shift) & 255) * tone);
            return $"#{Mix(16):X2}{Mix(8):X2}{Mix(0):X2}";
        }
        svg = Strokes().Replace(svg, match => $"stroke=\"{Pale(match.Groups[1].Value, 0xC4A67C, 0xE8D6B2)}\"");
        svg = Fills().Replace(svg, match => $"fill=\"{Pale(match.Groups[1].Value, 0xE2CFA8, 0xF8EFD9)}\"");
        // Must come after the two replacements, or this pencil colour would itself be made paler.
        return svg.Replace("stroke=\"none\"", "stroke=\"#B99D74\" stroke-width=\"1.3\"");
    }

    [GeneratedRegex("<[^>]+>")]
    private static partial Regex Elements();

    [GeneratedRegex("scale\\(([\\d.]+)")]
    private static partial Regex Scales();

    [GeneratedRegex("stroke-width=\"([\\d.]+)\"")]
    private static partial Regex Widths();

    /// <summary>
    /// Draws all shapes of a picture in ink, each larger by the same width. Behind the picture, this is its outline.
    /// Translucent shapes, such as shadows and light, have none.
    /// </summary>
    static string Outlined(string svg, float width)
    {
        string ink = Palette.Code("ink");
        // Works because Replace visits the elements in their order in the text. Opening and
        // closing groups must balance, since Peek fails on an empty stack.
        var widths = new Stack<float>([width]); // One for each group around a shape, in the units of that group.
        return Elements().Replace(svg, match =>
        {
            string element = match.Value;
            // Groups are tested before opacity: dropping a translucent group's opening would leave
            // its end without a partner.
            if (element == "</g>") widths.Pop();
            else if (element.StartsWith("<g"))
            {
                // Dividing by the scale keeps the outline equally wide in the picture. With an
                // outline of 3 in a group scaled by 2, a line of 4 becomes 4 + 2 * 1.5 = 7, which
                // shows as 14: the 8 of the line and 3 on either side.
                var scale = Scales().Match(element);
                widths.Push(widths.Peek() / (scale.Success ? Number(scale) : 1));
            }
            else if (element.Contains("opacity")) return "";
            else if (element.Contains("fill=\"none\""))
                return Strokes().Replace(
                    Widths().Replace(element, own => N($"stroke-width=\"{Number(own) + 2 * widths.Peek():0.##}\"")),
                    $"stroke=\"{ink}\"");
            else
                return Fills().Replace(element, $"fill=\"{ink}\"").Replace("stroke=\"none\"",
                    N($"stroke-width=\"{2 * widths.Peek():0.##}\""));
            return element;
        });
    }

    static float Number(Match match) => float.Parse(match.Groups[1].Value, CultureInfo.InvariantCulture);

    /// <summary>
    /// Matches an opening group at the very start and the unbroken run of translucent elements
    /// right after it. Those further on stay with the thing.
    /// </summary>
    [GeneratedRegex("^(<g [^>]+>)((?:<[^>]+opacity[^>]+>)+)")]
    private static partial Regex Backlight();

    static string Drawn(Pen pen, Shape shape)
    {
        string svg = pen.Draw(shape.Recipe);
        if (shape.Outline == 0) return svg;
        // Light and shadow behind a thing are also behind its outline.
        var behind = Backlight().Match(svg);
        // The opening group is repeated because both halves need its position and scale. Without a
        // match, both parts are empty and the thing is the whole SVG.
        string thing = behind.Groups[1].Value + svg[behind.Length..];
        return (behind.Success ? $"{behind.Value}</g>" : "") + Outlined(thing, shape.Outline) + thing;
    }

    public static void Draw(Pen pen)
    {
        pen = pen.With(("leaf1", "#8FB55C"), ("leafD", "#638A45"), ("wall", "#F1DDB9"), ("wallD", "#D8BC90"),
            ("roof", "#C65B45"), ("roofL", "#E08468"));
        // Kept as an array because the shapes are used for several pieces and both styles;
        // otherwise the list of things would be read again each time.
        var shapes = Painted().ToArray();
        for (int piece = 0; piece < Pieces; piece++)
        {
            float from = piece * Wide, to = from + Wide;
            // A shape across a seam goes into both pieces at the same place on the road, so its
            // halves fit. The landmark of tale 3 ranges from 1110 to 1454 and is drawn in pieces 1
            // and 2.
            var visible = shapes.Where(one => one.To > from && one.From < to).ToArray();
            string Body(Func<Shape, string> draw) =>
                N($"<g transform=\"translate({-from} 0)\">") + string.Concat(visible.Select(draw)) + "</g>";
            Kit.Save($"scene/road_{piece + 1}", Pen.Svg(Wide, High, Body(one => Drawn(pen, one))));
            // Uses the plain recipes without Drawn, so the sketch has no thick ink outlines, just
            // the thin lines from Sketched.
            Kit.Save($"scene/sketch_{piece + 1}",
                Pen.Svg(Wide, High, Sketched(Body(one => pen.Draw(one.Recipe)))));
        }
        // Draws the same recipes as on the road, smaller and with the outline. At 0.93, a width of
        // 220 ends at about 213, inside the frame.
        for (int tale = 1; tale <= Tales; tale++)
            Kit.Save($"icons/tale/tale_{tale}",
                Pen.Svg(220, 204, Drawn(pen, Landmark($"tale_{tale}", 8, 15, 0.93f))));
        foreach (var (name, wide, high) in new[] { ("flag_open", 136, 168), ("flag_shut", 136, 168),
            ("hedgeship", 200, 170), ("quietstones", 180, 140),
            ("waypost", 110, 150), ("levelboard", 130, 160), ("groundpatch", 400, 80), ("haze", 128, 128),
            ("pole", 40, 360), ("scrap", 64, 76),
            ("lamplight", 128, 128) })
            Kit.Save($"icons/tale/{name}", Pen.Svg(wide, high, pen.Recipe(name)));
        foreach (var name in new[] { "bigtag", "emptyhook" })
            Kit.Save($"icons/tale/{name}", Pen.Svg(250, 376, pen.Recipe(name)));
        // Boards of a signpost that lead to another side of the same screen.
        foreach (var (name, face, light, drop) in new[] { ("sign", "#D9A869", "#F0CB94", 0),
            ("sign_down", "#B98555", "#C99A6B", 4) })
            Kit.Save($"button/{name}",
                Pen.Svg(120, 62,
                    pen.Draw(
                        $"P ink/20 M8 10 H94 L117 35 L94 60 H8 L15 35 Z;g translate(0 {drop});p {face} M6 3 H92 L115 28 L92 53 H6 L14 28 Z;P {light} M11 5.500 H91 L95 10 H12 Z;w 1.800 #A87842 M22 45 H88;/g"),
                    " data-slice=\"24,20,40,24\""));
        // An area with round corners that can have any colour.
        Kit.Save("panel/tint", Pen.Svg(48, 48, pen.Draw("R white 0 0 48 48 10"), " data-slice=\"16,16,16,16\""));
        Kit.Save("icons/tale/tag", Pen.Svg(72, 98, pen.Draw("g translate(0 6);@smalltag;/g")));
        // The picture is as high as the road, so the torn edge can stand against any point of it.
        Kit.Save("scene/torn", Pen.Svg(80, High, pen.Draw(Torn())));
    }
}
