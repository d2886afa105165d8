using System.Text.RegularExpressions;

namespace Fablemarch.Game;

/// <summary>What may be told about a fault: never who somebody is to the server, nor how his folders are called.</summary>
static partial class FaultReport
{
    public static string Cleaned(string text)
    {
        text = Secrets().Replace(text, "$1$2…");
        text = Tokens().Replace(text, "…");
        return Folders().Replace(text, "");
    }

    [GeneratedRegex("""((?:set-)?cookie\s*[:=]\s*)[^\r\n]+|(\b\w*(?:token|session|password|phrase|secret|otp|authorization)\w*["']?\s*[:=]\s*["']?(?:bearer\s+)?)[^\s"'&;,]+""",
        RegexOptions.IgnoreCase)]
    private static partial Regex Secrets();

    /// <summary>Long words with digits in them: no type and no method is called like that.</summary>
    [GeneratedRegex(@"(?<![\w+/=-])(?=[\w+/=.-]*\d)(?=[\w+/=.-]*[A-Za-z])[\w+/=-]{32,}(?:\.[\w-]+)*")]
    private static partial Regex Tokens();

    [GeneratedRegex("""(?<![:/\w])(?:[A-Za-z]:)?[\\/](?:[^\s:"'<>|\\/][^:"'<>|\r\n\\/]*[\\/])+""")]
    private static partial Regex Folders();
}
