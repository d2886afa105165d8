/*
 * Composes six full-size rooms as recipe text and saves them as SVG pictures through Kit. Draw is
 * the entry: it runs one method for each room, and Save has the pen turn the recipe into drawing
 * code. A room method starts with the wall and appends to it, and what comes later covers what is
 * there, so moving a statement changes what is in front. Unlike in Rooms, N adds no newline here:
 * each fragment has to bring its own. Scatter depends only on loop indices and coordinates, so it
 * is the same in each run.
 */
using System.Globalization;

namespace Fablemarch.Pictures;

/// <summary>
/// Draws the rooms behind screens from sheets of paper, without outlines and lit by one lamp. What players touch there
/// is a separate picture in <see cref="Props"/>.
/// </summary>
static class Workshops
{
    const int W = 1560, H = 720;

    static readonly (string Dark, string Face, string Light)[] Wools =
    [
        ("#7E2B35", "#A33E44", "#C9696A"), ("#2C5A62", "#3D7C80", "#6CA9A5"), ("#9A6424", "#C08836", "#E0B263"),
        ("#5A3F7E", "#76579C", "#9F83C0"),
        ("#4E6A34", "#6D8B48", "#98B16F"), ("#A78C6C", "#CBB08B", "#E6D2B0"), ("#34507C", "#4C6E9E", "#7E9CC4"),
        ("#93505E", "#B97080", "#DB9CA6"),
    ];

    static string N(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);

    static string Put(string thing, float x, float y, float scale = 1) =>
        N($"g translate({x} {y}) scale({scale})\n@{thing}\n/g\n");

    static string Wool(float x, float y, float r, int kind)
    {
        // Kinds wrap at the number of entries, now 8: the crates pass their x, so 14 gives entry 6
        // and 1440 entry 0. Adding an entry therefore recolours balls all over the shop. A
        // negative kind would give a negative index and throw.
        var (dark, face, light) = Wools[kind % Wools.Length];
        string Strand(float dx) =>
            N(
                $"w {r * 0.1f:0.#} {dark} M{x - r * 0.55f + dx:0.#} {y - r * 0.62f:0.#} Q{x + r * 0.25f + dx:0.#} {y - r * 0.2f:0.#} {x + r * 0.1f + dx:0.#} {y + r * 0.74f:0.#}\n");
        // The face has 0.9 of the radius and sits about 0.11 of it up and to the left, so it meets
        // the edge there and leaves a dark rim at the lower right. The strands lie on top of it.
        return N($"C {dark} {x:0.#} {y:0.#} {r:0.#}\nC {face} {x - r * 0.07f:0.#} {y - r * 0.08f:0.#} {r * 0.9f:0.#}\n")
            + Strand(-r * 0.12f) + Strand(r * 0.2f)
            + N(
                $"w {r * 0.11f:0.#} {light} M{x - r * 0.66f:0.#} {y - r * 0.05f:0.#} Q{x - r * 0.2f:0.#} {y - r * 0.8f:0.#} {x + r * 0.5f:0.#} {y - r * 0.42f:0.#}\n");
    }

    /// <summary>Light as rings of one colour each, because paper has no gradients.</summary>
    static string Glow(float x, float y, float width, float height, string color, int strength, int rings = 4) =>
        string.Concat(Enumerable.Range(0, rings)
            .Select(i =>
                N(
                    $"E {color}/{strength} {x} {y} {width * (1 - i / (rings + 0.6f)):0} {height * (1 - i / (rings + 0.6f)):0}\n")));

    /// <summary>
    /// Draws just the seams, a dark line of 3 units with a light one of 2 beside it, across the
    /// whole width. The faces of the boards are whatever was painted before, so the ground has to
    /// come first.
    /// </summary>
    static string Boards(float y, float height, float each, string gap, string light) =>
        string.Concat(Enumerable.Range(0, (int)(W / each) + 1).Select(i =>
            N($"R {gap} {i * each:0.#} {y} 3 {height}\nR {light} {i * each + 3:0.#} {y} 2 {height}\n")));

    public static void Draw(Pen plain)
    {
        Save("yarnhouse", plain, YarnHouse());
        Save("school", plain, School());
        Save("catalogue", plain, Catalogue());
        Save("nightcloth", plain, Cloth());
        // Porch writes its own colours as codes, so these replacements for named colours can only
        // reach the pictures that it places by name, such as the ivy.
        Save("porch",
            plain.With(("leaf1", "#8FB55C"), ("leafD", "#638A45"), ("wall", "#EBDCC4"), ("wallD", "#D6C3AA"),
                ("roof", "#C98E86"), ("roofL", "#DBA99E")),
            Porch());
        Save("storeroom", plain, Storeroom());
    }

    /// <summary>
    /// Rooms saves under the same scene/ prefix, so a name used in both classes would stand for two
    /// pictures. The cloth here is nightcloth, the one there is cloth.
    /// </summary>
    static void Save(string name, Pen pen, string recipe) => Kit.Save("scene/" + name, Pen.Svg(W, H, pen.Draw(recipe)));

    /// <summary>
    /// A wool shop on a rainy evening. The lamp hangs above the table. The guest stands in front of the window; the
    /// shelf at the right is empty.
    /// </summary>
    static string YarnHouse()
    {
        string room = N($"R #50323B 0 0 {W} {H}\n") + Boards(60, 500, 78, "#462933", "#593942");
        // Pigeonholes up to the ceiling.
        room += "R #3A2229 492 40 576 440 6\n";
        for (int row = 0; row < 5; row++)
            for (int column = 0; column < 6; column++)
            {
                float x = 500 + column * 94, y = 46 + row * 86;
                int kind = row * 5 + column * 3;
                room += N($"R #2B1820 {x} {y} 86 76 4\n");
                // The cat takes the whole hole: continue skips the wool and also the shelf strip
                // at the end of the loop.
                if (row == 1 && column == 4) { room += Put("sleepingcat", x + 3, y + 22, 1.24f); continue; }
                // One large ball where the remainder is 2, such as column 2 in the top row and
                // column 1 in the third. The other holes get two balls, and a third above them
                // unless (row + column) % 3 is 1.
                if ((row * 3 + column) % 5 == 2) room += Wool(x + 43, y + 44, 31, kind);
                else
                {
                    room += Wool(x + 22, y + 55, 20, kind)
                        + Wool(x + 63, y + 55, 20, kind + ((row + column) % 2 == 0 ? 0 : 3));
                    if ((row + column) % 3 != 1) room += Wool(x + 43, y + 26, 20, kind + 1);
                }
                room += N($"R #7A4C3C {x - 8} {y + 76} 102 10\nR #9A6548 {x - 8} {y + 76} 102 3\n");
            }
        // The wet window and the stove.
        room +=
            "R #7A4C3C 232 92 236 262 10\nR #9A6548 232 92 236 8 4\nR #2D3F63 246 106 208 234 4\nP #3C5480 M246 230 Q300 190 350 226 T454 210 V340 H246 Z\nP #2A3858 M246 290 Q310 256 370 288 T454 276 V340 H246 Z\nC #F3D58B/80 398 252 5\nC #F3D58B/80 414 262 4\nC #F3D58B/60 290 270 4\n";
        // The streaks start within 254 to 449 across and 112 to 311 down and run 5 left and 18
        // down, so they stay on the glass. The bars and curtains are appended afterwards and cover
        // some of them.
        for (int i = 0; i < 26; i++) room += N($"w 2 #A9C3E6/45 M{254 + i * 53 % 196} {112 + i * 37 % 200} l-5 18\n");
        room +=
            "R #7A4C3C 344 100 12 244 0\nR #7A4C3C 240 214 220 10 0\nR #9A6548 222 346 256 14 4\nP #8E3A42 M222 84 H300 Q286 190 232 236 Q222 160 222 84 Z\nP #A34B50 M222 84 H262 Q254 170 226 214 Z\nP #8E3A42 M478 84 H400 Q414 190 468 236 Q478 160 478 84 Z\nP #7A3039 M478 84 H440 Q448 170 474 214 Z\nR #C08836 212 78 276 9 4\n";
        // Floor, rug, and the shelf at the right.
        room += "R #3A2229 0 548 1560 172 0\nP #5F3D36 M0 556 H1560 V720 H0 Z\n"
            + string.Concat(
                Enumerable.Range(0, 14)
                    .Select(i => N($"w 3 #4B2E2B M{780 + (i - 6.5f) * 100:0} 556 L{780 + (i - 6.5f) * 190:0} 720\n")));
        room += Put("stove", 138, 238);
        room +=
            "R #6A4134 1098 96 316 500 8\nR #3A2229 1110 108 292 488 4\nR #7A4C3C 1098 96 316 14 6\nR #9A6548 1090 88 332 12 5\nR #7A4C3C 1104 322 304 16 2\nR #9A6548 1104 322 304 5 2\nR #7A4C3C 1104 552 304 18 2\nR #9A6548 1104 552 304 5 2\n";
        // The lamp and its light.
        room += Glow(780, 300, 520, 330, "#FFC873", 7, 5) + Glow(214, 470, 190, 150, "#FF9A4A", 9, 3)
            + "R #2B1820 777 0 6 92 0\n" + Put("woollamp", 700, 74);
        // The round table.
        room +=
            "E #2B1820/40 780 628 270 42\nP #6E2F3C M560 476 H1000 L1030 612 Q1000 640 960 618 Q920 650 870 626 Q825 656 780 628 Q735 656 690 626 Q640 650 600 618 Q560 640 530 612 Z\nP #85404A M560 476 H1000 L1006 506 Q780 566 554 506 Z\nE #F0D9AE 780 474 226 52\nE #FBEBC8 780 468 214 45\nE #E8C98F/60 780 470 150 28\n";
        // Eleven dots along the edge of the tablecloth: half a sine wave takes y from 524 at the
        // ends to 558 in the middle, so the row sags like the cloth.
        for (int i = 0; i < 11; i++)
            room += N($"C #F0D9AE {572 + i * 41.6f:0} {524 + 34 * MathF.Sin(MathF.PI * i / 10):0} 5\n");
        // Only wide screens show these: a crate of wool at each side.
        foreach (int x in new[] { 14, 1440 })
            room += Wool(x + 30, 520, 24, x) + Wool(x + 76, 516, 26, x + 3) + Wool(x + 52, 484, 22, x + 5)
                + N(
                    $"R #7A4C3C {x} 532 106 74 4\nR #9A6548 {x} 532 106 10 3\nR #5F3D36 {x + 6} 560 94 4 0\nR #5F3D36 {x + 6} 582 94 4 0\n");
        return room;
    }

    /// <summary>
    /// Lantern School in the evening: the lantern lights the blackboard, the windows are dark, desks fill the lower
    /// edge.
    /// </summary>
    static string School()
    {
        string room = N($"R #3F3A66 0 0 {W} {H}\n") + Boards(0, 430, 86, "#383460", "#474272")
            + "R #2A2749 0 430 1560 14 0\nR #5E4A5E 0 444 1560 276 0\n"
            + Boards(444, 276, 120, "#514054", "#6A566A");
        foreach (int x in new[] { 8, 186, 1404 })
        {
            room += N(
                $"R #6A4A48 {x} 92 148 262 8\nR #1F2145 {x + 12} 104 124 238 4\nP #2E2F5E M{x + 12} 262 Q{x + 60} 226 {x + 136} 258 V342 H{x + 12} Z\nP #26274F M{x + 30} 342 V250 L{x + 44} 226 L{x + 58} 250 V342 Z\nC #F3D58B {x + 44} 262 4\n");
            for (int i = 0; i < 10; i++)
                room += N(
                    $"C #FFF1C9/{50 + i * 17 % 50} {x + 20 + i * 47 % 108} {116 + i * 31 % 100} {1.4f + i % 3 * 0.6f}\n");
            room +=
                N($"R #6A4A48 {x + 69} 100 9 246 0\nR #6A4A48 {x + 8} 216 132 8 0\nR #8A6253 {x - 8} 350 164 12 4\n");
        }
        // The moon hangs in the second window, so it must follow the loop that paints the glass.
        // The second disc has the colour of the glass, #1F2145, and cuts the first to a crescent.
        room += "C #FFF1C9 290 146 20\nC #1F2145 298 140 17\n";
        // Ring i of a glow has 1 - i / (rings + 0.6) of the full size, so the innermost doesn't
        // shrink to nothing: with six rings it keeps 1 - 5 / 6.6, about 0.24.
        return room + Glow(1300, 150, 1150, 560, "#FFC873", 7, 6) + Glow(190, 420, 260, 230, "#FFC873", 7, 3);
    }

    /// <summary>The wall with small drawers behind Madam Colophon's desk.</summary>
    static string Catalogue()
    {
        string room = N($"R #3E5A55 0 0 {W} {H}\nR #475940 0 58 {W} 520 0\n");
        for (int row = 0; row < 7; row++)
            for (int column = 0; column < 15; column++)
            {
                float x = 6 + column * 104, y = 68 + row * 72;
                // Picks the drawers that stand open: column 10 in row 0, column 4 in row 1, column
                // 9 in row 4 and column 3 in row 5, and none in the other rows.
                bool open = (row * 7 + column * 5) % 23 == 4;
                room += N(
                    $"R #62785A {x} {y} 96 64 5\nR #7A9170 {x} {y} 96 5 3\nR #D9C199/70 {x + 26} {y + 14} 44 17 2\nR #6F7A55/70 {x + 32} {y + 20} {18 + (row * 5 + column * 3) % 15} 3 1\nE #C59A4C/80 {x + 48} {y + 45} 8 5\n");
                // Painted over the closed drawer, with a front 18 units lower and 8 wider, so that
                // it seems pulled out. It ends at y + 74, two units into the row below, whose
                // drawers are painted later and cover that strip.
                if (open)
                    room += N(
                        $"R #364532 {x - 2} {y + 2} 100 66 5\nP #F1E2C0 M{x + 8} {y + 22} V{y - 6} H{x + 40} L{x + 46} {y} H{x + 84} V{y + 22} Z\nP #DCC79E M{x + 14} {y + 24} V{y + 4} H{x + 88} V{y + 24} Z\nR #7F9873 {x - 4} {y + 18} 104 56 5\nR #97AF8A {x - 4} {y + 18} 104 5 3\nR #E8D3AC {x + 26} {y + 32} 44 18 2\nE #DDB25E {x + 48} {y + 62} 9 6\n");
            }
        return room + Glow(780, 300, 900, 420, "#FFD58A", 6, 4)
            + "R #2B1B1A/30 0 566 1560 20 0\nR #8E5F3E 0 578 1560 142 0\nR #B07E50 0 578 1560 9 0\nR #7A4F33 0 640 1560 4 0\n";
    }

    /// <summary>A night cloth on a table, seen from above. Needle, thread and scissors are at its edge.</summary>
    static string Cloth()
    {
        string room = N($"R #8A5C3C 0 0 {W} {H}\n")
            + string.Concat(
                Enumerable.Range(0, 8)
                    .Select(i => N($"R #7A4F33 0 {i * 96 + 40} {W} 4 0\nR #9A6B48 0 {i * 96 + 44} {W} 3 0\n")));
        room +=
            "P #2B1B1A/35 M34 84 Q780 66 1530 86 Q1546 400 1528 714 Q780 728 32 712 Q18 400 34 84 Z\nP #262447 M30 76 Q780 60 1530 78 Q1544 390 1528 704 Q780 716 32 704 Q18 390 30 76 Z\nP #2F2D57 M48 94 Q780 80 1512 96 Q1524 390 1510 686 Q780 698 50 686 Q38 390 48 94 Z\n";
        // Stitches around the edge, and scattered stars.
        for (int x = 70; x < 1490; x += 26)
            room += N(
                $"w 3 #C9A45C M{x} {106 - 6 * MathF.Sin(MathF.PI * x / W):0.#} h14\nw 3 #C9A45C M{x} {674 + 6 * MathF.Sin(MathF.PI * x / W):0.#} h14\n");
        // The sine moves the stitches outwards by up to 7 units at mid-height, to 53 and 1507,
        // along the bowed sides of the cloth. Each is 14 long at steps of 26, which leaves gaps of
        // 12.
        for (int y = 124; y < 660; y += 26)
            room += N(
                $"w 3 #C9A45C M{60 - 7 * MathF.Sin(MathF.PI * y / H):0.#} {y} v14\nw 3 #C9A45C M{1500 + 7 * MathF.Sin(MathF.PI * y / H):0.#} {y} v14\n");
        for (int i = 0; i < 46; i++)
        {
            // The fraction of i * 0.618 spreads x evenly over 90 to 1470 without a visible
            // pattern. For i = 3 it is 0.854, so x is about 1269; y takes the fraction of 9 *
            // 0.137, 0.233, and is about 251; s is 6.
            float x = 90 + 1380 * (i * 0.618f % 1), y = 130 + 520 * (i * i * 0.137f % 1), s = 3 + i % 4;
            room += i % 3 == 0
                ? N($"w 2 #8F88C4/70 M{x - s} {y} h{2 * s} M{x} {y - s} v{2 * s}\n")
                : N($"C #8F88C4/45 {x} {y} {1.5f + i % 3 * 0.5f}\n");
        }
        return room;
    }

    /// <summary>
    /// The warden's porch in the morning: a wall for the board, and beside it the March with its road.
    /// </summary>
    static string Porch()
    {
        string room = N($"R #CFE6DE 0 0 {W} {H}\n")
            + "P #E9F2DC M0 250 Q780 150 1560 240 V720 H0 Z\nC #FFF6D8 1330 180 54\nC #FFFCEB 1330 180 40\n"
            + Put("puff", 1130, 120, 1.1f) + Put("puff", 1440, 240, 1.2f)
            + "P #B9D8B4 M960 400 Q1150 330 1330 384 T1560 360 V720 H960 Z\n" + Put("castle", 1180, 300, 0.9f)
            + "P #A8CC86 M960 452 Q1160 400 1340 450 T1560 430 V720 H960 Z\n" + Put("fir", 1110, 380, 1.1f)
            + Put("fir", 1160, 396, 0.9f)
            + Put("oak", 1440, 372, 1.4f) + Put("fir", 1390, 392, 1.1f)
            + "P #93BC62 M960 520 Q1180 470 1360 520 T1560 500 V720 H960 Z\nP #EAD6A4 M1230 620 Q1240 560 1290 530 Q1330 505 1290 470 Q1350 505 1330 540 Q1290 570 1310 620 Z\n";
        // The wall reaches to 1090 and hides the straight left edge of the hills at 960, so it has
        // to follow them.
        room += "R #E4D2AB 0 40 1090 580 0\nR #EFE0BD 0 40 1090 14 0\n";
        for (int i = 0; i < 20; i++)
            room += N($"P #D9C59B/60 M{10 + i * 197 % 1040} {110 + i * 89 % 480} q12 -7 26 0 q-12 8 -26 0 Z\n");
        room +=
            "R #7A4F33 14 190 112 12 4\nR #96683F 14 190 112 4 2\nP #C65B45 M26 200 H44 L46 330 Q36 340 24 330 Z\nP #E08468 M26 200 H34 L32 334 Q28 334 24 330 Z\nP #4F7A5C M66 200 Q92 214 112 204 L118 380 Q92 396 64 380 Z\nP #3F6650 M90 210 L92 392 Q104 390 118 380 L112 204 Z\nP #7A3B24 M22 590 V530 H48 V576 Q70 578 72 596 H22 Z\nP #8F4A2E M74 594 V534 H100 V580 Q122 582 124 600 H74 Z\n";
        room +=
            "R #7A4F33 1078 40 36 590 4\nR #96683F 1078 40 9 590 4\nR #7A4F33 1408 40 36 590 4\nR #96683F 1408 40 9 590 4\nR #7A4F33 0 46 1560 38 0\nR #96683F 0 46 1560 9 0\nP #8A5C3C M1114 84 H1176 L1114 146 Z\nP #8A5C3C M1408 84 H1346 L1408 146 Z\n";
        // The bars end at 626, and the floor from 620, appended next, hides their lower ends.
        room += "R #8A5C3C 1114 566 294 12 2\n"
            + string.Concat(Enumerable.Range(0, 7).Select(i => N($"R #8A5C3C {1130 + i * 42} 576 10 50 2\n")));
        room += "R #A9764A 0 620 1560 100 0\nR #C08E5E 0 620 1560 10 0\n" + Boards(630, 90, 130, "#94653F", "#B98555");
        // The matrix mirrors the ivy: x becomes 1560 - 1.4x and y becomes 74 + 1.4y, so it spreads
        // from the right corner to the left. Put scales both axes alike and can't flip just one.
        return room + "g matrix(-1.400 0 0 1.400 1560 74)\n@houseivy\n/g\n" + Put("houseivy", 1112, 78, 1.1f);
    }

    /// <summary>The storeroom of weapons and bookmarks: planks, a beam, and one small window.</summary>
    static string Storeroom()
    {
        string room = N($"R #6C887C 0 0 {W} {H}\n") + Boards(0, H, 104, "#5D776C", "#7C988B");
        for (int i = 0; i < 40; i++)
            room += N($"w 2 #5D776C/60 M{20 + i * 223 % 1520} {80 + i * 97 % 560} v{20 + i % 5 * 9}\n");
        // The two slanted sheets of light run down to 720; the floor from 660 is painted after
        // them and cuts them off there.
        return room
            + "P #F6DFA6/20 M980 60 H1240 L860 720 H420 Z\nP #F6DFA6/16 M1050 60 H1180 L760 720 H560 Z\nR #4E665C 0 56 1560 14 0\nR #7A5238 0 664 1560 56 0\nR #96683F 0 660 1560 8 0\n"
            + Boards(668, 52, 130, "#6A4630", "#8A5F42");
    }
}
