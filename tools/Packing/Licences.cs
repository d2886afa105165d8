using System.Text.Json;
using System.Xml.Linq;

namespace Fablemarch.Packing;

/// <summary>What the makers of the libraries want to be told with them, read from the packages that the game was built with.</summary>
static class Licences
{
    const string Runtime = "runtimepack.";

    static readonly string packages = Environment.GetEnvironmentVariable("NUGET_PACKAGES")
        ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".nuget", "packages");

    /// <param name="libraries">The list that the SDK lays beside what it has built.</param>
    public static string Of(string libraries)
    {
        using var list = JsonDocument.Parse(File.ReadAllText(libraries));
        var told = list.RootElement.GetProperty("libraries").EnumerateObject()
            .Where(library => library.Value.GetProperty("type").GetString() is "package" or "runtimepack")
            .Select(library => library.Name.Replace(Runtime, "").Split('/'))
            .Select(name => (Name: string.Join(' ', name), Text: Text(Path.Combine(packages, name[0].ToLowerInvariant(), name[1].ToLowerInvariant()))))
            .Where(one => one.Text != "")
            .GroupBy(one => one.Text, one => one.Name);
        return $"{Layout.Name} is made with these libraries.\n" + string.Concat(told.Select(same =>
            $"\n{new string('=', 80)}\n{string.Join('\n', same)}\n\n{same.Key}\n"));
    }

    /// <summary>Empty for one that asks for nothing.</summary>
    static string Text(string package)
    {
        string[] own = [.. Directory.EnumerateFiles(package).Where(file =>
            Path.GetFileNameWithoutExtension(file).ToUpperInvariant() is "LICENSE" or "NOTICE" or "THIRD-PARTY-NOTICES").Order(StringComparer.Ordinal)];
        if (own.Length > 0) return string.Join("\n\n", own.Select(Clean));
        var about = XDocument.Load(Directory.EnumerateFiles(package, "*.nuspec").Single()).Root!.Elements().Single().Elements()
            .ToLookup(element => element.Name.LocalName, element => element.Value);
        if (about["license"].SingleOrDefault() is not { } licence) return "";
        return $"{about["copyright"].SingleOrDefault() ?? about["authors"].Single()}\n\n{Clean(Path.Combine(AppContext.BaseDirectory, "licences", licence + ".txt"))}";
    }

    static string Clean(string file) => File.ReadAllText(file).ReplaceLineEndings("\n").Trim('\n');
}
