using System.Globalization;
using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Checks and cleans texts that players write, such as names and chat lines. Invisible characters could make two names
/// look alike or reverse the following text. Characters that the game's fonts lack would be drawn as gaps.
/// </summary>
/// <param name="signs">The characters that the fonts have.</param>
sealed class PlayerTexts(SignRanges signs)
{
    /// <summary>Characters that look like a space, although Unicode counts them as letters or symbols.</summary>
    const string Fillers = "\u115F\u1160\u2800\u3164\uFFA0";

    /// <summary>Stands for each character that the fonts lack.</summary>
    const char Missing = '□';

    /// <summary>Whether every character of a text is visible on its own.</summary>
    public bool IsReadable(string text) =>
        text.EnumerateRunes().All(sign => IsSeen(sign) && signs.Contains(sign.Value));

    /// <summary>
    /// Returns a text as other players can read it: without invisible characters, with at most one accent for each
    /// letter, and with substitutes for characters that the fonts lack.
    /// </summary>
    /// <param name="hasLines">Whether line breaks stay. Otherwise they become spaces.</param>
    public string Clean(string text, bool hasLines = false)
    {
        var clean = new StringBuilder(text.Length);
        bool isAccent = true; // There is no letter yet.
        foreach (var sign in text.ReplaceLineEndings("\n").EnumerateRunes())
        {
            // First, so that an accent behind it still counts as a further one.
            if (!IsSeen(sign) || sign.Value != '\n' && Rune.IsControl(sign)) continue;
            bool wasAccent = isAccent;
            isAccent = Rune.GetUnicodeCategory(sign) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;
            if (sign.Value == '\n') clean.Append(hasLines ? '\n' : ' ');
            else if (isAccent && (wasAccent || !signs.Contains(sign.Value))) continue;
            else if (Rune.IsWhiteSpace(sign) || signs.Contains(sign.Value)) clean.Append(sign);
            else clean.Append(Missing);
        }
        return clean.ToString();
    }

    static bool IsSeen(Rune sign) =>
        Rune.GetUnicodeCategory(sign) != UnicodeCategory.Format && !(sign.IsBmp && Fillers.Contains((char)sign.Value));
}
