/*
 * Composes small pictures for the rooms and panels as text recipes, which Draw has a pen turn into
 * SVG and saves by name. Bell, Mug, House and Plot return recipes, so that one shape can serve
 * several colours or states; simpler things are written out in Draw. Round patterns and rows come
 * from Many, with N formatting each step. Pictures that stretch also carry a data-slice attribute,
 * whose numbers must be kept in step with the drawing.
 */
using System.Globalization;

namespace Fablemarch.Pictures;

/// <summary>
/// Draws what players touch in the rooms (the bell of the roll call, mugs, front doors, envelopes, patches), and boards
/// and slips that stretch.
/// </summary>
static class Furniture
{
    /// <summary>
    /// Adds the line end itself, so steps made with it can be joined directly. The invariant
    /// culture keeps the decimal point in numbers such as 38.5.
    /// </summary>
    static string N(FormattableString text) => text.ToString(CultureInfo.InvariantCulture) + "\n";

    /// <summary>
    /// Puts nothing between the parts, so each must end its own line; N sees to that.
    /// </summary>
    static string Many(int count, Func<int, string> one) => string.Concat(Enumerable.Range(0, count).Select(one));

    /// <summary>
    /// The clapper comes before the body and the rim, which hide its upper part. The arguments are
    /// names of colours, so a ringing and a silent bell have exactly the same outline.
    /// </summary>
    static string Bell(string face, string light, string shade, string band, string clapper) =>
        $"w 8 ink M96 2 V22\nw 3 brownL M96 2 V22\nc {shade} 96 24 13\nC {light} 96 24 5\nc {clapper} 96 186 17\np {face} M96 32 Q150 38 154 100 Q156 140 182 160 H10 Q36 140 38 100 Q42 38 96 32 Z\nP {shade} M112 36 Q150 46 152 100 Q154 140 178 158 H146 Q130 140 130 100 Q130 60 112 36 Z\nP {light} M82 40 Q56 50 54 100 Q52 138 40 154 H62 Q70 138 70 100 Q70 62 82 40 Z\nw 5 {band} M42 96 H150\nw 2 {light} M44 101 H148\nr {face} 6 156 180 20 10\nR {light} 14 160 130 5 2";

    /// <summary>
    /// The handle is one path drawn twice, 15 wide in ink and then 8 wide in paint, which leaves an
    /// edge of 3.5 on each side. The body follows and covers its ends. The sign, 32 wide from x 25,
    /// is centred on the mug at 41.
    /// </summary>
    static string Mug(string paint, string light, string shade, string sign) =>
        $"E ink/25 44 74 38 8\nw 15 ink M66 32 Q92 30 88 48 Q84 62 64 60\nw 8 {paint} M66 32 Q92 30 88 48 Q84 62 64 60\np {paint} M10 14 H72 V60 Q72 74 58 74 H24 Q10 74 10 60 Z\nP {light} M14 20 H24 V68 Q14 68 14 58 Z\nP {shade} M60 20 H69 V60 Q69 71 58 71 Z\ne {shade} 41 14 31 8\nE #6B4432 41 15 25 5\ni {sign} 25 30 32";

    /// <summary>The front of a house in the lane. A closed one has a knocker.</summary>
    static string House(bool open)
    {
        var (roof, dark, light) = open ? ("#C65B45", "#98402F", "#E08468") : ("#5B6FA8", "#3F4F80", "#8496C8");
        // Two rows of arcs, each 16 wide. The upper row has one arc fewer and is shifted by 8,
        // half a tile, so it runs from 22 to 406 above the lower one from 14 to 414.
        var tiles = Many(25, i => N($"w 2 {dark} M{14 + i * 16} 34 Q{22 + i * 16} 42 {30 + i * 16} 34"))
            + Many(24, i => N($"w 2 {dark} M{22 + i * 16} 20 Q{30 + i * 16} 28 {38 + i * 16} 20"));
        // Neither text ends its last line, so the roof's step below has to begin with a line end.
        var door = open
            ? "p #FFC96B M26 158 V92 Q26 60 62 60 Q98 60 98 92 V158 Z\nP #FFE7B0 M40 158 V96 Q40 76 62 76 Q84 76 84 96 V158 Z\np #8A5A3C M26 158 V92 Q26 70 42 63 V150 Z\nC gold 36 112 3\nP #FFE7B0/55 M26 158 H98 L112 168 H14 Z"
            : "p #7A4E3A M26 158 V92 Q26 60 62 60 Q98 60 98 92 V158 Z\nw 2.500 #54382E M44 66 V156 M62 62 V156 M80 66 V156\nw 3 #B98555 M32 150 V94 Q32 72 50 66\nc gold 62 98 5\nw 7 ink M52 104 Q52 122 62 122 Q72 122 72 104\nw 3.500 gold M52 104 Q52 122 62 122 Q72 122 72 104\nC gold 88 124 3.500";
        // The roof comes after wall and door and so overlaps their tops; the tiles and the shadow
        // under the eaves need the roof beneath them. Only an open house casts light on the wall.
        return "R ink/25 10 44 412 126 8\nr #4B3A5A 8 30 412 132 5\nR #5A4869 11 48 406 4\nR #33263F 10 150 408 10\nR #33263F 112 46 7 106\nR #6B587C 112 46 2 106\n"
            + (open ? "P #FFC96B/16 M119 60 H250 L200 150 H119 Z\n" : "") + "\n" + door
            + $"\np {roof} M14 4 H414 L426 44 H2 Z\nP {light} M16 7 H412 L414 12 H14 Z\n" + tiles
            + "R ink/18 10 45 408 6\n";
    }

    /// <summary>The plot for a company of the player's own: only a door frame and the view behind it.</summary>
    static string Plot() =>
        "R #4A3D5E 0 0 300 200 12\nC #FFF1C9 246 40 18\nC #4A3D5E 255 34 15\nC cream 40 34 2\nC cream 96 22 1.600\nC cream 190 56 1.600\nC cream 66 70 1.400\nP #5F6E74 M0 140 Q80 106 160 132 T300 118 V188 Q300 200 288 200 H12 Q0 200 0 188 Z\nP #7F9C5E M0 164 Q90 140 180 158 T300 150 V188 Q300 200 288 200 H12 Q0 200 0 188 Z\nE ink/25 152 172 62 9\n"
        + "p #A9724C M108 172 V66 Q108 34 150 34 Q192 34 192 66 V172 H178 V70 Q178 48 150 48 Q122 48 122 70 V172 Z\np #C65B45 M122 172 V70 Q122 48 150 48 Q178 48 178 70 V172 Z\nP #E08468 M127 168 V72 Q127 56 142 53 V168 Z\nc gold 168 116 4\nc #FFC96B 150 78 10\n"
        + "r #C98A5E 212 152 26 14 2\nr #D9A077 240 152 26 14 2\nr #D9A077 226 138 26 14 2\nw 7 ink M58 172 V112\nw 3.500 brownL M58 172 V112\np cream M28 92 H88 V118 H28 Z\nw 2.500 ink3 M36 101 H80 M36 109 H68\n";

    public static void Draw(Pen plain)
    {
        // The new names stand for other colours by name, not by code. The pen for the cottages is
        // derived from this one and adds to it.
        var pen =
            plain.With(("metal", "steel"), ("trim", "gold"), ("grip", "brown"), ("paint", "teal"), ("body", "stoneL"));
        // An empty slice leaves the attribute out, for pictures that keep their shape. The space
        // before data-slice separates it from what precedes it in the tag.
        void Save(string name, float width, float height, string recipe, string slice = "") =>
            Kit.Save(name, Pen.Svg(width, height, pen.Draw(recipe), slice == "" ? "" : $" data-slice=\"{slice}\""));

        Save("room/bell", 192, 206, Bell("amber", "amberL", "amberD", "redD", "brown"));
        Save("room/bell_still", 192, 206, Bell("stone", "stoneL", "stoneD", "night3", "night3"));
        // The number becomes part of the file's name, so a new order would give existing names
        // other mugs.
        foreach (var (i, paint, light, shade, sign) in new[]
        {
            (1, "red", "redL", "redD", "heart"), (2, "teal", "tealL", "tealD", "leaf"),
            (3, "amber", "amberL", "amberD", "sun"),
            (4, "blue", "blueL", "blueD", "moon"), (5, "violet", "violetL", "violetD", "star"),
            (6, "green", "greenL", "greenD", "feather"),
        })
            Save($"room/mug_{i}", 96, 84, Mug(paint, light, shade, sign));
        // The 16 in the slice matches the board's 12 units and the 4 of shadow under it.
        Save("panel/shelf", 64, 52,
            "R ink/30 0 8 64 44 0\nR #2A1A24 0 6 64 38 0\nR #3A2730 0 8 64 34 0\nR #A9724C 0 0 64 12 0\nR #D9A077 0 0 64 4 0\nR #2F1F28/50 0 12 64 4 0",
            "8,16,8,12");
        Save("room/steam", 48, 44,
            "w 5 cream/75 M14 42 Q6 32 14 23 Q22 14 14 4\nw 5 cream/75 M32 40 Q24 31 32 22 Q40 13 32 2");
        Save("room/house_open", 428, 172, House(true));
        Save("room/house_closed", 428, 172, House(false));
        Save("room/plot", 300, 200, Plot());
        // An envelope with a postmark beside the stamp and the post's stripes along its edges.
        Save("panel/envelope", 190, 88,
            "R ink/25 5 8 182 78 8\nr cream 2 2 184 78 8\nw 2 ink3/45 M84 30 Q92 24 100 30 T116 30 M84 38 Q92 32 100 38 T116 38 M84 46 Q92 40 100 46 T116 46",
            "130,20,30,24");
        // The stripes begin at 6 and 35, 29 apart, and the width is twice that. Copies side by
        // side keep the rhythm, since the next one begins at 58 + 6 = 64.
        Save("room/stripes", 58, 6, "P #D9695A M6 0 H20 L15 6 H1 Z\nP #6F9BC9 M35 0 H49 L44 6 H30 Z");

        // Research: a sewn patch, one that is only outlined in chalk, and the shine of an active one.
        string stitches = Many(20, i =>
        {
            // Twenty steps of pi / 10 make a full circle, so count and divisor must change
            // together. Each stitch spans 0.09 to both sides of its angle at radius 39, between
            // the inner disc of 33 and the edge at 44. The first goes from (86.8, 44.5) to (86.8,
            // 51.5).
            var a = i * MathF.PI / 10;
            return N(
                $"w 3.500 cream M{48 + 39 * MathF.Cos(a - 0.09f):0.#} {48 + 39 * MathF.Sin(a - 0.09f):0.#} L{48 + 39 * MathF.Cos(a + 0.09f):0.#} {48 + 39 * MathF.Sin(a + 0.09f):0.#}");
        });
        Save("room/patch", 96, 96, "C ink/25 49 52 45\nc #A9724C 48 48 44\n" + stitches + "C #E6D0A6 48 48 33");
        Save("room/patch_chalk", 96, 96, Many(22, i =>
        {
            // Again a full circle, 22 steps of pi / 11, with shorter and thinner dashes further
            // out, at radius 42.
            var a = i * MathF.PI / 11;
            return N(
                $"w 3 #A98F6B M{48 + 42 * MathF.Cos(a - 0.08f):0.#} {48 + 42 * MathF.Sin(a - 0.08f):0.#} L{48 + 42 * MathF.Cos(a + 0.08f):0.#} {48 + 42 * MathF.Sin(a + 0.08f):0.#}");
        }) + "C #D8BC90/45 48 48 36");
        Save("room/shine", 128, 128, Many(12, i =>
        {
            // Twelve rays, each a triangle with its base at radius 46 and its tip at 62. The disc
            // of radius 50 is painted afterwards and hides the bases. The first tip is at 64 + 62
            // = 126, just inside the width of 128.
            var a = i * MathF.PI / 6;
            return N(
                $"P gold/80 M{64 + 46 * MathF.Cos(a - 0.14f):0.#} {64 + 46 * MathF.Sin(a - 0.14f):0.#} L{64 + 62 * MathF.Cos(a):0.#} {64 + 62 * MathF.Sin(a):0.#} L{64 + 46 * MathF.Cos(a + 0.14f):0.#} {64 + 46 * MathF.Sin(a + 0.14f):0.#} Z");
        }) + "C legendaryL 64 64 50");

        // The same cottage in three versions.
        var day = pen.With(("leaf1", "#8FB55C"), ("leafD", "#638A45"), ("wall", "#F1DDB9"), ("wallD", "#D8BC90"),
            ("roof", "#C65B45"), ("roofL", "#E08468"));
        const string ground =
            "R #BFE1E3 0 0 150 100 8\nP #A8C574 M0 74 Q70 62 150 74 V92 Q150 100 142 100 H8 Q0 100 0 92 Z\n",
            house = "g translate(42 14) scale(1.1)\n@cottage\n/g\n";
        // The trees go before the house and so stand behind it; the path and flowers of the
        // richest version go after it.
        const string trees =
            "g translate(4 26) scale(0.8)\n@fir\n/g\ng translate(106 34) scale(0.7)\n@oak\n/g\ng translate(92 4) scale(0.45)\n@puff\n/g\n",
            more =
                "C #FFF6D8 26 18 11\nw 4 white/80 M92 24 Q86 16 92 10 Q98 4 92 -2\nP #E9D3A0 M78 100 Q74 92 82 84 H90 Q88 92 100 100 Z\ng translate(118 78) scale(0.6)\n@tuft\n/g\ng translate(14 80) scale(0.6)\n@tuft\n/g\nC #E88BA6 30 90 3\nC #F2B63C 46 94 3\nC #E88BA6 112 92 3\nC cream 60 88 2.500\n";
        // Index supplies the number in the name: detail_0 is the bare cottage, detail_1 has trees,
        // detail_2 everything. Inserting a version renumbers those after it.
        foreach (var (i, recipe) in new[] { ground + house, ground + trees + house,
            ground + trees + house + more }.Index())
            Kit.Save($"room/detail_{i}", Pen.Svg(150, 100, day.Draw(recipe)));

        // The nails lie 10 units from the sides, well within the margins of 30, so stretching
        // leaves them round.
        Save("panel/board", 120, 120,
            "R ink/30 3 9 114 110 12\nr #8A5A3C 2 2 116 112 12\nR #B98555 6 5 108 5 2\nr #C99A6B 16 16 88 84 5\nR #A97C50 18 18 84 8 3\nC gold 10 10 3\nC gold 110 10 3\nC gold 10 106 3\nC gold 110 106 3",
            "30,30,30,34");
        // One corner ornament, for the top left; the tome repeats it through mirroring matrices.
        // Across, x becomes 140 - x, so 3 turns into 137. Down, y becomes 134 - y and not 140 - y,
        // because the cover ends at 132 and the rest is shadow. It reaches 40 units, within the
        // slice of 48.
        const string gilt =
            "p gold M3 3 H40 Q38 13 27 13 Q26 26 13 27 Q13 38 3 40 Z\nP goldL M6 6 H34 Q30 9 22 9 L9 22 Q9 30 6 34 Z\nc goldL 13.5 13.5 3.2\n";
        Save("panel/tome", 140, 140,
            $"R ink/35 3 10 134 129 12\nr violetD 2 2 136 130 12\nR violet 5 5 130 5 3\nr night 14 14 112 106 8\nR night2 17 17 106 5 3\nw 1.500 gold/45 M24 24 H116 V110 H24 Z\n{gilt}g matrix(-1 0 0 1 140 0)\n{gilt}/g\ng matrix(1 0 0 -1 0 134)\n{gilt}/g\ng matrix(-1 0 0 -1 140 134)\n{gilt}/g",
            "48,48,48,52");
        // The folded corner begins at 33 across and 31 down. Margins of 18 start at 48 - 18 = 30
        // and so keep it whole; the dark note has the same measures.
        Save("panel/note", 48, 48, "R ink/22 3 5 44 42 3\nR #FFF6E0 1 1 44 42 3\nP #E9D5AC M45 31 V43 H33 Z",
            "14,14,18,18");
        Save("panel/note_dark", 48, 48,
            "R ink/25 3 5 44 42 4\nR night 1 1 44 42 4\nR night2 1 1 44 5 4\nP night3 M45 31 V43 H33 Z", "14,14,18,18");
        // The branches between them. Done research has a coloured thread, other research a grey one.
        foreach (var (name, w, h, path, leaves) in new[]
        {
            ("branch", 70f, 66f, "M66 62 Q60 30 34 26 Q10 20 6 4",
                "P greenL M40 24 Q34 6 50 4 Q56 18 40 24 Z\nP green M26 24 Q12 34 16 46 Q32 44 26 24 Z"),
            ("branch_in", 70f, 66f, "M6 62 Q10 44 34 38 Q60 32 66 4",
                "P greenL M30 38 Q18 22 32 14 Q42 26 30 38 Z\nP redL M52 30 Q62 36 58 48 Q44 46 52 30 Z"),
            ("stem", 40f, 44f, "M20 42 V2",
                "P greenL M20 28 Q4 28 4 12 Q20 12 20 28 Z\nP green M20 22 Q36 22 36 6 Q20 6 20 22 Z"),
        })
            Kit.Save("room/" + name,
                Pen.Svg(w, h,
                    pen.Draw(leaves)
                        + $"<path d=\"{path}\" fill=\"none\" stroke=\"{Palette.Code("greenD")}\" stroke-width=\"5\" stroke-dasharray=\"9 7\"/>"));
    }
}
