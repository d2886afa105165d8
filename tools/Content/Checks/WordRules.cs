/*
 * Reads the tables of the word list into entries, turns them into one pattern per language and one
 * per speaker's wrong endings, and runs these over the texts in the world's files. Walk finds the
 * groups that hold texts by language, and Hear tests each text. Hear also collects the right words
 * it meets in _said, so the search for entries that no text uses has to come after both walks.
 */
using System.Text.RegularExpressions;
using Fablemarch.Content.Languages;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks that every text uses the terms of the word list, and that each speaker keeps his way of speaking.
/// </summary>
public sealed partial class WordRules(World world, Faults faults) : RuleBook(world, faults)
{
    const string List = "world/texts/README.md";

    /// <summary>An entry of the word list. If it has a speaker, it is about the ends of his sentences.</summary>
    sealed record Word(string Language, string Speaker, string Right, string[] Wrong, Node At);

    /// <summary>
    /// In upper case, because the patterns for words ignore case and the entries are looked up here
    /// exactly.
    /// </summary>
    readonly HashSet<(string Language, string Word)> _said = [];
    Dictionary<string, Regex> _words = [];
    Dictionary<(string Language, string Speaker), Regex> _endings = [];

    /// <summary>
    /// "sword: a weapon (not sabre, blade)" gives right "sword" and wrong "sabre, blade"; the
    /// explanation after the colon is dropped. An empty cell doesn't match, as the right word needs
    /// a character.
    /// </summary>
    [GeneratedRegex(@"^(?<right>[^:(]+?)\s*(:[^(]*)?(\(not (?<wrong>[^)]+)\))?$")]
    private static partial Regex Cell();

    public override void Check()
    {
        // Read reports faults while it is enumerated, so it is run once and its entries are kept.
        List<Word> list = [.. Read()];
        _words = list.GroupBy(word => word.Language).ToDictionary(words => words.Key, words => OfThings([.. words]));
        // A speaker can have only one row with wrong endings per language, as a second would make
        // ToDictionary throw. The lookahead lets an ending count only before a closing mark or at
        // the end of the text.
        _endings = list.Where(word => word.Speaker.Length > 0 && word.Wrong.Length > 0)
            .ToDictionary(word => (word.Language, word.Speaker),
                word => new Regex($@"({AnyOf(word.Wrong)})(?=[.!?…。！？]|$)"));
        foreach (string file in World.Names("world/texts", "*.json")) Walk(World[$"texts/{file}"]);
        foreach (string file in World.Names("world", "*.json")) Walk(World[file]);
        foreach (var word in list)
            Need(_said.Contains((word.Language, word.Right.ToUpperInvariant())), word.At,
                $"no text contains {word.Right}: correct the table of words");
    }

    /// <summary>Reads those tables of the list whose columns are languages.</summary>
    IEnumerable<Word> Read()
    {
        // Empty while outside a table. A line with fewer than two cells ends the table, and the
        // next line with more gives the new headings.
        string[] columns = [];
        int number = 0;
        foreach (string line in World.Text(List).Split('\n'))
        {
            number++;
            string[] cells = [.. line.Trim().Trim('|').Split('|').Select(cell => cell.Trim())];
            if (cells.Length < 2) columns = [];
            else if (columns.Length == 0) columns = cells;
            else if (!cells[0].StartsWith('-'))
                foreach (string language in Texts.Languages)
                {
                    var at = new Node(NodeKind.Text, line, List, number);
                    int column = Array.IndexOf(columns, language);
                    // A missing column or a row that is too short counts as an empty cell, and is
                    // reported below.
                    var cell = Cell().Match(column >= 0 && column < cells.Length ? cells[column] : "");
                    Need(cell.Success, at,
                        $"{cells[0]} has no word in {language}. Write it as: word (not this, nor that)");
                    if (cell.Success)
                        yield return new(language, cells[0].StartsWith('`') ? cells[0].Trim('`') : "",
                            cell.Groups["right"].Value,
                            cell.Groups["wrong"].Value.Split(", ", StringSplitOptions.RemoveEmptyEntries), at);
                }
        }
    }

    /// <summary>Finds right words first, so that a wrong word within a right one is no fault.</summary>
    static Regex OfThings(Word[] words)
    {
        // Without "\0", a language with no wrong words would get an empty alternative, which
        // matches everywhere and makes every text a fault.
        string right = AnyOf(words.Select(word => word.Right)),
            wrong = AnyOf(words.Where(word => word.Speaker.Length == 0).SelectMany(word => word.Wrong).Append("\0"));
        // In these two languages a match starts at the beginning of a word. A wrong "blade" also
        // finds "blades", but not "bladed". A right word is matched without its plural ending, so
        // "swords" yields "sword", the form that Check looks up in _said.
        return new(
            words[0].Language is "eng" or "spa"
                ? $@"(?<!\w)({right}|(?<wrong>{wrong})(e?s)?(?!\w))"
                : $"{right}|(?<wrong>{wrong})", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);
    }

    /// <summary>
    /// Longest first, because a regex takes the first alternative that fits: "sword" would
    /// otherwise hide "sword belt".
    /// </summary>
    static string AnyOf(IEnumerable<string> words) =>
        string.Join('|', words.OrderByDescending(word => word.Length).Select(Regex.Escape));

    void Walk(Node node)
    {
        foreach (var one in node.Inside) Walk(one);
        // With an empty word list there is no pattern that Hear could look up.
        if (node.Kind != NodeKind.Group || _words.Count == 0) return;
        foreach (string language in Texts.Languages)
        {
            var texts = node[language];
            foreach (var text in texts.IsText ? [texts] : texts.Items) Hear(language, node["speaker"].Value, text);
        }
    }

    void Hear(string language, string speaker, Node text)
    {
        foreach (Match found in _words[language].Matches(text.Value))
            if (found.Groups["wrong"].Success)
                Need(false, text, $"texts/README.md has another word for {found.Value}: {text.Value}");
            else _said.Add((language, found.Value.ToUpperInvariant()));
        // The speaker has to be written as in the backticks of the word list. Only the first wrong
        // ending of a text is reported.
        if (_endings.TryGetValue((language, speaker), out var endings)
            && endings.Match(text.Value) is { Success: true } ending)
        {
            Need(false, text, $"{speaker} never ends a sentence with {ending.Value}: {text.Value}");
        }
    }
}
