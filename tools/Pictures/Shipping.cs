using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Fablemarch.Pictures;

/// <summary>
/// Writes each picture of the kit as a file for the game, and the list of them. The game's package contains only those
/// that it shows.
/// </summary>
static class Shipping
{
    const float Usual = 2;

    /// <summary>
    /// Pixels per unit for pictures that don't have two: fewer for large pictures with soft shapes, more for things
    /// that are also shown large.
    /// </summary>
    static readonly (string Start, float Scale)[] Scales = [("scene/", 1), ("title/", 1.5f), ("icons/hero/", 1.4f),
        ("icons/banner/b_p", 1),
        ("icons/portrait/", 1), ("icons/race/floor", 1), ("icons/league/league_grade", 3),
        ("icons/mark/burst", 4), ("icons/mod/mod_10", 5), ("icons/mod/mod_110", 5), ("icons/mod/", 2.25f),
        ("icons/item/", 2.25f), ("icons/etc/", 2.25f),
        ("icons/", 1.5f)];

    public static void Write()
    {
        string folder = Path.Combine(Home.Content, "pictures");
        foreach (string old in Directory.Exists(folder)
            ? Directory.GetFiles(folder, "*.png", SearchOption.AllDirectories)
            : [])
            File.Delete(old);
        var list = new StringBuilder("# picture width height slice-left top right bottom pixels-a-unit\n");
        foreach (string name in Kit.Names())
        {
            float scale = Scales.FirstOrDefault(one => name.StartsWith(one.Start)).Scale is > 0 and var own
                ? own
                : Usual;
            using var bitmap = Kit.Bitmap(name, scale);
            using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
            string file = Path.Combine(folder, name + ".png");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, png.ToArray());

            string slice = Kit.Slice(name) is { } borders
                ? string.Join(' ', borders.Select(border => (int)MathF.Round(border * scale)))
                : "0 0 0 0";
            string density = scale == Usual ? "" : FormattableString.Invariant($" {scale}");
            list.Append(CultureInfo.InvariantCulture, $"{name} {bitmap.Width} {bitmap.Height} {slice}{density}\n");
        }
        File.WriteAllText(Path.Combine(folder, "pictures.txt"), list.ToString());
        File.WriteAllLines(Path.Combine(Home.Content, "colours.txt"),
            Palette.Codes.Select(color => $"{color.Key} {color.Value}"));
    }
}
