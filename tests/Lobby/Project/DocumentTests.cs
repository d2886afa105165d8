/*
 * Searches the Markdown documentation with regular expressions and checks what it finds against
 * the program. Play commands become string arrays, with the scene first and its options after it;
 * one test compares the scenes with the gallery, and another opens each scene that has options.
 * Clicks aren't carried out, only looked up as text in the sources of the tests.
 */
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>Scenes, options and calls that the documentation shows must exist and work.</summary>
public sealed partial class DocumentTests : OnlineBed
{
    static readonly string house = Path.GetDirectoryName(FolderFiles.Find("content"))!;

    [GeneratedRegex(@"`\./play --scene ([a-z]+)((?: --set [^ `]+)*)[^`]*`")]
    private static partial Regex Command();

    [GeneratedRegex(@"Ui\.\w+\(""[^""]+""")]
    private static partial Regex Finger();

    static IEnumerable<string> Documents =>
        from file in (string[])["README.md", "content/README.md",
            .. Directory.GetFiles(Path.Combine(house, "docs"), "*.md")]
        select File.ReadAllText(Path.Combine(house, file));

    /// <summary>
    /// A command with "--scene league --set a=1 --set b=2" gives "league", "a=1", "b=2". Group 2
    /// begins with the separator, so the split yields an empty first piece, which has to go.
    /// </summary>
    static IEnumerable<string[]> Commands =>
        from command in Documents.SelectMany(text => Command().Matches(text)).DistinctBy(command => command.Value)
        select (string[])[command.Groups[1].Value,
            .. command.Groups[2].Value.Split(" --set ", StringSplitOptions.RemoveEmptyEntries)];

    [Test]
    public void Every_scene_in_the_docs_exists() =>
        Assert.That(Commands.Select(command => command[0]).Except(Gallery.All.Select(scene => scene.Name)), Is.Empty);

    [TestCaseSource(nameof(Told))]
    public void Every_scene_option_in_the_docs_works(string scene, string[] told)
    {
        var settings = new Settings();
        foreach (string pair in told) settings.Add(pair);
        Gallery.Start(Loop, settings).Open(scene);
        // An option passes once it no longer counts as unread; what it changes on the screen isn't
        // checked.
        Until(() => !Gallery.UnreadOptions.Any(), string.Join("; ", told), realSeconds: 30);
    }

    static IEnumerable<object[]> Told =>
        from command in Commands where command.Length > 1 select (object[])[command[0], command[1..]];

    [Test]
    public void Every_click_in_the_docs_occurs_in_a_test()
    {
        string tests = string.Concat(
            Directory.GetFiles(Path.Combine(house, "tests"), "*Tests.cs", SearchOption.AllDirectories)
                .Select(File.ReadAllText));
        var events = Documents.SelectMany(text => Finger().Matches(text)).Select(press => press.Value).ToList();
        // Without this, a pattern that matches nothing would let the test pass.
        Assert.That(events, Is.Not.Empty);
        Assert.That(events.Where(press => !tests.Contains(press, StringComparison.Ordinal)), Is.Empty);
    }
}
