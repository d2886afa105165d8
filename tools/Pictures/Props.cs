/*
 * Supplies the pictures of props, panels and tabs as recipe text and saves them as SVG. Draw walks
 * through the sequence from All, lets the pen turn a recipe into SVG elements and hands the
 * wrapped result to Kit.Save. Fixed recipes stand in All; computed shapes come from helpers that
 * return recipe or path text to be joined in. Commands are parted by line breaks or semicolons,
 * and later ones cover earlier ones, so their order is part of the drawing.
 */
using System.Globalization;

namespace Fablemarch.Pictures;

/// <summary>Draws what players touch in a room, and the room's papers and boards.</summary>
static class Props
{
    /// <summary>
    /// Writes decimals with a point whatever the machine's language is; a comma would split one
    /// coordinate into two. Strings put into the text pass through unchanged, so formatted parts
    /// can be nested.
    /// </summary>
    static string N(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);

    public static void Draw(Pen plain)
    {
        // All is an iterator, so a piece is built, drawn and saved before the next one is made,
        // and an exception midway leaves the earlier pictures written. An empty Slice leaves out
        // the attribute. Otherwise its four numbers are border widths, which fit the drawings in
        // the order left, top, right, bottom.
        foreach (var piece in All())
            Kit.Save(piece.Name,
                Pen.Svg(piece.W, piece.H, plain.Draw(piece.Recipe),
                    piece.Slice == "" ? "" : $" data-slice=\"{piece.Slice}\""));
    }

    /// <summary>
    /// Returns the open upper edge of a paper from left to right, for the caller to continue. As y
    /// grows downwards, high is the smaller number. Zigzag(400, 4, 14, 16) starts at 0 14, goes to
    /// 8 4 and 16 14, and ends at 400 14 after 25 teeth.
    /// </summary>
    static string Zigzag(float width, float high, float low, float step)
    {
        string path = N($"M0 {low}");
        // Min pulls the last low point back to the width, but the peak before it isn't limited, so
        // the width should be a multiple of the step.
        for (float x = 0; x < width; x += step)
            path += N($" L{x + step / 2:0.#} {high} L{Math.Min(width, x + step):0.#} {low}");
        return path;
    }

    /// <summary>Thread wound around a button.</summary>
    static string Wound(float middle, float inner, float outer, string color, string light)
    {
        string all = "";
        for (int i = 0; i < 60; i++)
        {
            // Strokes start 6 degrees apart, and the outer end runs 0.42 radians, about 24
            // degrees, ahead of the inner one. A stroke therefore leans across the next four,
            // which looks like winding.
            float a = i * MathF.Tau / 60, b = a + 0.42f;
            // The light colour goes to i = 1, 4, 7 and so on, 20 strokes of 60. With 128, 93 and
            // 117, the first line runs from 221 128 to 234.8 175.7. The line break ends the
            // command so that the next can follow.
            all += N(
                $"w 6.500 {(i % 3 == 1 ? light : color)} M{middle + inner * MathF.Cos(a):0.#} {middle + inner * MathF.Sin(a):0.#} L{middle + outer * MathF.Cos(b):0.#} {middle + outer * MathF.Sin(b):0.#}\n");
        }
        return all;
    }

    /// <summary>
    /// Both baskets share these shapes and differ in the wool's three shades and the trim, so a
    /// change here alters both. The balls of wool come first because the basket's body, from y 50
    /// down, has to cover their lower parts.
    /// </summary>
    static string Basket(string wool, string dark, string light, string trim) => N($"""
        R ink/25 8 92 132 16 8
        c {wool} 42 42 25
        w 3 {dark} M26 26 Q44 34 42 64 M38 20 Q58 32 54 62
        w 3 {light} M22 40 Q34 24 56 26
        c {wool} 104 44 24
        w 3 {dark} M90 28 Q108 36 104 66 M102 22 Q120 36 114 64
        w 3 {light} M84 42 Q96 26 118 30
        c {wool} 73 32 27
        w 3 {dark} M56 16 Q76 24 74 56 M70 8 Q90 22 86 54
        w 3.500 {trim} M48 32 Q64 12 92 16
        p brownL M8 50 H140 L128 100 Q74 110 20 100 Z
        w 3 brownD/70 M14 70 Q74 78 134 70 M18 86 Q74 95 130 86
        w 3 goldL/60 M30 54 L36 102 M52 54 L55 104 M74 54 V106 M96 54 L93 104 M118 54 L112 102
        r brown 4 44 140 13 6
        R goldL/60 10 47 124 3 1
        """);

    /// <summary>
    /// Yields name, width, height, slices and recipe. Names identify the saved pictures, so a name
    /// may occur once. States of one thing, such as card and card_on, have the same size and
    /// slices, so that swapping them doesn't move what is laid out on them.
    /// </summary>
    static IEnumerable<Panels.Piece> All()
    {
        // The Yarn House.
        yield return new("prop/basket_normal", 148, 112, "", Basket("red", "redD", "redL", "cream"));
        yield return new("prop/basket_super", 148, 112, "", Basket("legendary", "legendaryD", "legendaryL", "super"));
        // Built from back to front: lid, food, the box's front over the lower edge of the food,
        // and the cloth over the rim. Full red squares at y 59 to 74 and paler ones, one column
        // further, below them make the check pattern.
        yield return new("prop/snackbox", 190, 160, "", """
            R ink/25 16 138 160 18 8
            p brownL M22 42 L40 8 H160 L172 42 Z
            w 3 brownD/60 M60 12 L52 40 M88 12 L86 40 M114 12 L118 40 M140 12 L150 40
            c red 68 52 21
            P redL M54 46 Q58 36 68 36 Q62 44 58 54 Z
            w 4 ink M68 34 Q70 26 76 23
            p green M74 27 Q84 18 92 24 Q86 33 74 27 Z
            p goldL M92 62 Q92 34 124 34 Q154 34 154 62 Z
            w 3 goldD M108 42 L114 54 M122 39 L128 52 M136 41 L142 54
            p brownL M14 62 H180 L170 144 Q96 154 24 144 Z
            w 3 brownD/60 M22 106 Q96 120 172 106 M25 126 Q96 140 170 126
            w 3 goldL/60 M40 96 L46 144 M68 96 L71 148 M96 96 V149 M124 96 L121 148 M152 96 L146 144
            p cream M8 56 H186 L184 78 Q176 96 160 90 Q146 108 128 94 Q112 112 96 96 Q80 112 64 94 Q46 108 32 90 Q16 96 10 78 Z
            P red M30 59 H50 L49 74 H32 Z
            P red M70 59 H88 V74 H70 Z
            P red M106 59 H124 V74 H106 Z
            P red M144 59 H163 L161 74 H144 Z
            P red/45 M50 74 H70 V88 H52 Z
            P red/45 M88 74 H106 V90 H88 Z
            P red/45 M124 74 H144 V88 H124 Z
            c gold 96 124 12
            C goldL 93 120 4
            """);
        // The tilt turns around 75 62, the middle of the 150 by 124 picture, which keeps the card
        // centred. Shapes added after /g wouldn't tilt with it.
        yield return new("prop/pass", 150, 124, "", """
            g rotate(-6 75 62)
            R ink/25 18 18 120 96 10
            r teal 14 10 120 96 10
            R tealL/70 20 14 108 6 3
            R tealD 14 12 14 92 6
            w 2 goldL M38 20 H124 V96 H38 Z
            c goldL 81 50 22
            P tealD M72 38 q8 -6 12 2 q3 8 -1 16 q-6 7 -11 1 q-4 -9 0 -19 Z
            P tealD M73 60 q6 4 10 0 l-1 8 q-4 4 -8 0 Z
            R goldL 54 80 54 5 2
            p red M112 88 l10 26 l8 -8 l9 6 l-10 -26 Z
            c red 118 88 13
            C redL 114 84 4
            /g
            """);
        // Three discs share one centre. The middle lies under all three and the rim under one, so
        // the light fades outwards in steps. The largest stays 2 units clear of the frame.
        yield return new("prop/glow", 300, 300, "",
            "C legendaryL/14 150 150 148;C legendaryL/18 150 150 122;C legendaryL/22 150 150 98");
        yield return new("prop/cushion", 170, 70, "",
            "E ink/25 85 60 76 10;p teal M14 34 Q2 14 20 12 Q85 -2 150 12 Q168 14 156 34 Q168 56 150 58 Q85 68 20 58 Q2 56 14 34 Z;P tealL M22 18 Q85 4 148 18 Q85 14 22 18 Z;e tealD 85 30 30 9;c goldL 12 12 6;c goldL 158 12 6");
        // The handle follows one path twice, 9 wide in ink and 4 wide in blue, which leaves 2.5
        // units of ink on either side. Both come before the body so that it hides the handle's
        // ends.
        yield return new("prop/mug", 64, 84, "",
            "w 5 cream/45 M24 26 Q16 16 24 8 Q30 2 24 -4 M38 26 Q30 14 38 6;E ink/25 32 80 24 4;w 9 ink M46 46 Q62 44 58 58 Q54 68 44 66;w 4 blue M46 46 Q62 44 58 58 Q54 68 44 66;p blue M10 34 H50 L46 78 Q30 82 14 78 Z;P blueL M14 38 H22 L23 74 L16 74 Z;e brownD 30 34 20 5;P cream M26 52 l4 -4 l4 4 l4 -4 l0 8 l-8 8 l-8 -8 Z");
        // The left slice of 24 holds the slanted end and the hole, which ends at 22.5, so a wider
        // tag stretches the plain part behind them.
        yield return new("prop/pricetag", 76, 44, "24,14,12,14",
            "P ink/20 M6 25 L24 8 H70 Q74 8 74 12 V38 Q74 42 70 42 H24 Z;p goldL M3 21 L21 3 H68 Q73 3 73 8 V34 Q73 39 68 39 H21 Z;c paper 18 21 4.500");
        // The bare sheet with its lines. Their joints at 40 50, 44 72 and 36 98 are also corners
        // of the patches in the next three pictures, so moving a joint means changing it there,
        // too.
        yield return new("prop/scraps_0", 92, 112, "",
            "r brown 4 4 84 104 6;R brownL 9 8 74 4 2;R tan 14 14 64 84 2;w 2 edge M14 42 L40 50 L78 38 M38 50 L44 72 L78 70 M44 72 L36 98");
        // Steps add up: 1 has the sky, 2 adds the patches at the lower left, and 3 also the right
        // one. The lines come last so that they stay visible over the patches.
        foreach (int step in new[] { 1, 2, 3 })
            yield return new($"prop/scraps_{step}", 92, 112, "",
                "r brown 4 4 84 104 6;R brownL 9 8 74 4 2;R tan 14 14 64 84 2;P sky M14 14 H78 V38 L40 50 L14 42 Z;C legendaryL 62 28 9"
                + (step > 1
                    ? ";P #A8C574 M14 43 L39 51 L44 72 L36 98 H14 Z;P #A8C574 M14 42 L40 50 L44 60 Q26 56 14 62 Z;P brownD/70 M30 92 Q26 66 36 54 L44 72 L36 94 Z"
                    : "")
                + (step > 2 ? ";P #8FB55C M40 50 L78 38 V70 L44 72 Z;P redD/80 M52 72 Q48 46 62 36 Q74 50 72 71 Z" : "")
                + ";w 1.500 ink/30 M14 42 L40 50 L78 38 M38 50 L44 72 L78 70 M44 72 L36 98");
        yield return new("panel/counter", 96, 120, "20,30,20,40",
            "R ink/35 0 0 96 10 0;r brownL 2 8 92 26 5;R #D3A26E 5 10 86 6 3;R brownD 4 36 88 84 0;R brown 4 36 88 84 0;R brownD/50 4 36 88 8 0");
        yield return new("panel/till", 64, 34, "20,12,20,12",
            "r night 2 2 60 30 12;R night2 6 5 52 5 3;R ink 10 14 44 12 6");
        yield return new("panel/marker", 64, 28, "14,8,14,8", "P legendary/50 M4 5 L58 2 L62 24 L8 27 L2 16 Z");
        // Zigzag draws the top from left to right, V106 goes down the right side, Bottom returns
        // to the left, and Z closes the left side. Bottom contains the same 400, 16 and 106, so a
        // change to the width, the teeth or V106 must be made there as well.
        yield return new("panel/receipt", 400, 120, "16,26,16,30",
            N(
                $"R ink/25 5 14 395 98 0;P #FFFDF4 {Zigzag(400, 4, 14, 16)} V106 {Bottom()} Z;w 1.500 edge M10 20 V100 M390 20 V100"));

        // Missions.
        yield return new("panel/errand", 80, 96, "20,24,30,34",
            "P ink/20 M6 8 H78 V72 L60 94 H6 Z;p cream M3 3 H75 V66 L53 89 H3 Z;p tan M75 66 H58 Q53 66 53 71 V89 Z;R white 6 6 66 5 0");
        // Repeats the shapes of errand with other fills. The folded corner starts at 53 66, inside
        // the slices of 30 on the right and 34 below, so it isn't distorted when the note grows.
        yield return new("panel/errand_done", 80, 96, "20,24,30,34",
            "P ink/20 M6 8 H78 V72 L60 94 H6 Z;p #DFE3B4 M3 3 H75 V66 L53 89 H3 Z;p green M75 66 H58 Q53 66 53 71 V89 Z;R cream 6 6 66 5 0");
        // Index counts from 0, so the five views become errand_0 to errand_4, and reordering Views
        // changes which picture a number means. The frame from 10 10 to 160 112 is the area that
        // the views fill; it comes after them to cover their raw edges.
        foreach (var (i, view) in Views().Index())
            yield return new($"prop/errand_{i}", 172, 126, "",
                $"R ink/22 6 8 164 116 3;r white 2 2 166 118 3;{view};w 2 ink/70 M10 10 H160 V112 H10 Z");
        // The highlight's name is the colour's name plus L, so a colour added here needs a lighter
        // partner such as redL.
        foreach (string color in new[] { "red", "blue", "green", "gold" })
            yield return new($"prop/pin_{color}", 34, 40, "",
                $"E ink/30 21 31 11 6;w 5 ink M17 20 L14 34;w 2 steelL M17 20 L14 34;c {color} 18 14 11;C {color}L 14 10 3.500");
        yield return new("prop/pin_old", 34, 40, "",
            "E ink/30 21 31 11 6;w 5 ink M17 20 L14 34;w 2 steelL M17 20 L14 34;c stone 18 14 11;C stoneL 14 10 3.500");
        yield return new("prop/done", 150, 84, "",
            "w 5 green/90 M12 12 H138 V72 H12 Z;w 2 green/80 M19 19 H131 V65 H19 Z;w 9 green M52 42 L68 57 L100 26");
        yield return new("panel/cork", 120, 120, "34,34,34,40",
            "R ink/30 4 10 114 108 10;r brown 2 2 116 110 10;R brownL 6 5 108 6 3;r #D9AE74 16 16 88 80 4;R #C4975E 18 18 84 6 0;C #C4975E 40 50 2;C #C4975E 70 70 2;C #EBC793 58 42 1.500;C #EBC793 82 58 2;C #C4975E 30 82 1.500");
        // The strokes across the corners of the frame lie inside the slices. That keeps their
        // slant of 45 degrees when the panel is stretched in one direction.
        yield return new("panel/slate", 96, 96, "26,26,26,30",
            "R ink/30 4 9 90 86 8;r brownL 2 2 92 88 8;R #D3A26E 6 5 84 4 2;w 2 brownD M10 10 L18 18 M86 10 L78 18 M10 82 L18 74 M86 82 L78 74;r #3C4A50 15 15 66 62 3;R #48585E 18 18 60 6 2");
        // The round head comes last and covers the sharp bend of the rope at 100 12.
        yield return new("prop/rope", 200, 66, "",
            "w 7 ink M8 62 L100 12 L192 62;w 3.500 goldL M8 62 L100 12 L192 62;c steel 100 12 8;C steelL 97 9 2.500");
        yield return new("prop/tick", 36, 34, "", "w 6 greenL M6 18 L14 27 L30 6");
        yield return new("prop/box", 30, 30, "", "w 2.500 cream/80 M5 5 H25 V25 H5 Z");

        // The board of the day is a diary.
        yield return new("panel/cover", 96, 96, "30,30,30,34",
            "R ink/35 3 9 90 86 14;r tealD 2 2 92 88 14;R teal 5 5 86 80 11;w 2 goldL/80 M14 9 H82 Q87 9 87 14 V78 Q87 83 82 83 H14 Q9 83 9 78 V14 Q9 9 14 9 Z");
        // The red shape starts at y -6, above the frame, so its upper outline falls outside and
        // the ribbon seems to hang from something higher up.
        yield return new("prop/ribbon", 34, 150, "",
            "P ink/25 M8 0 H32 V148 L20 136 L8 148 Z;p red M4 -6 H28 V142 L16 130 L4 142 Z;P redL M8 0 H12 V132 L8 135 Z");
        // Left half of an open book. Its outline has no line at x 96, and page_right has no closed
        // edge at 0, so the two meet in the fold. The right slice of 40 takes in both bands of
        // shadow, which begin at 74 and 87, and keeps their widths.
        yield return new("panel/page", 96, 96, "24,24,40,24",
            "P edge M4 8 H96 V93 H4 Z;P tan M2 5 H96 V90 H2 Z;P paper M2 2 H96 V87 H2 Z;P tan/60 M74 2 H96 V87 H74 Z;P edge/50 M87 2 H96 V87 H87 Z;w 2.500 ink M96 1.500 H2 V92 H96");
        // Swaps the side slices of page, because here the fold's shadow is on the left, from 0 to
        // 16. The line at x 1 draws the fold for both halves.
        yield return new("panel/page_right", 96, 96, "40,24,24,24",
            "P edge M0 8 H92 V93 H0 Z;P tan M0 5 H94 V90 H0 Z;P paper M0 2 H94 V87 H0 Z;P tan/40 M0 2 H16 V87 H0 Z;w 2.500 ink M0 1.500 H94 V92 H0;w 2.500 ink/60 M1 2 V92");

        // Madam Colophon's desk.
        yield return new("panel/card", 132, 140, "80,44,24,30",
            "P ink/22 M7 24 H129 V138 H7 Z;p tan M12 22 Q12 4 24 4 H60 Q72 4 72 22 Z;P cream/60 M20 9 H64 V12 H20 Z;p paper M3 18 H129 V137 H3 Z;R cream 5 20 122 6 0;R red/60 5 38 122 2 0");
        // The left slice of 80 contains the whole tab, which ends at 72, and the top one of 44
        // contains the red line at 38 to 40. A larger card thus keeps the size of its tab and
        // header.
        yield return new("panel/card_on", 132, 140, "80,44,24,30",
            "P ink/22 M7 24 H129 V138 H7 Z;p amber M12 22 Q12 4 24 4 H60 Q72 4 72 22 Z;P amberL M20 9 H64 V12 H20 Z;p cream M3 18 H129 V137 H3 Z;R white 5 20 122 6 0;R red/60 5 38 122 2 0;w 3 amberL M7 23 H125 V133 H7 Z");
        // The stamp reaches 128 and its shadow is moved by 2 and 4, so it ends at 130 and 132,
        // inside this frame.
        yield return new("prop/stamp", 132, 136, "", Stamp(128));
        yield return new("panel/tray", 120, 96, "24,30,24,30",
            "R ink/35 0 0 120 12 0;r brown 2 8 116 84 6;R brownL 5 11 110 7 3;w 2 brownD/70 M10 28 H110 M10 80 H110");
        yield return new("tab/drawer_off", 120, 84, "30,24,30,24",
            "R ink/30 4 8 114 74 8;r brown 2 2 116 76 7;R brownL 6 5 108 5 2;w 2 brownD M12 14 H108 V68 H12 Z");
        // The red mark lies at 44 to 76, between the side slices of 30, so it widens with the tab.
        yield return new("tab/drawer_on", 120, 84, "30,24,30,24",
            "R ink/45 0 8 120 76 8;r brownL 2 2 116 78 7;R #DDB07C 6 5 108 7 3;w 2 brown M12 16 H108 V70 H12 Z;R red 44 73 32 4 2");
        yield return new("prop/label", 64, 30, "12,10,12,10",
            "r goldD 2 2 60 26 4;R goldL 4 4 56 3 1;R paper 7 7 50 16 1");
        yield return new("prop/handle", 40, 18, "", "p gold M4 4 H36 Q34 15 20 15 Q6 15 4 4 Z;R goldL 8 5 24 3 1");

        // Lantern School.
        yield return new("panel/blackboard", 120, 120, "30,28,30,36",
            "R ink/35 4 10 114 108 8;r brown 2 2 116 108 8;R brownL 6 5 108 5 2;r #2E4A48 15 15 90 76 3;R #385856 18 18 84 7 2;r brownL 8 94 104 12 4;R #D3A26E 12 96 96 3 1");
        yield return new("panel/desk", 120, 120, "26,26,26,48",
            "R ink/35 6 30 110 88 6;r brownD 8 70 104 46 5;R brown 12 84 96 28 3;r brownL 2 4 116 80 10;R #D3A26E 8 7 104 5 3;w 2 brown/80 M14 76 H106");
        yield return new("panel/lesson", 64, 64, "18,18,18,18",
            "P ink/22 M6 8 H62 V63 H6 Z;p paper M2 2 H58 V58 H2 Z;R cream 4 4 52 4 0");
        // Four layers are inset by 0, 6, 11 and 15. As the outer three are translucent and
        // overlap, the glow grows denser inwards up to the solid field.
        yield return new("panel/lesson_on", 96, 96, "36,36,36,36",
            "R legendaryL/30 0 0 96 96 20;R legendaryL/45 6 6 84 84 14;R legendaryL/70 11 11 74 74 8;R legendaryL 15 15 66 66 6");
        // The bars and the foot follow the flame because they stand in front of it. Handle and
        // bars are drawn twice along one path, wide in ink and then narrow in gold; 7 and 3 leave
        // an outline of 2 units, so both copies must change together.
        yield return new("prop/lantern", 120, 170, "", """
            C legendaryL/22 60 112 58
            C legendaryL/28 60 112 44
            R ink 58 0 4 46 0
            w 7 ink M40 66 Q40 42 60 42 Q80 42 80 66
            w 3 gold M40 66 Q40 42 60 42 Q80 42 80 66
            p gold M30 78 L44 60 H76 L90 78 Z
            R goldL 42 63 30 3 1
            p #FFE9A0 M34 78 H86 L82 138 H38 Z
            P #FFF8DC M50 130 Q42 108 60 88 Q78 108 70 130 Z
            P amber M54 130 Q50 114 60 100 Q70 114 66 130 Z
            w 4 ink M47 79 L49 137 M73 79 L71 137
            w 1.500 gold M47 79 L49 137 M73 79 L71 137
            p gold M32 136 H88 L92 150 H28 Z
            R goldL 36 139 46 3 1
            """);
        // Starts at y 2 where chalk_off starts at 6, while both end at 42, so the chosen tab rises
        // above its neighbours. The cloth tabs below do the same and end at 44.
        yield return new("tab/chalk_on", 90, 48, "20,16,20,16",
            "R ink/30 3 6 86 42 8;r cream 2 2 86 40 8;R white 8 5 74 4 2;R red 20 34 50 4 2");
        yield return new("tab/chalk_off", 90, 48, "20,16,20,16",
            "R ink/30 3 8 86 38 8;r #4A6663 2 6 86 36 8;R #5E7C78 8 9 74 4 2");

        // The night cloth.
        yield return new("prop/coatbutton", 200, 204, "", """
            C ink/35 100 108 94
            c tealD 100 102 93
            C teal 100 97 90
            w 7 tealL/80 M26 74 Q44 26 100 20
            C tealD 100 100 62
            C teal 100 104 59
            """);
        // Pressed state of coatbutton in the same frame. The face sinks from 97 to 104 while the
        // shadow stays at 108, so less of the shadow shows.
        yield return new("prop/coatbutton_down", 200, 204, "",
            "C ink/35 100 108 92;c tealD 100 106 92;C tealD 100 104 90;w 6 teal M28 80 Q46 34 100 28;C teal/50 100 106 60");
        // The centres of the four holes are also the ends of the crossed stitches, so holes and
        // stitches have to move together.
        yield return new("prop/holes", 76, 76, "",
            "C ink 22 22 9;C ink 54 22 9;C ink 22 54 9;C ink 54 54 9;w 8 ink M22 22 L54 54 M54 22 L22 54;w 5 goldL M22 22 L54 54 M54 22 L22 54");
        // The arc ends at 127.9, just before its start at 128, because SVG draws nothing for an
        // arc whose ends are the same point. The ink ring covers the radii from 87 to 123, 6 units
        // beyond the ends of the threads at 93 and 117.
        yield return new("prop/threads", 256, 256, "",
            "w 36 ink M128 23 A105 105 0 1 1 127.900 23\n" + Wound(128, 93, 117, "gold", "goldL"));
        // The groove has the radius 105 of the ring in threads and the same frame, so that picture
        // fits exactly over this one.
        yield return new("prop/threads_bed", 256, 256, "",
            "w 26 #1F1D3F M128 23 A105 105 0 1 1 127.900 23;w 2 #C9A45C/70 M128 8 A120 120 0 1 1 127.900 8");
        yield return new("prop/knot", 460, 340, "", Knot());
        yield return new("prop/bobbin", 64, 76, "",
            "E ink/30 34 70 26 6;r red 12 16 40 44 4;w 3 redD M12 26 H52 M12 36 H52 M12 46 H52;w 3 redL M14 21 H50 M14 41 H50;r brownL 6 6 52 12 5;r brownL 6 56 52 12 5;R goldL/70 10 9 44 3 1");
        yield return new("prop/thread", 24, 12, "4,2,4,2",
            "R ink/40 0 4 24 7 3;R gold 0 2 24 7 3;R goldL 0 3 24 2.500 1");
        yield return new("prop/scissors", 160, 100, "",
            "P ink/25 M60 56 L156 30 L158 40 L66 66 Z;p steelL M52 50 L150 12 Q156 16 152 22 L62 66 Z;p steel M52 54 L152 62 Q156 68 150 72 L56 70 Z;C ink 66 60 4;w 17 ink M52 50 Q40 22 22 26 Q4 34 16 48 Q30 60 56 56 M52 66 Q36 94 18 86 Q4 76 18 64 Q34 56 58 64;w 10 red M52 50 Q40 22 22 26 Q4 34 16 48 Q30 60 56 56 M52 66 Q36 94 18 86 Q4 76 18 64 Q34 56 58 64;w 2.500 redL M44 36 Q34 24 22 28");
        yield return new("panel/chip", 48, 48, "16,16,16,18",
            "R ink/20 2 5 44 42 10;r night 2 2 44 42 10;R night2 5 5 38 4 2");
        yield return new("panel/chip_on", 48, 48, "16,16,16,18",
            "R ink/20 2 5 44 42 10;r night 2 2 44 42 10;w 3 amberL M12 6 H36 Q42 6 42 12 V34 Q42 40 36 40 H12 Q6 40 6 34 V12 Q6 6 12 6 Z");
        // Sixteen rays stand around a disc of radius 212. Their feet are at radius 213, but the
        // straight line between two feet passes within 210 of the centre, so the disc overlaps
        // them without a gap.
        yield return new("prop/rays", 640, 640, "", string.Join(';', Enumerable.Range(0, 16).Select(i =>
        {
            // Long and short rays alternate, which needs an even number of them. The long ones end
            // at 318, 2 units before the edge of the frame.
            float a = i * MathF.Tau / 16, r = i % 2 == 0 ? 318 : 268;
            // Feet stand 0.17 radians to either side of the tip. The first ray goes from 530 284
            // to the tip at 638 320 and back to 530 356.
            return N(
                $"P legendaryL/30 M{320 + 213 * MathF.Cos(a - 0.17f):0} {320 + 213 * MathF.Sin(a - 0.17f):0} L{320 + r * MathF.Cos(a):0} {320 + r * MathF.Sin(a):0} L{320 + 213 * MathF.Cos(a + 0.17f):0} {320 + 213 * MathF.Sin(a + 0.17f):0} Z");
        })) + ";C legendaryL/26 320 320 212;C legendaryL/28 320 320 176;C cream/30 320 320 136");
        yield return new("prop/arrow", 64, 60, "",
            "P ink/25 M20 6 H44 V28 H60 L32 60 L4 28 H20 Z;p amberL M20 3 H44 V25 H59 L32 54 L5 25 H20 Z;P cream/70 M24 7 H40 V11 H24 Z");
        // The @ places the recipe of that name, so the frame here has to suit a drawing that is
        // kept elsewhere.
        yield return new("prop/cat", 84, 56, "", "@sleepingcat");
        // With slices of 0 above and below, the ledge keeps its proportions at its own height of
        // 52. The slanted ends, 11 units wide, lie within the side slices.
        yield return new("prop/ledge", 200, 52, "20,0,20,0",
            "R ink/30 6 42 188 8 3;p #D9A774 M14 3 H186 L197 30 H3 Z;P #EBC596 M17 6 H183 L186 12 H14 Z;r #A9724C 3 28 194 15 4;R #C98F62 7 31 186 4 1");
        yield return new("tab/cloth_on", 90, 50, "20,18,20,18",
            "R ink/40 3 6 86 43 10;r paper 2 2 86 42 10;R cream 8 5 74 4 2;R red 22 36 46 4 2");
        yield return new("tab/cloth_off", 90, 50, "20,18,20,18",
            "R ink/40 3 8 86 41 10;r night2 2 6 86 38 10;w 1.500 gold/60 M14 38 H76");
        yield return new("panel/patch", 64, 64, "20,20,20,20",
            "R ink/30 3 6 60 58 10;R #3E3A75 1 1 62 60 10;R #4A4688 5 4 54 3 1;w 1.500 #C9A45C/70 M14 7 H50 Q57 7 57 14 V48 Q57 55 50 55 H14 Q7 55 7 48 V14 Q7 7 14 7 Z");
        // Eleven slanted strokes, 10 units apart, suggest the twist of the strand. The last runs
        // from 112 to 118 and so stays before the strand's end at 124.
        foreach (string color in new[] { "red", "gold", "teal", "violet" })
            yield return new($"prop/strand_{color}", 132, 18, "",
                $"w 15 ink M8 9 H124;w 10 {color} M8 9 H124;"
                    + string.Join(';',
                        Enumerable.Range(0, 11).Select(i => N($"w 3 {color}L M{12 + i * 10} 12 l6 -6"))));
        yield return new("prop/strand_bed", 132, 18, "", "w 9 #1F1D3F M8 9 H124;w 1.500 #C9A45C/60 M8 2 H124");
        yield return new("cell/loop", 120, 120, "",
            "C ink/25 60 64 54;C #1F1D3F 60 60 54;w 2.500 #C9A45C M60 9 A51 51 0 1 1 59.900 9;w 2 #C9A45C/60 M60 15 A45 45 0 1 1 59.900 15");

        // The shelves.
        yield return new("panel/cupboard", 120, 120, "34,34,34,40",
            "R ink/30 4 10 114 108 10;r brown 2 2 116 110 10;R brownL 6 5 108 6 3;r #5E3E2C 16 16 88 80 4;R #4A3022 18 18 84 10 2;R #6E4A34 18 28 84 66 2;w 2 gold/70 M9 16 V98 M111 16 V98");
        // The shapes run over the full width of 64, so copies set side by side join into one long
        // shelf.
        yield return new("panel/boards", 64, 168, "",
            "R #5A3B29 0 0 64 14 0;R brownL 0 112 64 9 0;R #D3A26E 0 112 64 2 0;R brown 0 120 64 14 0;R #4A3022/80 0 134 64 10 0");
    }

    /// <summary>
    /// Postcards of the errands' destinations: the trade, the tales, the Long Green, Candlebridge and Drumrock.
    /// </summary>
    static string[] Views() =>
    [
        "R #F3D9A4 10 10 150 102 0;P #D9AE74 M10 82 H160 V112 H10 Z;P #C4975E M10 82 H160 V86 H10 Z;E ink/20 48 92 32 6;E ink/20 126 92 22 5;C redD 34 74 15;C red 33 73 13;C redD 62 76 14;C red 61 75 12;C redD 48 56 15;C red 47 55 13;w 2.500 redL M38 50 Q46 42 56 48;w 5 ink M80 62 H96 M90 54 L98 62 L90 70;C goldD 126 66 23;C gold 125 64 21;w 3 goldL M110 58 Q122 46 138 54;w 3 goldD M106 68 Q126 78 146 62;P legendaryL M144 30 l3 9 l9 3 l-9 3 l-3 9 l-3 -9 l-9 -3 l9 -3 Z",
        "R #CFE6DE 10 10 150 102 0;C #FFF6D8 128 34 14;P #B9D8B4 M10 60 Q60 40 100 58 T160 52 V112 H10 Z;P #638A45 M26 88 L42 34 L58 88 Z;P #8FB55C M42 34 L44 88 H26 Z;P #638A45 M48 92 L62 46 L76 92 Z;P #8FB55C M62 46 L64 92 H48 Z;P #638A45 M118 92 L136 36 L154 92 Z;P #8FB55C M136 36 L138 92 H118 Z;P #8DB058 M10 84 Q80 70 160 86 V112 H10 Z;P #F0DCAA M70 112 Q78 92 98 86 Q108 80 96 74 Q116 80 110 88 Q96 98 100 112 Z;P redD M90 64 h16 v10 h-16 Z;P red M86 66 L98 54 L110 66 Z",
        "R #BFE1E3 10 10 150 102 0;P #C8DBA4 M10 58 Q80 40 160 56 V112 H10 Z;P #8DB058 M10 72 H160 V112 H10 Z;P #A3C16B M10 84 H160 V96 H10 Z;w 3 cream M85 72 V112 M10 92 H160;w 4 ink M36 88 V34 M134 88 V34;P red M38 34 H70 L60 44 L70 54 H38 Z;P blue M132 34 H100 L110 44 L100 54 H132 Z;C cream 85 92 10;C #A3C16B 85 92 7",
        "R #33305A 10 10 150 102 0;C #FFE9B0 134 30 10;C #33305A 139 27 9;C cream/70 30 24 1.500;C cream/70 60 36 1.500;C cream/70 92 22 1.500;P #24304F M10 88 H160 V112 H10 Z;P #6A5A72 M10 70 Q85 44 160 70 V84 Q140 84 132 98 H112 Q108 76 85 76 Q62 76 58 98 H38 Q30 84 10 84 Z;P #84738C M10 70 Q85 44 160 70 V75 Q85 50 10 75 Z;C #FFC873/25 40 50 13;C #FFC873/25 85 44 13;C #FFC873/25 130 50 13;R cream 37 52 6 11 1;R cream 82 46 6 11 1;R cream 127 52 6 11 1;P amberL M40 42 q5 6 0 10 q-5 -4 0 -10 Z;P amberL M85 36 q5 6 0 10 q-5 -4 0 -10 Z;P amberL M130 42 q5 6 0 10 q-5 -4 0 -10 Z;w 2 amberL/60 M34 104 H48 M78 102 H94 M122 104 H138",
        "R #EBA878 10 10 150 102 0;P #C3787A M10 40 Q80 24 160 42 V112 H10 Z;P #5F4B75 M58 112 Q48 60 64 46 Q62 26 84 26 Q108 26 106 46 Q126 58 116 112 Z;P #4C3C62 M86 26 Q108 26 106 46 Q126 58 116 112 H96 Q104 60 86 26 Z;C amberL 76 42 4;C amberL 94 42 4;w 3 #33243F M78 54 Q85 58 92 54;P #3E5F86 M10 92 H160 V112 H10 Z;P #5A7CA4 M10 92 H160 V96 H10 Z;P stoneD M18 96 L26 74 H50 L58 96 Z;P stone M26 74 H50 L52 80 H24 Z",
    ];

    /// <summary>
    /// Continues a path that stands at 400 106: down to 392 116, back up to 384 106, and so on to 0
    /// 106 after 25 teeth, as many as the top edge has.
    /// </summary>
    static string Bottom()
    {
        string path = "";
        for (int x = 400; x > 0; x -= 16) path += N($" L{x - 8} 116 L{x - 16} 106");
        return path;
    }

    /// <summary>A postage stamp. Its perforated edge can't stretch, so its size is fixed.</summary>
    static string Stamp(int size)
    {
        // One bite is an arc of 6 units and a straight piece of 4. For 128, (128 - 8) / 10 gives
        // 12 bites. The size must be 8 more than a multiple of 10, as the division drops any rest
        // and the corners would no longer meet.
        string Side(string bite) => string.Concat(Enumerable.Repeat(bite, (size - 8) / 10));
        // Goes clockwise from 4 4. The top takes 4 + 4 + 120 = 128, so the absolute moves at the
        // corners change nothing when the bites fit. The last flag of the arcs, 0, bends them into
        // the paper; 1 would turn them into bumps.
        string edge =
            $"M4 4 h4 {Side("a3 3 0 0 0 6 0 h4 ")}V4 v4 {Side("a3 3 0 0 0 0 6 v4 ")}H{size} h-4 {Side("a3 3 0 0 0 -6 0 h-4 ")}V{size} v-4 {Side("a3 3 0 0 0 0 -6 v-4 ")}Z";
        // Shadow, paper and line use the same edge, so they can't drift apart. The tan field from
        // 16 to 116 leaves 12 units of white on each side.
        return $"g translate(2 4);P ink/25 {edge};/g;P white {edge};w 2 ink/70 {edge};R tan 16 16 {size - 28} {size - 28} 2";
    }

    /// <summary>Four threads in a wreath.</summary>
    static string Knot()
    {
        string all = "";
        // Both arrays are read with the same index, so their orders must match.
        string[] colors = ["red", "gold", "teal", "violet"], lights = ["redL", "goldL", "tealL", "violetL"];
        for (int i = 0; i < 4; i++)
        {
            string path = "M";
            // Points stand 5 degrees apart. The last one repeats the first, so Z closes the ring
            // without a visible step.
            for (int step = 0; step <= 72; step++)
            {
                // The radius swings between 111 and 137 in seven waves. Each thread is a quarter
                // wave ahead of the one before: at angle 0 they stand at 124, 137, 124 and 111, so
                // they cross again and again.
                float a = step * MathF.Tau / 72, r = 124 + 13 * MathF.Sin(a * 7 + i * MathF.PI / 2);
                path += N($"{(step == 0 ? "" : " L")}{230 + r * MathF.Cos(a):0.#} {170 + r * MathF.Sin(a):0.#}");
            }
            // A thread gets its ink, colour and light before the next begins. Its ink border then
            // cuts across the earlier threads, and it seems to lie on them.
            all += $"w 13 ink {path} Z\n";
            all += $"w 8 {colors[i]} {path} Z\nw 2.500 {lights[i]}/80 {path} Z\n";
        }
        // Loose ends go in front of the text, and so behind the wreath. They start about 130 units
        // from its centre at 230 170, where the threads hide the cuts.
        foreach (var (color, end) in new[] { ("red", "M120 100 Q70 60 28 74 Q8 84 16 100"),
            ("gold", "M340 100 Q390 58 434 76 Q452 88 442 104"),
            ("teal", "M122 242 Q70 286 28 268 Q10 256 20 242"),
            ("violet", "M338 242 Q392 288 432 268 Q450 258 440 240") })
            all = $"w 13 ink {end}\nw 8 {color} {end}\n" + all;
        return all;
    }
}
