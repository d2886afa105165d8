using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Fablemarch.Content.Tests;

/// <summary>
/// Templates whose copies get their data before they are activated must be inactive. The copy of an active template
/// would show the sample values of the template first, such as the same two heroes on every poster.
/// </summary>
public sealed partial class InactiveTemplateTests
{
    /// <summary>Number of lines after the call of Copy within which the code activates the copy.</summary>
    const int Reach = 14;

    [Test]
    public void Template_whose_copies_are_set_up_first_is_inactive()
    {
        string sources = Path.Combine(ContentFolders.Real, "..", "src");
        var copied = Directory.EnumerateFiles(sources, "*.cs", SearchOption.AllDirectories).SelectMany(Activated)
            .ToList();
        Assert.That(copied, Has.Count.GreaterThan(5), "the search finds such templates");
        Assert.That(copied.SelectMany(Templates).Where(template => !Sleeps(template))
            .Select(template => Path.GetRelativePath(ContentFolders.Real, template)), Is.Empty,
            "the root object of these templates needs active=\"no\"");
    }

    /// <summary>Names of the templates that a file copies and activates later.</summary>
    static IEnumerable<string> Activated(string file)
    {
        string[] lines = File.ReadAllLines(file);
        for (int i = 0; i < lines.Length; i++)
        {
            if (Copying().Match(lines[i]) is not { Success: true } copy) continue;
            string held = copy.Groups["copy"].Value; // The copy or a component of it.
            if (lines.Skip(i).Take(Reach).TakeWhile(line => line != "    }")
                .Any(line =>
                    line.Contains($" {held}.Active = true", StringComparison.Ordinal)
                        || line.Contains($" {held}.Object.Active = true", StringComparison.Ordinal)))
            {
                yield return copy.Groups["name"].Value;
            }
        }
    }

    /// <summary>
    /// Files of the templates with a name. A placeholder in braces stands for any text, because its value is known only
    /// at run time.
    /// </summary>
    static IEnumerable<string> Templates(string name)
    {
        string wanted = Path.GetFileName(Braces().Replace(name, "*")) + ".xml", folder = Path.GetDirectoryName(name)!;
        return new[] { ContentFolders.Real, Path.Combine(ContentFolders.Real, "templates") }.Select(root =>
            Path.Combine(root, folder)).Where(Directory.Exists)
            .SelectMany(place => Directory.EnumerateFiles(place, wanted));
    }

    static bool Sleeps(string template) => XDocument.Load(template).Root! is var root
        && ((string?)root.Attribute("active") is { } active
            ? active == "no"
            : (string?)root.Attribute("use") is { } use && Templates(use).Any(Sleeps));

    [GeneratedRegex("""(?<copy>\w+) = Resources\.Load<SceneObject>\(\$?"(?<name>[^"]+)"\)!?\.Copy\(""")]
    private static partial Regex Copying();

    [GeneratedRegex("""\{[^}]*\}""")]
    private static partial Regex Braces();
}
