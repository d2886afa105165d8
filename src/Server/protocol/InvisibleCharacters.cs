using System.Globalization;
using System.Text;

namespace Fablemarch.Server;

/// <summary>What players write for others. Signs that nobody sees would make two names look alike, or turn the line of whoever speaks next.</summary>
static class InvisibleCharacters
{
    /// <summary>Fillers, which Unicode counts among letters and symbols, although they are as empty as a space.</summary>
    const string Fillers = "\u115F\u1160\u2800\u3164\uFFA0";

    public static bool HasVisible(string text) => text.EnumerateRunes().All(IsSeen);

    /// <summary>The same without them.</summary>
    public static string Remove(string text) => HasVisible(text) ? text : string.Concat(text.EnumerateRunes().Where(IsSeen));

    static bool IsSeen(Rune sign) => Rune.GetUnicodeCategory(sign) != UnicodeCategory.Format && !(sign.IsBmp && Fillers.Contains((char)sign.Value));
}
