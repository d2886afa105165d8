using System.Text.RegularExpressions;

namespace Fablemarch.Game;

/// <summary>Spanish names bring their article along: within a sentence it is small, and one with
/// the word before it, <c>a El Gato</c> becomes al Gato.</summary>
static partial class SpanishArticles
{
    [GeneratedRegex(@"\b(?:(?<before>a|de) El|(?<=\p{L},? )(?<article>El|La|Los|Las))(?= \p{L})")]
    private static partial Regex Place();

    public static string Fit(string text) => Place().Replace(text, found => found.Groups["before"].Value switch
    {
        "a" => "al",
        "de" => "del",
        _ => found.Value.ToLowerInvariant(),
    });
}
