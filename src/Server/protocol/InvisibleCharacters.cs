using System.Globalization;
using System.Text;

namespace Fablemarch.Server;

/// <summary>Finds invisible characters in what players write. They would make two names look alike, or reverse the text of whoever writes next.</summary>
static class InvisibleCharacters
{
    /// <summary>Characters that look like a space, although Unicode counts them as letters or symbols.</summary>
    const string Fillers = "\u115F\u1160\u2800\u3164\uFFA0";

    public static bool IsAllVisible(string text) => text.EnumerateRunes().All(IsSeen);

    /// <summary>Returns a text without its invisible characters.</summary>
    public static string Remove(string text) => IsAllVisible(text) ? text : string.Concat(text.EnumerateRunes().Where(IsSeen));

    static bool IsSeen(Rune sign) => Rune.GetUnicodeCategory(sign) != UnicodeCategory.Format && !(sign.IsBmp && Fillers.Contains((char)sign.Value));
}
