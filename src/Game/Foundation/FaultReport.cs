using System.Text.RegularExpressions;

namespace Fablemarch.Game;

/// <summary>
/// Removes secrets and personal data from error reports: passwords and session keys, and the names of folders.
/// </summary>
static partial class FaultReport
{
    public static string RemoveSecrets(string text)
    {
        text = Secrets().Replace(text, "$1$2…");
        text = Tokens().Replace(text, "…");
        return Folders().Replace(text, "");
    }

    [GeneratedRegex("""((?:set-)?cookie\s*[:=]\s*)[^\r\n]+|(\b\w*(?:token|session|password|phrase|secret|otp|authorization)\w*["']?\s*[:=]\s*["']?(?:bearer\s+)?)[^\s"'&;,]+""",
        RegexOptions.IgnoreCase)]
    private static partial Regex Secrets();

    /// <summary>
    /// Pattern for long words that contain digits, which may be keys. Names of types and methods don't match it.
    /// </summary>
    [GeneratedRegex(@"(?<![\w+/=-])(?=[\w+/=.-]*\d)(?=[\w+/=.-]*[A-Za-z])[\w+/=-]{32,}(?:\.[\w-]+)*")]
    private static partial Regex Tokens();

    [GeneratedRegex("""(?<![:/\w])(?:[A-Za-z]:)?[\\/](?:[^\s:"'<>|\\/][^:"'<>|\r\n\\/]*[\\/])+""")]
    private static partial Regex Folders();
}
