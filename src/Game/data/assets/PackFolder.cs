using System.Globalization;

namespace Fablemarch.Game;

/// <summary>Folder of the downloaded content packs on this device. Each pack has a file with its hash beside it.</summary>
public static class PackFolder
{
    static string Folder => FileInOutput.pathForDocumentsFile("packs");

    /// <summary>Names of the completely downloaded packs. A pack is complete if its hash file exists, because that is written last.</summary>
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

    /// <summary>Whether the game failed to start with exactly the packs that are in the folder now. It ignores them until they change.</summary>
    public static bool AreRejected => FileInOutput.Read(Refusal) == Mark;

    static string Refusal => Folder + ".refused";

    static string Mark => TextHash.Compute(string.Join(',', Names.Select(name => $"{name} {HashOf(name)}")));

    public static void MarkRefused() => FileInOutput.Try(() => FileInOutput.writeStringToFileFromPath(Mark, Refusal));

    /// <exception cref="ArgumentException">The name is no valid name of a pack.</exception>
    public static string PathOf(string pack) =>
        PackNames.IsName(pack) ? Path.Combine(Folder, pack) : throw new ArgumentException($"'{pack}' is no name for a pack.", nameof(pack));

    /// <summary>Hash of a downloaded pack, as the server's list stated it; null if the pack has no hash file.</summary>
    public static string? HashOf(string pack) => FileInOutput.Read(PathOf(pack) + PackNames.Hash);

    public static AssetBundle? Open(string pack) =>
        UInt128.TryParse(HashOf(pack), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var hash) ? AssetBundle.Open(PathOf(pack), hash) : null;

    /// <summary>
    /// Moves a downloaded pack into the folder. The old hash file is deleted first and the new one is written last, so that after an
    /// interruption no hash belongs to another pack.
    /// </summary>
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
