using System.Text.RegularExpressions;

namespace Fablemarch.Game;

/// <summary>
/// Adapts the articles at the beginning of names to the sentence that contains them: inside it they are written small.
/// </summary>
static partial class Articles
{
    [GeneratedRegex(@"(?<=\p{L},? )The(?= \p{L})")]
    private static partial Regex English();
    [GeneratedRegex(@"\b(?:(?<before>a|de) El|(?<=\p{L},? )(?<article>El|La|Los|Las))(?= \p{L})")]
    private static partial Regex Spanish();

    public static string AdaptEnglish(string text) => English().Replace(text, "the");

    /// <summary>Also joins prepositions with the article: <c>a El Gato</c> becomes al Gato.</summary>
    public static string AdaptSpanish(string text) =>
        Spanish().Replace(text, found => found.Groups["before"].Value switch
        {
            "a" => "al",
            "de" => "del",
            _ => found.Value.ToLowerInvariant(),
        });
}
