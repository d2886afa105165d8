using System.Globalization;

namespace Fablemarch.Game;

/// <summary>Where packs lie on the device: in a folder of their own, each with its hash beside it.</summary>
public static class PackFolder
{
    static string Folder => FileInOutput.pathForDocumentsFile("packs");

    /// <summary>Those whose hash was written: it comes last.</summary>
    public static IReadOnlyList<string> Names
    {
        get
        {
            string[] hashes = [];
            if (Directory.Exists(Folder))
                FileInOutput.Try(() => hashes = Directory.GetFiles(Folder, "*" + PackNames.Hash, SearchOption.AllDirectories));
            return [.. hashes.Select(file => Path.GetRelativePath(Folder, file)[..^PackNames.Hash.Length].Replace('\\', '/')).Order(StringComparer.Ordinal)];
        }
    }

    /// <summary>The game could not start with those that lie here. It goes on without them until there are others.</summary>
    public static bool AreRejected => FileInOutput.Read(Refusal) == Mark;

    static string Refusal => Folder + ".refused";

    static string Mark => TextHash.Of(string.Join(',', Names.Select(name => $"{name} {HashOf(name)}")));

    public static void Refuse() => FileInOutput.Try(() => FileInOutput.writeStringToFileFromPath(Mark, Refusal));

    /// <exception cref="ArgumentException">This is no name for a pack.</exception>
    public static string PathOf(string pack) =>
        PackNames.IsName(pack) ? Path.Combine(Folder, pack) : throw new ArgumentException($"'{pack}' is no name for a pack.", nameof(pack));

    /// <summary>What the pack should be, as the list said when it was fetched; null without one.</summary>
    public static string? HashOf(string pack) => FileInOutput.Read(PathOf(pack) + PackNames.Hash);

    public static AssetBundle? Open(string pack) =>
        UInt128.TryParse(HashOf(pack), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var hash) ? AssetBundle.Open(PathOf(pack), hash) : null;

    /// <summary>Takes a pack that was fetched beside its place. Whatever happens meanwhile, no hash ever stands beside something else.</summary>
    public static void Take(string pack, string fetched, UInt128 hash)
    {
        string path = PathOf(pack);
        Remove(pack);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.Move(fetched, path, overwrite: true);
        FileInOutput.writeStringToFileFromPath(hash.ToString("x32", CultureInfo.InvariantCulture), path + PackNames.Hash);
    }

    public static void Remove(string pack)
    {
        string path = PathOf(pack);
        if (!Directory.Exists(Path.GetDirectoryName(path))) return;
        File.Delete(path + PackNames.Hash);
        File.Delete(path);
    }
}
