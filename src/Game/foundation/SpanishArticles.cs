using System.Text.RegularExpressions;

namespace Fablemarch.Game;

/// <summary>Adapts the articles of Spanish names to the sentence: inside it they are written small, and <c>a El Gato</c> becomes al Gato.</summary>
static partial class SpanishArticles
{
    [GeneratedRegex(@"\b(?:(?<before>a|de) El|(?<=\p{L},? )(?<article>El|La|Los|Las))(?= \p{L})")]
    private static partial Regex Place();

    public static string AdaptArticles(string text) => Place().Replace(text, found => found.Groups["before"].Value switch
    {
        "a" => "al",
        "de" => "del",
        _ => found.Value.ToLowerInvariant(),
    });
}
