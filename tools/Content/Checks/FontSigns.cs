using System.Text;
using Fablemarch.Content.Sources;
using Fablemarch.Rules;
using StbTrueTypeSharp;

namespace Fablemarch.Content.Checks;

/// <summary>The characters that the game's fonts have.</summary>
sealed class FontSigns
{
    readonly List<StbTrueType.stbtt_fontinfo[]> typefaces;
    readonly Dictionary<Rune, bool> known = [];

    FontSigns(List<StbTrueType.stbtt_fontinfo[]> typefaces) => this.typefaces = typefaces;

    /// <summary>
    /// Reads the fonts of titles and of all other texts; null if there are none, as in the small world of the tests.
    /// </summary>
    public static FontSigns? Read(World world)
    {
        List<StbTrueType.stbtt_fontinfo[]> typefaces = [];
        foreach (string name in new[] { "title", "body" })
        {
            // Without the last font, which is only for names that players type. For titles it is the font of all other
            // texts.
            string[] files = [.. world.Text($"fonts/{name}.font").Split('\n', StringSplitOptions.RemoveEmptyEntries)
                .Select(line => line.Split(' ')[0])];
            if (files.Length == 0) return null;
            typefaces.Add(
                [.. files[..Math.Max(1, files.Length - 1)].Select(file =>
                    StbTrueType.CreateFont(world.Bytes($"fonts/{file}"), 0))]);
        }
        return new FontSigns(typefaces);
    }

    /// <summary>
    /// Writes the characters that players can use, which are those of the font for normal texts; null if there is none.
    /// </summary>
    public static string? WriteReadable(World world)
    {
        StbTrueType.stbtt_fontinfo[] fonts = [.. world.Text("fonts/body.font")
            .Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .Select(line => StbTrueType.CreateFont(world.Bytes($"fonts/{line.Split(' ')[0]}"), 0))];
        return fonts.Length == 0
            ? null
            : SignRanges.Write(sign => fonts.Any(font => StbTrueType.stbtt_FindGlyphIndex(font, sign) > 0));
    }

    /// <summary>Whether both titles and other texts have the character in a font of their own.</summary>
    public bool Has(Rune sign)
    {
        if (!known.TryGetValue(sign, out bool has))
            known[sign] =
                has = typefaces.TrueForAll(fonts =>
                    fonts.Any(font => StbTrueType.stbtt_FindGlyphIndex(font, sign.Value) > 0));
        return has;
    }
}
