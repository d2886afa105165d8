/*
 * Composes pictures as text recipes and saves each under a name of its own. Draw does everything
 * in one pass: it joins literal steps, ready-made things placed by Put and small loops, lets a pen
 * draw the text, wraps the result with Pen.Svg and passes it to Kit.Save. Later steps are painted
 * over earlier ones, so a recipe goes from the background to the front. The pictures share nothing
 * but the pens and the helpers.
 */
using System.Globalization;

namespace Fablemarch.Pictures;

/// <summary>
/// Draws the scenes before and after a battle: the camp with the lineup, the porch from which heroes go exploring, and
/// the fire after a defeat. Their parts are in recipes/camps.txt.
/// </summary>
static class Camps
{
    /// <summary>
    /// Only interpolated steps follow these numbers. Many paths have 1560 and 720 typed in, so
    /// another size means changing those too.
    /// </summary>
    const int W = 1560, H = 720;

    /// <summary>
    /// Takes a FormattableString because its numbers are not formatted yet; some cultures would
    /// write 1.4 as "1,4" and spoil the step. Strings joined by + no longer qualify, so each
    /// interpolated piece has its own call. It adds no line end.
    /// </summary>
    static string N(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Translation comes before scale, so x and y stay in the picture's units and the thing grows
    /// from its origin: at 20, 250 with scale 1.9, its point (10, 10) lands at (39, 269).
    /// </summary>
    static string Put(string thing, float x, float y, float scale = 1) =>
        N($"g translate({x} {y}) scale({scale})\n@{thing}\n/g\n");

    public static void Draw(Pen plain)
    {
        var day = plain.With(("leaf1", "#8FB55C"), ("leafD", "#638A45"), ("wall", "#F1DDB9"), ("wallD", "#D8BC90"),
            ("roof", "#C65B45"), ("roofL", "#E08468"));
        // The scenery goes from far to near. What is passed in comes after the tent but before the
        // last three tufts, so they can overlap it. It must be whole lines with their line ends,
        // as Put makes them, or empty.
        string Camp(string things) =>
            Pen.Svg(W, H, day.Draw(N($"R #F7E7C6 0 0 {W} {H}\nP #FBF1D9 M0 120 Q400 60 800 118 T1560 100 V720 H0 Z\n")
                + "C #FFF3CF 1010 170 74\nC #FFFBEC 1010 170 52\n" + Put("puff", 120, 84, 1.4f)
                + Put("puff", 1150, 100, 1.2f)
                + "P #CFE0C6 M0 330 Q160 236 360 300 Q560 230 800 300 Q1020 226 1240 300 Q1420 250 1560 290 V720 H0 Z\nP #B6D09A M0 372 Q260 316 560 366 Q900 310 1200 368 Q1400 340 1560 360 V720 H0 Z\n"
                + Put("fir", 20, 250, 1.9f) + Put("fir", 96, 280, 1.5f) + Put("oak", 170, 284, 1.5f)
                + Put("fir", 860, 260, 1.8f) + Put("oak", 930, 290, 1.5f)
                + Put("fir", 1300, 250, 1.9f) + Put("oak", 1400, 280, 1.6f)
                + "P #A6C672 M0 410 Q780 372 1560 410 V720 H0 Z\nP #F0DDAE M700 560 Q820 520 900 490 Q1100 430 1300 404 L1330 408 Q1160 446 1010 520 Q960 550 930 600 Z\nP #94B862 M0 520 Q600 480 1560 540 V720 H0 Z\nP #F0DDAE M350 720 Q440 600 440 508 H630 Q640 600 730 720 Z\n"
                + Put("camptent", 215, 86) + Put("bunting", 0, 62) + things
                + Put("tuft", 120, 560, 0.9f) + Put("tuft", 880, 560, 0.9f) + Put("tuft", 60, 480, 0.7f)));
        Kit.Save("scene/camp", Camp(Put("drumkit", 800, 424) + Put("crates", 170, 430)));
        Kit.Save("scene/camp_bare", Camp("")); // Without the drum, which would look like one of the heroes in a row.

        // The booth with the three heroes of a chain attack, from left to right. The selected one is taller and has its
        // lamps lit.
        foreach (var (name, high, board, wall, cloth, lamp) in new[] { ("booth", 124, 56, "#4A3640", "#D9604E", 13),
            ("booth_on", 180, 60, "#93604A", "#F2B63C", 42) })
        {
            // The y where the counter board begins, with 5 units left below the board: 124 - 56 -
            // 5 = 63 for "booth", 180 - 60 - 5 = 115 for "booth_on". Wall, lamps, curtains and
            // front are measured from it, so they fit at both heights.
            int floor = high - board - 5;
            // The wall ends at floor + 6, so the board of the front picture hides its lower edge.
            // The light cones repeat every 172 units, once per hero. The 14 flaps of the awning
            // are 36.6 wide at steps of 36.57, which leaves no gap after rounding to one decimal.
            Kit.Save($"room/{name}",
                Pen.Svg(518, high, plain.Draw(N($"r #7A4E34 2 12 514 {high - 18} 8\nR {wall} 9 14 500 {floor - 8} 0\n")
                    + string.Concat(Enumerable.Range(0, 3)
                        .Select(i =>
                            N(
                                $"P #FFD98A/{lamp} M{66 + i * 172} 14 H{106 + i * 172} L{150 + i * 172} {floor + 6} H{22 + i * 172} Z\n")))
                    + string.Concat(
                        Enumerable.Range(0, 14)
                            .Select(i =>
                                N(
                                    $"p {(i % 2 == 0 ? cloth : "#FFF1D2")} M{3 + i * 36.57f:0.#} 3 h36.6 v12 q-18.300 13 -36.600 0 Z\n")))),
                    ink: 2));
            string Curtain(int x, int wide)
            {
                // The curtain is tied 55 percent of the way from its top at 15 to its hem at floor
                // + 2: at 42.5 for "booth" and 71.1 for "booth_on".
                float tie = 15 + (floor - 13) * 0.55f;
                // Cloth, then a lighter fold, then the gold band over both. The cloth is drawn in
                // by 3 on each side at the tie and flares by 3 at the hem: Curtain(157, 32) spans
                // 157 to 189 on top, 160 to 186 at the tie, 154 to 192 below.
                return N(
                    $"P #8E3236 M{x} 15 H{x + wide} Q{x + wide + 3} {tie - 14} {x + wide - 3} {tie} Q{x + wide} {tie + 10} {x + wide + 3} {floor + 2} H{x - 3} Q{x} {tie + 10} {x + 3} {tie} Q{x - 3} {tie - 14} {x} 15 Z\n")
                    + N(
                        $"P #B8473A M{x + wide * 0.3f} 15 H{x + wide * 0.62f} Q{x + wide * 0.6f} {tie - 4} {x + wide * 0.66f} {floor + 2} H{x + wide * 0.3f} Q{x + wide * 0.42f} {tie - 4} {x + wide * 0.3f} 15 Z\n")
                    + N($"R gold {x + 1} {tie - 3} {wide - 2} 5 2\n");
            }
            // Has the same size and floor as the back, so the two line up. The inner curtains are
            // centred at 157 + 16 = 173 and 329 + 16 = 345, where the board has its dividing
            // lines; move them together. The board follows the curtains to cover their hems.
            Kit.Save($"room/{name}_front",
                Pen.Svg(518, high, plain.Draw(Curtain(3, 15) + Curtain(157, 32) + Curtain(329, 32) + Curtain(500, 15)
                    + N(
                        $"R ink/20 4 {floor + 4} 510 {board + 1} 6;r paper 2 {floor} 514 {board} 6;R cream 7 {floor + 3} 504 4 2;w 1.500 edge M173 {floor + 9} V{high - 13} M345 {floor + 9} V{high - 13}")), ink: 2.5f));
        }

        // The background of the formation board: a strip of the battlefield, with the enemy at the right.
        Kit.Save("scene/field",
            Pen.Svg(540, 500,
                day.Draw("R #CBE3E6 0 0 540 500\nP #E6F0E2 M0 34 Q140 14 280 34 T540 30 V500 H0 Z\n"
                    + "P #C3DACB M0 60 Q120 22 260 52 Q400 20 540 54 V500 H0 Z\n"
            + Put("fir", 10, 14, 0.9f) + Put("fir", 56, 26, 0.7f) + Put("oak", 120, 24, 0.75f)
            + Put("fir", 330, 18, 0.85f) + Put("oak", 440, 16, 0.85f)
            + "P #A9CB74 M0 74 Q270 56 540 74 V500 H0 Z\nP #98BC64 M0 250 Q270 226 540 250 V500 H0 Z\nP #E2B88A/60 M420 66 Q398 250 430 500 H540 V66 Z\nP #D49A6E/45 M448 66 Q424 250 456 500 H540 V66 Z\n")));

        // A guide's mission beside the road on the map of the world. The table shows the reward.
        Kit.Save("scene/wayside",
            Pen.Svg(W, H,
                day.Draw(
                    N(
                        $"R #CFE6DE 0 0 {W} {H}\nP #E3EFDD M0 130 Q400 80 800 132 T1560 112 V720 H0 Z\nP #F6EFD3 M0 214 Q400 160 800 210 T1560 190 V720 H0 Z\n")
                + "C #FFF6D8 700 176 58\nC #FFFCEB 700 176 42\n" + Put("puff", 520, 92, 1.2f)
                + Put("puff", 930, 84, 1.5f) + Put("puff", 1380, 104, 1.2f)
                + "P #C7DCCF M0 330 Q220 250 470 306 Q720 236 960 300 Q1230 232 1560 300 V720 H0 Z\nP #B6D09A M0 372 Q300 318 640 366 Q980 306 1240 350 Q1420 330 1560 350 V720 H0 Z\n"
                + Put("fir", 1046, 258, 1.6f) + Put("oak", 1450, 266, 1.6f)
                + "P #BFDA8A M0 430 Q620 372 1560 400 V720 H0 Z\nP #A6C672 M0 437 Q620 379 1560 407 V720 H0 Z\n"
                + "w 40 #C9A468 M-30 566 Q330 566 600 500 Q800 446 980 440 Q1130 432 1190 398\nw 33 #F3E0B4 M-30 566 Q330 566 600 500 Q800 446 980 440 Q1130 432 1190 398\nw 20 #FAEDCB M-30 566 Q330 566 600 500 Q800 446 980 440 Q1130 432 1190 398\n"
                + Put("waywall", 560, 386, 0.7f) + Put("waywall", 1290, 372, 0.8f)
                + "P #BFDA8A M0 604 Q420 560 840 574 Q1240 560 1560 590 V720 H0 Z\nP #94B962 M0 611 Q420 567 840 581 Q1240 567 1560 597 V720 H0 Z\nE ink/12 390 646 190 22\n"
                + Put("waypost", 600, 372, 0.8f) + Put("waytree", -30, 0) + Put("gifttable", 740, 470)
                + Put("lunchbasket", 640, 586, 1.1f)
                + Put("tuft", 620, 590, 0.9f) + Put("tuft", 1430, 610) + Put("tuft", 60, 640)
                + Put("daisies", 560, 640, 0.8f))));

        // The scene after a defeat: a fire by night.
        var night = plain.With(("leaf1", "#3E5470"), ("leafD", "#2F4260"));
        // Remainders scatter the stars, so each run gives the same sky. Star 7 has x = 1841 % 1560
        // = 281 and y = 917 % 250 + 66 = 233. The y stays between 66 and 315.
        var stars = string.Concat(Enumerable.Range(0, 46)
            .Select(i => N($"C cream/{30 + i * 37 % 55} {i * 263 % W} {i * 131 % 250 + 66} {1.1f + i % 3 * 0.6f}\n")));
        // The stars come right after the sky, so moon, hills and trees hide those behind them. The
        // firs are larger towards the sides, which leaves a clearing. The glow is three ellipses,
        // the widest first, painted before the logs.
        Kit.Save("scene/fireside",
            Pen.Svg(W, H,
                night.Draw(N(
                    $"R #2A2648 0 0 {W} {H}\nP #352F58 M0 190 Q400 120 800 188 T1560 170 V720 H0 Z\nP #463C68 M0 300 Q400 240 800 298 T1560 280 V720 H0 Z\n{stars}")
            + "C #FFF1C9/20 236 56 66\nC #FFF1C9 236 56 44\nC #F7DDA0 222 46 8\nC #F7DDA0 249 68 11\n"
            + "P #3A4A66 M0 356 Q300 300 620 350 Q1000 296 1560 350 V720 H0 Z\n"
            + string.Concat(
                new[] { (10, 196, 3f), (150, 236, 2.4f), (330, 262, 1.9f), (470, 250, 2f), (770, 256, 1.9f),
                    (930, 236, 2.3f), (1080, 262, 1.8f),
                    (1290, 226, 2.5f), (1430, 190, 3.1f) }.Select(p => Put("fir", p.Item1, p.Item2, p.Item3)))
            + Put("nighttent", 205, 262, 1.15f) + Put("nighttent", 860, 270, 1.05f)
            + "P #34504F M0 420 Q780 372 1560 420 V720 H0 Z\nP #2C4346 M0 560 Q780 520 1560 570 V720 H0 Z\nE #C98A4A/22 620 536 520 150\nE #E9A45C/24 620 532 390 108\nE #F6C468/24 620 528 250 66\n"
            + Put("firelog", 300, 500, 1.1f) + Put("firelog", 800, 494, 1.1f) + Put("tuft", 120, 600)
            + Put("tuft", 1050, 620) + Put("tuft", 1400, 560)
            + Put("tuft", 300, 650, 0.8f))));

        // Only the wall's colours differ; a change to anything else shows in all three porches. A
        // dark joint with a light edge repeats every 60 units, from -2 to 1558, so the wall has a
        // joint at both sides of the picture.
        foreach (var (race, wall, line, light) in new[] { (1, "#C98E80", "#B97C70", "#DBA798"),
            (2, "#86ACC4", "#7499B2", "#A0C2D6"),
            (3, "#9DB584", "#8AA373", "#B5CA9D") })
            Kit.Save($"scene/porch_{race}",
                Pen.Svg(W, H,
                    day.Draw(N($"R {wall} 0 0 {W} {H}\n")
                        + string.Concat(
                            Enumerable.Range(0, 27)
                                .Select(i => N($"R {line} {i * 60 - 2} 0 4 600 0\nR {light} {i * 60 + 2} 0 3 600 0\n")))
                + N($"R #7A4E34 0 128 {W} 34 0\nR #A06C48 0 128 {W} 7 0\nP ink/16 M0 162 H{W} V172 H0 Z\n")
                + N(
                    $"R #F3E4C3 0 566 {W} 34 0\nR #FFF5DD 0 566 {W} 6 0\nR #B98555 0 600 {W} 120 0\nR #CB9A6A 0 600 {W} 7 0\n")
                + string.Concat(Enumerable.Range(0, 12).Select(i => N($"R #A5734A {i * 140 + 40} 607 4 113 0\n")))
                + Put("opendoor", 156, 240, 0.8f) + Put("doormat", 150, 630) + Put("boots", 420, 574, 1.2f)
                + Put("umbrellas", 900, 520, 1.2f)
                + Put("lunchbasket", 640, 588, 1.2f))));
    }
}
