using System.Text.RegularExpressions;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>Checks that every text exists that the game asks for. Without a text its label would be empty, and nobody would notice.</summary>
public sealed partial class AskedTexts(Builder built) : RuleBook(built.World, built.Faults)
{
    [GeneratedRegex(@"\b(?:MSG|FORMAT)\(")]
    private static partial Regex Call();

    /// <summary>A text that is only compared is no key. Of a composed key the beginning is known.</summary>
    [GeneratedRegex("""(?<compared>[=!]= )?(?<isBuilt>\$)?"(?<key>[^"{]*)[^"]*"(?<compared> =>)?""")]
    private static partial Regex Word();

    /// <summary>Templates also contain sample texts and names of objects, which look different.</summary>
    [GeneratedRegex(@"\b(?:text|key|words)=""(?<key>[A-Z][A-Z0-9]*(?:_[A-Za-z0-9]+)+)""")]
    private static partial Regex Label();

    public override void Check()
    {
        foreach (var (file, code) in World.Files("../src", "*.cs"))
            foreach (Match call in Call().Matches(code))
                foreach (Match word in Word().Matches(code[..EndOfFirst(code, call.Index + call.Length)], call.Index))
                    if (!word.Groups["compared"].Success) Ask(word, file, code);
        foreach (string folder in (string[])["templates", "screens"])
            foreach (var (file, template) in World.Files(folder, "*.xml"))
                foreach (Match label in Label().Matches(template)) Ask(label, file, template);
    }

    void Ask(Match match, string file, string text)
    {
        string key = match.Groups["key"].Value;
        if (match.Groups["isBuilt"].Success && built.TextKeys.Any(known => known.StartsWith(key, StringComparison.Ordinal))) return;
        Need(key == "" || built.TextKeys.Contains(key), new(NodeKind.None, "", file, 1 + text.AsSpan(0, match.Index).Count('\n')),
            $"{key} has no text: write it into a file of world/texts");
    }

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
