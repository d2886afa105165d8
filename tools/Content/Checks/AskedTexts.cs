using System.Text.RegularExpressions;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks that every text and piece of music exists that the game asks for. Without it a label would be empty, or a
/// battle silent.
/// </summary>
public sealed partial class AskedTexts(Builder built) : RuleBook(built.World, built.Faults)
{
    [GeneratedRegex(@"\b(?:MSG|(?<!string\.)Format)\(")]
    private static partial Regex Call();

    /// <summary>A text that is only compared is no key. Of a composed key the beginning is known.</summary>
    [GeneratedRegex("""(?<compared>[=!]= )?(?<isBuilt>\$)?"(?<key>[^"{]*)[^"]*"(?<compared> =>)?""")]
    private static partial Regex Word();

    /// <summary>Templates also contain sample texts and names of objects, which look different.</summary>
    [GeneratedRegex(@"\b(?:text|key|words)=""(?<key>[A-Z][A-Z0-9]*(?:_[A-Za-z0-9]+)+)""")]
    private static partial Regex Label();

    [GeneratedRegex(@"""(?<key>BGM_\w+)""")]
    private static partial Regex Music();

    public override void Check()
    {
        var music = World.Look("sounds/sounds")["music"];
        foreach (var (file, code) in World.Files("../src", "*.cs"))
        {
            foreach (Match asked in Music().Matches(code))
                Need(music[asked.Groups["key"].Value].Exists, At(asked, file, code),
                    $"sounds.json has no music {asked.Groups["key"].Value}");
            foreach (Match call in Call().Matches(code))
                foreach (Match word in Word().Matches(code[..EndOfFirst(code, call.Index + call.Length)], call.Index))
                    if (!word.Groups["compared"].Success) Ask(word, file, code);
        }
        foreach (string folder in (string[])["templates", "screens"])
            foreach (var (file, template) in World.Files(folder, "*.xml"))
                foreach (Match label in Label().Matches(template)) Ask(label, file, template);
    }

    void Ask(Match match, string file, string text)
    {
        string key = match.Groups["key"].Value;
        if (match.Groups["isBuilt"].Success
            && built.TextKeys.Any(known => known.StartsWith(key, StringComparison.Ordinal)))
        {
            return;
        }
        Need(key == "" || built.TextKeys.Contains(key), At(match, file, text),
            $"{key} has no text: write it into a file of world/texts");
    }

    static Node At(Match match, string file, string text) =>
        new(NodeKind.None, "", file, 1 + text.AsSpan(0, match.Index).Count('\n'));

    /// <summary>Index at which the first argument of a call ends.</summary>
    static int EndOfFirst(string code, int at)
    {
        bool isText = false;
        for (int depth = 0; at < code.Length; at++)
        {
            if (code[at] == '"') isText = !isText;
            if (isText) continue;
            if (code[at] is '(' or '[' or '{') depth++;
            else if (code[at] is ')' or ']' or '}') depth--;
            if (depth < 0 || depth == 0 && code[at] == ',') break;
        }
        return at;
    }
}
