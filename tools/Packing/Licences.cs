using System.Text.Json;
using System.Xml.Linq;

namespace Fablemarch.Packing;

/// <summary>
/// Collects the licences of all libraries in the game, from the packages with which it was built, and of the data that
/// tells where Japanese and Chinese words end.
/// </summary>
static class Licences
{
    const string Runtime = "runtimepack.";

    static readonly string packages = Environment.GetEnvironmentVariable("NUGET_PACKAGES")
        ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".nuget", "packages");

    /// <summary>Returns all licences.</summary>
    /// <param name="libraries">The .deps.json file that the SDK writes beside the built program.</param>
    public static string Of(string libraries)
    {
        using var list = JsonDocument.Parse(File.ReadAllText(libraries));
        var told = list.RootElement.GetProperty("libraries").EnumerateObject()
            .Where(library => library.Value.GetProperty("type").GetString() is "package" or "runtimepack")
            .Select(library => library.Name.Replace(Runtime, "").Split('/'))
            .Select(name =>
                (Name: string.Join(' ', name),
                    Text: Text(Path.Combine(packages, name[0].ToLowerInvariant(), name[1].ToLowerInvariant()))))
            .Where(one => one.Text != "")
            .GroupBy(one => one.Text, one => one.Name);
        return $"{Layout.Name} is made with these libraries.\n"
            + string.Concat(told.Select(same => Section(string.Join('\n', same), same.Key)))
            + Section(Clean(FileOf("NOTICE")), Clean(FileOf("Apache-2.0")));
    }

    static string Section(string about, string licence) => $"\n{new string('=', 80)}\n{about}\n\n{licence}\n";

    static string FileOf(string licence) => Path.Combine(AppContext.BaseDirectory, "licences", licence + ".txt");

    /// <summary>Empty for a package that requires no notice.</summary>
    static string Text(string package)
    {
        string[] own = [.. Directory.EnumerateFiles(package).Where(file =>
            Path.GetFileNameWithoutExtension(file).ToUpperInvariant() is "LICENSE" or "NOTICE" or "THIRD-PARTY-NOTICES")
            .Order(StringComparer.Ordinal)];
        if (own.Length > 0) return string.Join("\n\n", own.Select(Clean));
        var about = XDocument.Load(Directory.EnumerateFiles(package, "*.nuspec").Single()).Root!.Elements().Single()
            .Elements()
            .ToLookup(element => element.Name.LocalName, element => element.Value);
        if (about["license"].SingleOrDefault() is not { } licence) return "";
        return $"{about["copyright"].SingleOrDefault() ?? about["authors"].Single()}\n\n{Clean(FileOf(licence))}";
    }

    static string Clean(string file) => File.ReadAllText(file).ReplaceLineEndings("\n").Trim('\n');
}
