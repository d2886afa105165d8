using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

public sealed partial class ReleaseTests
{
    /// <summary>
    /// Release builds leave out the files whose names contain "Developer", so that no other file may use a type from
    /// them.
    /// </summary>
    [Test]
    public void Only_developer_files_use_developer_types()
    {
        var source = new DirectoryInfo(TestContext.CurrentContext.TestDirectory);
        while (!File.Exists(Path.Combine(source.FullName, "Fablemarch.slnx"))) source = source.Parent!;
        var files = Directory.GetFiles(Path.Combine(source.FullName, "src"), "*.cs", SearchOption.AllDirectories)
            .ToLookup(path => Path.GetFileName(path).Contains("Developer", StringComparison.Ordinal), File.ReadAllText);
        string[] own = [.. files[true].SelectMany(text => Whole().Matches(text)).Select(type => type.Groups[1].Value)];
        Assert.That(own, Is.Not.Empty);
        Assert.That(files[false].SelectMany(text => own.Where(name => text.Contains(name, StringComparison.Ordinal))),
            Is.Empty);
    }

    [GeneratedRegex(@"^(?:public |internal |static |sealed )*class (\w+)", RegexOptions.Multiline)]
    private static partial Regex Whole();
}
