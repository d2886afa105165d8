/*
 * Builds each room as a recipe, a text with one drawing command a line, in which later commands
 * cover earlier ones. Draw is the entry: it calls a method for each room, has the pen turn the
 * recipe into drawing code, and stores the result as an SVG picture through Kit. The room methods
 * join fragments from helpers such as N, Many and Boards, so the order of the joins runs from back
 * to front. Scatter comes from loop indices and remainders, not from chance, so it is the same in
 * each run.
 */
using System.Globalization;
using System.Text;

namespace Fablemarch.Pictures;

/// <summary>
/// Draws the rooms of a company, the post office and Tallow's workshop from sheets of coloured paper like the
/// <see cref="Scenes"/>, and the furniture in front of characters.
/// </summary>
static class Rooms
{
    /// <summary>
    /// Size of a full room in units. Many recipes also contain 1560 and 720 as plain numbers, so a
    /// change here has to be made there too.
    /// </summary>
    const int W = 1560, H = 720;

    /// <summary>
    /// The invariant culture keeps the decimal point, since a comma from the local culture would
    /// spoil numbers such as 0.9. The newline ends the last command, so callers can join fragments
    /// with a plain +.
    /// </summary>
    internal static string N(FormattableString text) => text.ToString(CultureInfo.InvariantCulture) + "\n";

    internal static string Put(string thing, float x, float y, float scale) =>
        N($"g translate({x} {y}) scale({scale})\n@{thing}\n/g");

    /// <summary>
    /// Calls one with 0 to count - 1 and joins the results without a separator, so each fragment
    /// has to end its own line. A count of 0 gives an empty text, a negative one throws.
    /// </summary>
    internal static string Many(int count, Func<int, string> one) =>
        string.Concat(Enumerable.Range(0, count).Select(one));

    /// <summary>Light of a lamp: rings of one colour each, brighter towards the middle.</summary>
    internal static string Glow(float x, float y, float r, string colour, int strength = 12) =>
        N(
            $"C {colour}/{strength} {x} {y} {r}\nC {colour}/{strength} {x} {y} {r * 0.68f}\nC {colour}/{strength} {x} {y} {r * 0.4f}");

    /// <summary>Boards side by side in slightly different colours, with a dark seam and nails.</summary>
    internal static string Boards(int x, int y, int width, int height, int board, string[] faces, string seam,
        string light, bool upright = true) => Many((upright
        ? width
        : height)
        / board
        + 1,
        i =>
    {
        // Moves 7 faces on for each board: three faces come in the order 0, 1, 2 and four in the
        // order 0, 3, 2, 1. With seven faces the remainder would stay 0 and the boards would look
        // alike.
        var face = faces[i * 7 % faces.Length];
        if (upright)
        {
            // The last board is cut at the right edge. Width 1560 and boards of 74 give 22 boards,
            // of which the last starts at 1554 and is 6 wide. When the width divides evenly, the
            // extra board has width 0 and is left out.
            var (at, wide) = (x + i * board, Math.Min(board, x + width - (x + i * board)));
            return wide <= 0
                ? ""
                : N(
                    $"R {face} {at} {y} {wide} {height}\nR {light}/22 {at + 3} {y} 4 {height}\nR {seam} {at + wide - 3} {y} 3 {height}");
        }
        // Lying boards are cut the same way at the bottom. Their joints come every 390 units,
        // shifted by 173 a row (0, 173, 346, 129), so those of neighbouring rows don't line up.
        var (top, high) = (y + i * board, Math.Min(board, y + height - (y + i * board)));
        return high <= 0
            ? ""
            : N(
                $"R {face} {x} {top} {width} {high}\nR {light}/22 {x} {top + 3} {width} 4\nR {seam} {x} {top + high - 3} {width} 3")
                + Many(width / 390 + 1,
                    k =>
                        N(
                            $"R {seam} {x + k * 390 + i * 173 % 390} {top} 3 {high}\nC {seam}/80 {x + k * 390 + i * 173 % 390 - 10} {top + high / 2} 3\nC {seam}/80 {x + k * 390 + i * 173 % 390 + 13} {top + high / 2} 3"));
    });

    /// <summary>
    /// The position and size are those of the glass; the frame reaches 14 units beyond it on each
    /// side. The moon is a crescent because a second disc in the sky's #2F3A68 covers part of it,
    /// so change that colour in both places. The bars come last, to lie over the sky.
    /// </summary>
    internal static string Night(int x, int y, int width, int height, string frame, string lit) =>
        N(
            $"R {frame} {x - 14} {y - 14} {width + 28} {height + 28} 8\nR {lit} {x - 14} {y + height + 8} {width + 28} 12 4\nR #2F3A68 {x} {y} {width} {height}\nP #3F4A7C M{x} {y + height * 0.45f} Q{x + width * 0.5f} {y + height * 0.3f} {x + width} {y + height * 0.5f} V{y + height} H{x} Z\nP #283056 M{x} {y + height * 0.78f} Q{x + width * 0.3f} {y + height * 0.62f} {x + width * 0.6f} {y + height * 0.8f} T{x + width} {y + height * 0.74f} V{y + height} H{x} Z")
        + N(
            $"C #FFF1C9 {x + width * 0.68f} {y + height * 0.27f} {width * 0.13f}\nC #2F3A68 {x + width * 0.74f} {y + height * 0.23f} {width * 0.11f}\nC cream {x + width * 0.2f} {y + height * 0.18f} 2.2\nC cream {x + width * 0.36f} {y + height * 0.34f} 1.6\nC cream {x + width * 0.14f} {y + height * 0.44f} 1.8\nC cream {x + width * 0.88f} {y + height * 0.5f} 1.6")
        + N($"R {frame} {x + width / 2 - 4} {y} 8 {height}\nR {frame} {x} {y + height / 2 - 4} {width} 8");

    static string Kitchen(bool shelves)
    {
        var wall = N(
            $"R #4E3646 0 0 {W} {H}\nC #5D414A 796 320 720\nC #6D4C4E 796 320 520\nC #80594F 796 320 340\nC #986C50/85 796 310 210");
        var bricks = Many(26, i => N($"R #3A2735/22 {i * 211 % 1500} {110 + i * 67 % 330} {46 + i % 3 * 12} 15 5"));
        var low = Boards(0, 470, W, 250, 74, ["#5A3A34", "#613F37", "#553631"], "#3F2729", "#C08A5C");
        // Covers 456 to 478 and so hides the upper ends of the boards, which start at 470; it has
        // to follow them.
        var rail = N($"R #7A4E3A 0 456 {W} 22\nR #A9724C 0 456 {W} 5");
        var beam = N($"R #4A2E2C 0 56 {W} 50\nR #74492F 0 56 {W} 42\nR #A06C40 0 92 {W} 6")
            + Many(9, i => N($"R #4A2E2C/60 {i * 190 + 40} 74 70 3 1"));
        if (!shelves) return wall + bricks + low + rail + beam;

        // The right half: pans, herbs and onions below the ceiling, the window at night, and the fire at the edge.
        var hung = Put("kitchen_pan", 1036, 96, 0.9f) + Put("kitchen_herbs", 1094, 96, 0.9f)
            + Put("kitchen_pan", 1150, 96, 1.15f)
            + Put("kitchen_onions", 1226, 96, 0.8f) + Put("kitchen_herbs", 1280, 96, 1.05f)
            + Put("kitchen_pan", 1342, 96, 0.8f)
            + Put("kitchen_onions", 1420, 96, 0.95f) + Put("kitchen_herbs", 1480, 96, 0.9f);
        var fire = N(
            $"R #5D4A52 1392 250 220 480 10\nR #75606A 1372 232 240 34 6\nR #927A80 1372 232 240 8 4\nP #2A1A24 M1424 720 V360 Q1424 316 1470 316 H1600 V720 Z\nC #FF9A3C/30 1530 560 130\nP #E8702E M1450 640 Q1440 560 1480 520 Q1484 550 1500 540 Q1500 480 1540 440 Q1540 500 1570 510 V640 Z\nP #FFC04A M1474 640 Q1470 590 1496 566 Q1508 590 1520 560 Q1530 520 1546 510 Q1550 560 1570 570 V640 Z\nR #4A2E2C 1436 628 160 26 10\nR #6B4432 1450 612 150 22 10")
            + Glow(1520, 520, 330, "#FFA04A", 7);
        return wall + bricks + Night(1176, 196, 160, 184, "#7A4E3A", "#A9724C") + low + rail + fire + beam + hung;
    }

    /// <summary>
    /// A long counter seen from the front, with things on it. It covers the lower part of whoever sits at it.
    /// </summary>
    internal static string Counter(string top, string lit, string front, string seam, string things) => things
        + N($"R {front} 0 100 {W} 140\nR {top} 0 84 {W} 28 5\nR {lit} 0 84 {W} 8 4\nR {seam}/50 0 112 {W} 8")
        + Many(15, i => N($"R {seam}/45 {i * 112 + 30} 124 4 116"));

    static string Lane()
    {
        var sky = N(
            $"R #3B3560 0 0 {W} {H}\nP #574A78 M0 130 Q400 80 800 140 T1560 110 V720 H0 Z\nP #86638A M0 230 Q400 180 800 236 T1560 210 V720 H0 Z\nP #C28A8C M0 320 Q400 280 800 324 T1560 300 V720 H0 Z")
            + Many(40, i => N($"C cream/{30 + i * 37 % 60} {i * 263 % W} {i * 71 % 190 + 66} {1.2f + i % 3 * 0.7f}"))
            + N($"C #FFE9B0/25 1390 150 60\nC #FFF1C9 1390 150 40");
        string Roofs(int y, string wall, string roof, string light, int step, int seed) => Many(W / step + 2, i =>
        {
            // The second value raises each house by 0 to 59: with seed 3 the first four get 3, 56,
            // 49 and 42. The walls are H tall from there, so their lower ends fall below the
            // picture.
            var (x, up) = (i * step - 40, (i * 53 + seed) % 60);
            return N(
                $"R {wall} {x} {y - up} {step - 10} {H}\nP {roof} M{x - 14} {y - up + 4} L{x + step / 2 - 5} {y - up - 74} L{x + step + 4} {y - up + 4} Z\nR {roof} {x + step / 2 + 18} {y - up - 76} 18 50\nR #FFD98A {x + step / 2 - 24} {y - up + 26} 16 22 3\nR #FFD98A/{light} {x + step / 2 + 8} {y - up + 26} 16 22 3");
        });
        // The far row comes first, the near one overlaps it, and the road from 560 covers the feet
        // of both. After every 26 stones the paving moves 44 down.
        return sky + Roofs(330, "#6D5580", "#54466A", "70", 150, 3) + Roofs(430, "#54466A", "#3D3258", "90", 210, 31)
            + N($"R #4A3D5E 0 560 {W} 160\nR #5D4E70 0 560 {W} 8")
            + Many(80,
                i => N($"R #5D4E70/70 {i * 61 % 1560 + i / 26 * 14} {580 + i / 26 * 44} {40 + i % 3 * 8} 26 11"));
    }

    static string Post()
    {
        var wall = N($"R #3F5A72 0 0 {W} {H}");
        string[] paper = ["#F2DFBE", "#E9C9A0", "#DCE3D6", "#F0D0C2", "#D5DCE8"],
            seal = ["#C65B45", "#4C86C6", "#7BAA3B", "#8158B4", "#E0952B"];
        var holes = Many(14 * 6, i =>
        {
            var (x, y) = (i % 14 * 113 - 8, i / 14 * 92 + 74);
            // 0 to 4 is the number of letters in the pile, 5 gives one large tilted letter and 6 a
            // parcel. The first seven holes get 0, 2, 4, 6, 1, 3, 5. Since 14 columns are a
            // multiple of 7, each row would repeat the one above without the row term, which adds
            // 11 % 7 = 4.
            var full = (i * 37 + i / 14 * 11) % 7;
            return N(
                $"R #5F84A2 {x} {y} 113 92\nR #8DB0CA {x} {y} 113 6\nR #2C4054 {x + 7} {y + 8} 99 78 4\nR #223345 {x + 7} {y + 8} 99 14 4")
                + (full < 5 ? Many(full,
                    k =>
                        N(
                            $"g rotate({(i + k) % 3 - 1} {x + 50} {y + 80})\nR {paper[(i + k) % 5]} {x + 14 + k % 2 * 5} {y + 76 - k * 11} 80 9 2\nR {seal[(i * 3 + k) % 5]} {x + 26 + (i + k) % 4 * 14} {y + 76 - k * 11} 10 9\n/g"))
                : full == 5
                    ? N(
                        $"g rotate(-9 {x + 50} {y + 60})\nR {paper[i % 5]} {x + 26} {y + 24} 52 62 3\nC {seal[i % 5]} {x + 52} {y + 54} 8\n/g")
                    : N(
                        $"R #C99A63 {x + 24} {y + 42} 58 42 3\nR #8A5A3C {x + 50} {y + 42} 6 42\nR #8A5A3C {x + 24} {y + 60} 58 6"));
        });
        // The thin dark sheet follows the holes to mute them, and the glow follows the sheet so
        // that the light itself is not muted.
        return wall + holes + N($"R #1E2A3A/22 0 66 {W} 560\nR #35506A 0 626 {W} 94")
            + Glow(430, 300, 420, "#FFCF7A", 9);
    }

    static string Planks() =>
        Boards(0, 0, W, H, 90, ["#93AF9C", "#9CB8A5", "#8AA693", "#97B3A0"], "#67836F", "#DCEBDD", upright: false)
        + Glow(780, 330, 640, "#FFE3AE", 9) + N($"P #33483C/16 M0 0 H{W} V110 Q780 150 0 110 Z");

    static string Study()
    {
        var wall = N(
            $"R #3B2B4A 0 0 {W} {H}\nC #4B3556 430 330 620\nC #63435C 430 330 430\nC #86595C 430 330 290\nC #B27E5E/80 430 320 180");
        string[] back = ["#8A4A5E", "#4F628C", "#5A7A62", "#A8714E", "#7A5A96", "#B49A6A"];
        // 44 places of 36 units make 1584, enough for the width of 1560. The shelf is joined after
        // its books, and its upper edge at 200 + row * 128 is where they stand.
        var books = Many(4, row => Many(44, i =>
        {
            var h = 52 + (i * 31 + row * 17) % 30;
            var x = i * 36 + row * 9 % 20;
            // One place in eleven holds a candle: 7, 18, 29 and 40 on the top shelf, 4, 15, 26 and
            // 37 on the next, so they don't stand in columns.
            return (i + row * 3) % 11 == 7
                ? N(
                    $"R #F3E6C8 {x + 8} {200 + row * 128 - 44} 14 44 3\nP #FFC04A M{x + 15} {200 + row * 128 - 66} Q{x + 24} {200 + row * 128 - 50} {x + 15} {200 + row * 128 - 46} Q{x + 6} {200 + row * 128 - 50} {x + 15} {200 + row * 128 - 66} Z")
                : N(
                    $"R {back[(i * 5 + row) % 6]} {x} {200 + row * 128 - h} {28 + i % 2 * 4} {h} 2\nR cream/20 {x + 4} {200 + row * 128 - h + 12} 20 4");
        }) + N($"R #2A1D36 0 {208 + row * 128} {W} 12\nR #6B4A52 0 {200 + row * 128} {W} 12"));
        return wall + books + N($"R #2A1D36/45 0 0 {W} {H}") + Glow(430, 300, 460, "#FFD27A", 11)
            + N($"R #4A3040 0 640 {W} 80\nR #6B4650 0 640 {W} 8");
    }

    /// <summary>
    /// The cloth for research: linen on a rod, with a hem, a fringe and the signs of the three races in faint thread.
    /// </summary>
    static string Cloth()
    {
        // Has to equal the width of 830 with which Draw saves the cloth, or the right hem would be
        // cut off or leave a margin.
        const int w = 830;
        var fringe = Many(49, i => N($"w 3 #D8BC90 M{30 + i * 16} 520 V{546 + i % 3 * 4}"));
        var weave = Many(33, i => N($"R #E3CDA2/40 22 {44 + i * 15} {w - 44} 2"));
        // The dark sheet lies 4 units to the right of the linen and 10 lower, and shows as its
        // shadow. The rod is joined late to cover the upper edge, and the loops last to go over
        // the rod.
        return N($"R ink/25 22 32 {w - 36} 500 6\nR #F3E4C4 18 22 {w - 36} 500 4") + weave
            + N($"w 4 #C65B45 M34 40 H{w - 34} V506 H34 Z\nw 1.500 #C65B45 M42 48 H{w - 42} V498 H42 Z")
            + Many(25,
                i =>
                    N(
                        $"P #4C86C6 M{50 + i * 30} 40 L{56 + i * 30} 33 L{62 + i * 30} 40 L{56 + i * 30} 47 Z\nP #4C86C6 M{50 + i * 30} 506 L{56 + i * 30} 499 L{62 + i * 30} 506 L{56 + i * 30} 513 Z"))
            + fringe
            + N($"r brown 4 8 {w - 8} 18 9\nR brownL 12 11 {w - 24} 5 2\nc gold 10 17 9\nc gold {w - 10} 17 9")
            + Many(14, i => N($"R #D8BC90 {50 + i * 55} 6 12 24 4"));
    }

    /// <summary>The back garden at dusk: a hedge, a fence, and lanterns on a string.</summary>
    static string Garden()
    {
        string[] lamps = ["#FFC96B", "#F2A06A", "#F6DD92"];
        var sky = N(
            $"R #43518A 0 0 {W} {H}\nP #5F6BA0 M0 130 Q400 90 800 140 T1560 120 V720 H0 Z\nP #8C84AC M0 230 Q400 190 800 236 T1560 220 V720 H0 Z\nP #C99CA6 M0 310 Q400 280 800 314 T1560 300 V720 H0 Z")
            + Many(30, i => N($"C cream/{30 + i * 37 % 60} {i * 263 % W} {i * 71 % 160 + 66} {1.2f + i % 3 * 0.7f}"));
        var hedge = Many(27, i => N($"C #3F6A5C {i * 62 - 10} {372 + i * 29 % 26} {52 + i * 13 % 18}"))
            + N($"R #3F6A5C 0 380 {W} 120")
            + Many(27, i => N($"C #4F7D66 {i * 62 - 18} {366 + i * 29 % 26} {34 + i * 13 % 14}"));
        var fence = Many(34,
            i =>
                N(
                    $"P #C9A27A M{i * 48 - 8} 520 V420 L{i * 48 + 6} 404 L{i * 48 + 20} 420 V520 Z\nP #E3C39A M{i * 48 - 8} 520 V420 L{i * 48 + 6} 404 V520 Z"))
            + N($"R #B58A62 0 436 {W} 10\nR #B58A62 0 486 {W} 10");
        // The upper edge runs between 500 and 512, so the grass hides the feet of the pickets,
        // which end at 520.
        var grass =
            N($"P #5E8F62 M0 512 Q780 488 1560 512 V720 H0 Z\nE #74A56C/80 980 610 520 74\nE #8DB878/70 980 612 360 48")
            + Many(18,
                i =>
                    N(
                        $"w 3 #4A7A55 M{i * 91 + 20} {560 + i * 47 % 120} q-4 -14 -9 -18 M{i * 91 + 24} {560 + i * 47 % 120} q2 -16 8 -20"));
        var lights = N($"w 3 #33263F M0 150 Q260 250 520 150 Q780 250 1040 150 Q1300 250 1560 150") + Many(18, i =>
        {
            var (x, t) = (i * 87 + 43, (i * 87 + 43) % 520 / 520f);
            // Puts the lantern on the string. An arc with its ends at 150 and its control point at
            // 250 has the height 150 + 200t(1 - t), where t is the part of its 520 units already
            // passed. At x = 304, t is 0.585 and y about 199. Change the string and this formula
            // together.
            var y = 150 + 200 * t * (1 - t);
            return N(
                $"C {lamps[i % 3]}/22 {x} {y + 18} 26\nR #33263F {x - 4} {y} 8 6\nE {lamps[i % 3]} {x} {y + 18} 11 13\nC #FFF3CC {x - 3} {y + 14} 4");
        });
        return sky + hedge + fence + grass + lights;
    }

    /// <summary>A desk by candlelight with the covers of an open book, which has room for two sheets.</summary>
    static string Desk() =>
        Boards(0, 0, W, H, 96, ["#545E8A", "#5A6491", "#4E5882"], "#3A4266", "#9AA3CF", upright: false)
        + Glow(780, 200, 760, "#FFC98A", 7)
        + N(
            $"R ink/30 166 140 1236 584 20\nr #7A3B36 160 126 1240 588 18\nR #964B42 166 130 1228 6 3\nR #5E2C2A 762 128 36 584\nR #6B332F 768 128 24 584")
        + Many(2, i => N($"R #D8BC90 {182 + i * 610} 148 586 556 8\nR #E9D5AC {182 + i * 610} 148 586 552 8"));

    public static void Draw(Pen plain)
    {
        // The scene/ prefix also sets the resolution: Shipping looks names up by their start and
        // gives these one pixel per unit in place of the usual two.
        void Save(string name, float width, float height, string recipe) =>
            Kit.Save("scene/" + name, Pen.Svg(width, height, plain.Draw(recipe)));

        Save("kitchen", W, H, Kitchen(shelves: true));
        Save("pantry", W, H, Kitchen(shelves: false));
        Save("lane", W, H, Lane());
        Save("post", W, H, Post());
        Save("planks", W, H, Planks());
        Save("study", W, H, Study());
        Save("garden", W, H, Garden());
        Save("desk", W, H, Desk());
        Save("cloth", 830, 560, Cloth());
        // Counter joins the things before its own wood, which starts at 84, so whatever part of
        // them reaches below that line is hidden behind the counter.
        Save("kitchen_table", W, 240,
            Counter("#B4774A", "#DDA56C", "#7A4A36", "#4A2E2C",
                Put("kitchen_candle", 950, 26, 1) + Put("kitchen_loaf", 596, 32, 0.9f)
                    + Put("kitchen_jug", 1344, 24, 1)));
        Save("post_counter", W, 240, Counter("#C08A58", "#E8BC84", "#8E5C40", "#54382E", ""));
    }
}
