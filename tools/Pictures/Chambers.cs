/*
 * Composes four pictures as text recipes: each method returns the steps for one, and Draw has a
 * pen turn them into a picture and saves it. Helpers such as N, Many and Put come from the static
 * import of Rooms. The methods build named layers first and join them at the end, and that last
 * order decides what covers what. Text passed to N here has no final line end, while literal steps
 * bring their own.
 */
using static Fablemarch.Pictures.Rooms;

namespace Fablemarch.Pictures;

/// <summary>
/// Draws the rooms of single characters: the professor's gallery and candle workshop, and Bobbin's storeroom.
/// </summary>
static class Chambers
{
    const int W = 1560, H = 720;

    public static void Draw(Pen plain)
    {
        // Only the storeroom needs these colours, for the landscape outside its door; the other
        // three pictures use plain.
        var day = plain.With(("leaf1", "#8FB55C"), ("leafD", "#638A45"), ("wall", "#EBDCC4"), ("wallD", "#D6C3AA"),
            ("roof", "#C98E86"), ("roofL", "#DBA99E"));
        Kit.Save("scene/gallery", Pen.Svg(W, H, plain.Draw(Gallery())));
        Kit.Save("scene/candlery", Pen.Svg(W, H, plain.Draw(Candlery())));
        Kit.Save("scene/candlery_bench", Pen.Svg(W, 240, plain.Draw(Bench())));
        Kit.Save("scene/depot", Pen.Svg(W, H, day.Draw(Depot())));
    }

    /// <summary>
    /// A long wall by night, with cords for three pictures side by side and more below them. The light comes from the
    /// right.
    /// </summary>
    static string Gallery()
    {
        // In the second loop i % 20 is the column and i / 20 the row. Odd columns sit 46 lower,
        // half a row; this works by column because 20 is even. For i = 23: column 3, row 1, x =
        // 260, y = 92 + 46 + 70 = 208, in the middle of the stripe from 240 to 280.
        string paper = N($"R #352A4C 0 0 {W} {H}") + Many(20, i => N($"R #3C3055 {i * 80} 0 40 {H}"))
            + Many(20 * 7,
                i => N($"P #4A3C66/70 M{i % 20 * 80 + 20} {i / 20 * 92 + i % 2 * 46 + 70} l9 15 l-9 15 l-9 -15 Z"));
        string light = Glow(1150, 380, 1050, "#FFC06A", 7) + Glow(1150, 380, 520, "#FFD27A", 9);
        string foot =
            N($"R #4B2F38 0 688 {W} 32\nR #8A5A3C 0 682 {W} 12\nR #B98555 0 682 {W} 4\nR #2A1D2E/40 0 694 {W} 6");
        // Two cords for each of three pictures: i / 2 picks the picture, 304 apart, and i % 2 the
        // cord, 192 apart. For i = 3, x is 304 + 192 + 212 = 708. The rail is painted last, and
        // its shadow falls on their upper ends.
        string cords = Many(6, i => N($"R goldD {i / 2 * 304 + i % 2 * 192 + 212} 84 3 316"));
        return paper + foot + light + cords
            + N($"R #2A1D2E/35 0 84 {W} 12\nR #8A5A3C 0 70 {W} 14\nR #B98555 0 70 {W} 4");
    }

    /// <summary>The professor's candle workshop, in which something has exploded.</summary>
    static string Candlery()
    {
        // The shelf below picks with i % 6 and so counts on six colours here; the rack uses the
        // array's length.
        string[] wax = ["#F3E6C8", "#E58A6A", "#F2C35E", "#7FA9AE", "#B795C8", "#9DB584"];
        string wall = N($"R #4A3B46 0 0 {W} {H}")
            + Many(60, i => N($"R #3C2F3B/45 {i * 373 % 1520} {120 + i * 131 % 480} {50 + i % 3 * 14} 17 5"))
            + Glow(300, 330, 900, "#FFB45A", 8) + Glow(300, 330, 470, "#FFD27A", 9);
        // The two small circles repeat the wall's colour #4A3B46 to look like gaps in the soot;
        // change them together.
        string soot =
            N(
                $"P #2A1F28/75 M566 120 L592 168 L640 140 L628 190 L684 200 L636 226 L660 276 L606 250 L590 304 L560 254 L512 282 L530 230 L476 214 L528 192 L502 146 L552 168 Z")
            + "C #1E161E/80 578 210 34\nC #4A3B46 572 204 7\nC #4A3B46 590 218 5\nw 4 #2A1F28/70 M578 300 Q584 340 574 372 M520 276 Q512 300 516 320\n";
        string rack = N($"R #4E342E 0 56 {W} 34\nR #7A5238 0 56 {W} 26\nR #A9724C 0 56 {W} 5") + Many(26, i =>
        {
            // Both candles of a pair share length and colour. Lengths run from 46 to 85 without a
            // visible pattern: for i = 3 it is 46 + 87 % 40 = 53, and the colour is wax[15 % 6],
            // the fourth.
            var (x, length) = (i * 62 + 20, 46 + i * 29 % 40);
            string color = wax[i * 5 % wax.Length];
            return N(
                $"w 2 #2A1D24 M{x + 6} 88 V108 M{x + 28} 88 V108\nR {color} {x} 106 13 {length} 6\nR {color} {x + 22} 106 13 {length} 6\nR cream/35 {x + 3} 110 3 {length - 12} 1\nR cream/35 {x + 25} 110 3 {length - 12} 1\nE {color} {x + 6} {106 + length} 5 7\nE {color} {x + 28} {106 + length} 5 7");
        });
        string shelf = N($"R #6A4634 150 470 420 12\nR #A9724C 150 470 420 4") + Many(9, i =>
        {
            // Things 2 and 6 are flasks, which ignore h; the others are candles. A candle starts
            // at 470 - h so that it stands on the shelf: for i = 3, h is 30 + 111 % 34 = 39 and
            // its top is at 431.
            var (x, h) = (166 + i * 46, 30 + i * 37 % 34);
            return i % 4 == 2
                ? N(
                    $"P #7FA9AE M{x} 470 L{x + 10} {440} V{424} H{x + 22} V{440} L{x + 32} 470 Z\nP #A6C9CB M{x + 5} 466 L{x + 12} 444 V428 H{x + 16} V446 L{x + 12} 466 Z")
                : N(
                    $"R {wax[i % 6]} {x + 4} {470 - h} 18 {h} 4\nR cream/40 {x + 7} {474 - h} 4 {h - 8} 2\nw 2 #2A1D24 M{x + 13} {470 - h} v-8");
        });
        return wall + soot + shelf + rack + N($"R #5A3B34 0 640 {W} 80\nR #8A5A3C 0 634 {W} 8");
    }

    /// <summary>His workbench, with spilt wax and a pen.</summary>
    static string Bench() => Counter("#8E5F45", "#B98260", "#5F3E36", "#33222A",
        "P #E9D3A0 M760 88 Q750 70 790 72 Q850 62 880 76 Q930 74 920 90 Z\nP #F6E8CB M780 84 Q790 74 820 76 Q860 70 880 82 Z\n"
        + Put("kitchen_candle", 830, 18, 1) + Put("kitchen_candle", 1226, 30, 0.8f)
        + "P #4F628C M1090 86 V60 Q1090 52 1098 50 V42 H1122 V50 Q1130 52 1130 60 V86 Z\nP #6F84B4 M1096 82 V62 H1102 V82 Z\nw 5 #F3E6C8 M1112 44 Q1136 4 1166 -6\nw 2 #B98555 M1112 44 Q1136 8 1160 -2\n");

    /// <summary>The storeroom at the back door of the post office, for parcels whose destination is unknown.</summary>
    static string Depot()
    {
        // The view is painted first and the walls over it. It shows only between the door posts,
        // from x 146 to 512, so its hills can end at 800.
        string morning = N($"R #CFE6DE 0 0 {W} {H}")
            + "P #F4F0D6 M0 250 Q300 170 760 240 V720 H0 Z\nC #FFF6D8 440 170 56\nC #FFFCEB 440 170 41\n"
            + Put("puff", 210, 130, 1.2f) + Put("puff", 500, 110, 0.8f)
            + "P #B9D8B4 M0 380 Q200 320 420 370 T800 350 V720 H0 Z\n" + Put("castle", 250, 286, 0.9f)
            + "P #A8CC86 M0 440 Q240 396 460 440 T800 420 V720 H0 Z\n" + Put("fir", 180, 364, 1.3f)
            + Put("fir", 236, 384, 1) + Put("oak", 446, 364, 1.3f)
            + "P #93BC62 M0 510 Q260 464 520 510 T800 500 V720 H0 Z\nP #EAD6A4 M300 660 Q350 570 420 534 Q470 506 420 470 Q500 506 480 546 Q440 590 470 660 Z\n";
        (string Thing, float Height, float Width)[] kinds = [("parcel", 88, 118), ("parcel_small", 48, 74),
            ("mailsack", 98, 104), ("parcel_small", 48, 72), ("parcel", 88, 120)];
        string shelves = Many(2, row =>
        {
            float y = 356 + row * 196, x = 590 + row * 40;
            string shelf = N(
                $"R #5F3F2C 572 {y + 10} 860 10\nR #B98555 572 {y} 860 12\nR #DDB27C 572 {y} 860 4\nR #6A4630 620 {y + 12} 12 34\nR #6A4630 1370 {y + 12} 12 34");
            for (int i = 0; i < 8; i++)
            {
                // Steps of two through five kinds reach each kind before one repeats, and adding
                // row makes the lower shelf start with another. Subtracting the height puts the
                // thing's foot on the board at y.
                var (thing, height, width) = kinds[(i * 2 + row) % kinds.Length];
                shelf += Put(thing, x, y - height, 1);
                x += width;
                // Ends the row near the right end of the board. With the present widths all eight
                // things fit on both shelves; wider ones would stop it sooner.
                if (x > 1330) break;
            }
            return shelf;
        });
        string wall = Boards(528, 0, 1032, H, 96, ["#9A6C4A", "#A2734F", "#946645"], "#6E4A34", "#E3B384")
            + Boards(0, 0, 130, H, 65, ["#8E6244", "#966848"], "#6E4A34", "#E3B384")
            + N(
                $"R #6A4630 512 56 34 600\nR #A9764A 512 56 9 600\nR #6A4630 112 56 34 600\nR #A9764A 137 56 9 600\nR #5A3A2A 0 0 {W} 100\nR #8A5C3C 0 0 {W} 90\nR #B98555 0 84 {W} 6")
            + shelves + N($"R #6E4A34/30 546 100 {W - 546} 536") + "P #FFF3CF/16 M546 100 L1430 720 H546 Z\n";
        // The small parcel is 48 high, so at y 452 it rests on the tall one, whose top is at 500.
        string parcels = Put("parcel", 40, 560, 1.1f) + Put("parcel_tall", 150, 500, 1)
            + Put("parcel_small", 160, 452, 1)
            + Put("mailsack", 440, 544, 1.1f) + Put("parcel", 1440, 560, 1.1f) + Put("parcel_small", 1460, 506, 1);
        return morning + wall + N($"R #7A5238 0 640 {W} 80\nR #A9764A 0 634 {W} 9")
            + Boards(0, 646, W, 74, 130, ["#83583B", "#7C5338"], "#5F3F2C", "#B98555") + parcels;
    }
}
