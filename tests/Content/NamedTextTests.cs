/*
 * Collects the text keys that have a text and those that screens and code mention, and expects no
 * key in the second set that is missing in the first. Files reads the contents of the files, and
 * three patterns find the keys in them, each with the key in group 1. The search is textual, so a
 * key that is put together at run time isn't checked.
 */
using System.Text.RegularExpressions;

namespace Fablemarch.Content.Tests;

/// <summary>If a screen or the code uses a text key without a text, players see the key itself.</summary>
public sealed partial class NamedTextTests
{
    [Test]
    public void Every_text_key_in_use_has_a_text()
    {
        string sources = Path.Combine(ContentFolders.Real, "..", "src");
        var texts = Files(Path.Combine(ContentFolders.Real, "world", "texts"), "*.json")
            .Concat(Files(Path.Combine(ContentFolders.Real, "built", "texts"), "*_eng.csv"));
        var written = texts.SelectMany(text => Written().Matches(text)).Select(found => found.Groups[1].Value)
            .ToHashSet();
        var named = Files(ContentFolders.Real, "*.xml").SelectMany(text => Shown().Matches(text))
            .Concat(Files(sources, "*.cs").SelectMany(text => Asked().Matches(text)))
            .Select(found => found.Groups[1].Value).ToHashSet();
        // Without this, a pattern or folder that no longer fits would find no keys and the test
        // would pass without checking anything.
        Assert.That(named, Has.Count.GreaterThan(500));
        Assert.That(named.Except(written), Is.Empty);
    }

    /// <summary>
    /// Skips the obj folders of the build, whose generated files aren't sources. Each file is read
    /// only when the query reaches it.
    /// </summary>
    static IEnumerable<string> Files(string folder, string kind) =>
        Directory.EnumerateFiles(folder, kind, SearchOption.AllDirectories)
            .Where(file => !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}"))
            .Select(File.ReadAllText);

    /// <summary>
    /// Finds a key in quotation marks at the start of a line, before a colon as in JSON or a comma
    /// as in CSV. Multiline lets ^ match at each line; an indented key isn't found.
    /// </summary>
    [GeneratedRegex("^\"(\\w+)\"[:,]", RegexOptions.Multiline)]
    private static partial Regex Written();

    /// <summary>Keys contain an underscore. Sample names and numbers in templates don't.</summary>
    [GeneratedRegex("\\b(?:text|key)=\"([A-Z][A-Z0-9]*_\\w+)[\"|]")]
    private static partial Regex Shown();

    /// <summary>
    /// Finds only keys written as a plain literal directly after the bracket, such as
    /// Lang.MSG("MENU_OK"). A variable or an interpolated string there is passed over.
    /// </summary>
    [GeneratedRegex("\\bLang\\.(?:MSG|Format)\\(\"(\\w+)\"")]
    private static partial Regex Asked();
}
