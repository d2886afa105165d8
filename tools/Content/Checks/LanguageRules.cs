/*
 * Walks through the world's tables and texts and judges each node that has both eng and kor as one
 * text in several languages. IsIn tells a language by its script, and English from Spanish by
 * frequent words. SameNumbers then compares the translations with each other. Both judge the text
 * without its tags.
 */
using System.Text.RegularExpressions;
using Fablemarch.Content.Languages;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks that each text is written in its own language, because two translations are easily exchanged, and that all
/// name the same numbers.
/// </summary>
public sealed partial class LanguageRules(World world, Faults faults) : RuleBook(world, faults)
{
    const int MostWithoutKana = 7; // A Japanese text with more signs, but no kana, is Chinese.

    /// <summary>
    /// Tags and placeholders are removed before judging, because their Latin letters would count as
    /// words and their digits as numbers.
    /// </summary>
    [GeneratedRegex(@"</?color[^>]*>|<t\d>|<br>|\{[^}]*\}")]
    private static partial Regex Tag();
    /// <summary>
    /// One of these words is enough to report a Spanish text, so words that Spanish shares, such as
    /// "no", must stay out of the list.
    /// </summary>
    [GeneratedRegex(@"\b(the|of|and|you|your|is|are|with|for|to|not|from|this|that|it|they|when|what|until|by|on|at|how|why|who|be|have|will|was|we|our"
        + @"|their|his|her|its|than|then|there|win|won|all|new|out)\b", RegexOptions.IgnoreCase)]
    private static partial Regex English();
    [GeneratedRegex(@"\b(el|la|los|las|de|del|que|una?|en|con|por|para|se|es|tu|su)\b|[¿¡ñ]", RegexOptions.IgnoreCase)]
    private static partial Regex Spanish();

    /// <summary>A number in digits. 100,000 is 10万 in Chinese and Japanese, so those are left out.</summary>
    [GeneratedRegex(@"\d+([.,]\d{3})*(?![\d万])")]
    private static partial Regex Digits();

    public override void Check()
    {
        foreach (string file in World.Names("world", "*.json")) Walk(World[file]);
        foreach (string file in World.Names("world/texts", "*.json")) Walk(World[$"texts/{file}"]);
    }

    void Walk(Node node)
    {
        foreach (var one in node.Inside) Walk(one);
        if (!node["eng"].Exists || !node["kor"].Exists) return;
        // A language holds either one text or a list of them, and each is judged alone. A missing
        // language yields nothing and isn't reported here.
        foreach (string language in Texts.Languages)
            foreach (var text in node[language] is { IsText: true } one
                ? [one]
                : node[language].Items.Where(item => item.IsText))
                Need(IsIn(language, Tag().Replace(text.Value, "")), text, $"this is not {language}: {text.Value}");
        SameNumbers(node);
    }

    /// <summary>
    /// Compares the translations that write equally many numbers in digits. Others write some of them as words.
    /// </summary>
    void SameNumbers(Node text)
    {
        if (!Array.Exists(Texts.Languages, language => text[language].Value.AsSpan().ContainsAnyInRange('0', '9')))
            return;
        // Separators are dropped and the numbers sorted, so that neither 1,500 against 1.500 nor
        // another word order makes a difference: 3 and 20 become "20 and 3" in each language.
        var numbers = Texts.Languages.Select(language =>
            (Language: language, All: string.Join(" and ", Digits().Matches(Tag().Replace(text[language].Value, ""))
                .Select(number =>
                    number.Value.Replace(".", "", StringComparison.Ordinal).Replace(",", "", StringComparison.Ordinal))
                    .Order(StringComparer.Ordinal))));
        // Each further number adds two spaces, so equal counts of spaces mean equally many
        // numbers.
        foreach (var alike in numbers.Where(one => one.All != "").GroupBy(one => one.All.Count(c => c == ' ')))
        {
            // If two versions are equally frequent, the one that comes first counts as right. A
            // translation that is alone in its group passes.
            string most = alike.GroupBy(one => one.All).MaxBy(same => same.Count())!.Key;
            foreach (var (language, all) in alike)
                Need(all == most, text, $"{language} says {all}, but others {most}: {text[language].Value}");
        }
    }

    /// <summary>
    /// A text without the signs of its language passes if it has no word, such as "+5". The last
    /// case is Spanish: a name with no frequent word of either language passes there and as
    /// English.
    /// </summary>
    static bool IsIn(string language, string text) => language switch
    {
        "kor" => !HasKana(text) && !HasHan(text) && (HasHangul(text) || !HasWord(text)),
        "jpn" =>
            !HasHangul(text)
                && (HasKana(text) || (HasHan(text) ? text.Count(IsHan) <= MostWithoutKana : !HasWord(text))),
        "chi" => !HasHangul(text) && !HasKana(text) && (HasHan(text) || !HasWord(text)),
        "eng" => !HasSigns(text) && (English().IsMatch(text) || !Spanish().IsMatch(text)),
        _ => !HasSigns(text) && !English().IsMatch(text),
    };

    static bool HasSigns(string text) => HasHangul(text) || HasKana(text) || HasHan(text);
    static bool HasHangul(string text) => text.AsSpan().ContainsAnyInRange('\uAC00', '\uD7A3');
    /// <summary>
    /// The range ends before the middle dot and the long vowel mark, so these alone don't make a
    /// text Japanese.
    /// </summary>
    static bool HasKana(string text) => text.AsSpan().ContainsAnyInRange('\u3040', '\u30FA');
    static bool HasHan(string text) => text.AsSpan().ContainsAnyInRange('\u4E00', '\u9FFF');
    static bool IsHan(char sign) => sign is >= '\u4E00' and <= '\u9FFF';

    /// <summary>
    /// Two letters side by side make a word: "HP" is one, "x 3" is not.
    /// </summary>
    static bool HasWord(string text) =>
        text.Zip(text.Skip(1)).Any(two => char.IsLetter(two.First) && char.IsLetter(two.Second));
}
