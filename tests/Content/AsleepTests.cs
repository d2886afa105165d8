using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Fablemarch.Content.Tests;

/// <summary>
/// What is told who it is before it is activated has to sleep until then. An awake copy shows itself at once, with the samples of
/// its template: one promise in place of the other, the same two heroes on every poster.
/// </summary>
public sealed partial class AsleepTests
{
    /// <summary>So many lines further down the code that has made a copy sets it up.</summary>
    const int Reach = 14;

    [Test]
    public void Whatever_is_set_up_before_it_is_shown_is_copied_asleep()
    {
        string sources = Path.Combine(Places.Real, "..", "src");
        var copied = Directory.EnumerateFiles(sources, "*.cs", SearchOption.AllDirectories).SelectMany(Activated).ToList();
        Assert.That(copied, Has.Count.GreaterThan(5), "this finds the places that it is about");
        Assert.That(copied.SelectMany(Templates).Where(template => !Sleeps(template)).Select(template => Path.GetRelativePath(Places.Real, template)), Is.Empty,
            "the root of these wants active=\"no\"");
    }

    /// <summary>The names of templates that a file copies and activates.</summary>
    static IEnumerable<string> Activated(string file)
    {
        string[] lines = File.ReadAllLines(file);
        for (int i = 0; i < lines.Length; i++)
        {
            if (Copying().Match(lines[i]) is not { Success: true } copy) continue;
            string held = copy.Groups["copy"].Value; // Either itself or a part of it.
            if (lines.Skip(i).Take(Reach).TakeWhile(line => line != "    }")
                .Any(line =>
                    line.Contains($" {held}.Active = true", StringComparison.Ordinal)
                        || line.Contains($" {held}.Object.Active = true", StringComparison.Ordinal)))
                yield return copy.Groups["name"].Value;
        }
    }

    /// <summary>Words in braces are only known when it is copied: there all files that fit are meant.</summary>
    static IEnumerable<string> Templates(string name)
    {
        string wanted = Path.GetFileName(Braces().Replace(name, "*")) + ".xml", folder = Path.GetDirectoryName(name)!;
        return new[] { Places.Real, Path.Combine(Places.Real, "templates") }.Select(root => Path.Combine(root, folder)).Where(Directory.Exists)
            .SelectMany(place => Directory.EnumerateFiles(place, wanted));
    }

    static bool Sleeps(string template) => XDocument.Load(template).Root! is var root
        && ((string?)root.Attribute("active") is { } active ? active == "no" : (string?)root.Attribute("use") is { } use && Templates(use).Any(Sleeps));

    [GeneratedRegex("""(?<copy>\w+) = Resources\.Load<SceneObject>\(\$?"(?<name>[^"]+)"\)!?\.Copy\(""")]
    private static partial Regex Copying();

    [GeneratedRegex("""\{[^}]*\}""")]
    private static partial Regex Braces();
}
