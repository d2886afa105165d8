using System.Globalization;

namespace Fablemarch.Game;

/// <summary>
/// Folder of the downloaded content packs on this device. Each pack has a file with its hash beside it.
/// </summary>
public static class PackFolder
{
    static string Folder => FileInOutput.pathForDocumentsFile("packs");

    /// <summary>
    /// Names of the completely downloaded packs. A pack is complete if its hash file exists, because that is written
    /// last.
    /// </summary>
    public static IReadOnlyList<string> Names
    {
        get
        {
            string[] hashes = [];
            if (Directory.Exists(Folder))
                FileInOutput.Try(() =>
                    hashes = Directory.GetFiles(Folder, "*" + PackNames.Hash, SearchOption.AllDirectories));
            return [.. hashes.Select(file =>
                Path.GetRelativePath(Folder, file)[..^PackNames.Hash.Length].Replace('\\', '/'))
                .Order(StringComparer.Ordinal)];
        }
    }

    /// <summary>
    /// Whether the game failed to start with exactly the packs that are in the folder now. It ignores them until they
    /// change.
    /// </summary>
    public static bool AreRejected => FileInOutput.Read(Refusal) == Mark;

    static string Refusal => Folder + ".refused";

    /// <summary>
    /// File that exists while it isn't known whether the game can be played with the packs. Afterwards it contains
    /// <see cref="PassedMark"/>, too.
    /// </summary>
    static string Trial => Folder + ".trial";

    const string PassedMark = " passed";

    /// <summary>
    /// Identifies the packs in the folder together with the version of the game, because a pack may only fit some
    /// versions.
    /// </summary>
    static string Mark => TextHash.Compute(string.Join(',', Names.Select(name => $"{name} {HashOf(name)}")
        .Prepend($"{typeof(PackFolder).Assembly.GetName().Version}")));

    public static void MarkRefused()
    {
        Write(Refusal, Mark);
        PauseTrial();
    }

    /// <summary>
    /// Whether the game has ended during a trial of exactly these packs, because of a crash or a screen that stayed
    /// black.
    /// </summary>
    public static bool IsTrialBroken => FileInOutput.Read(Trial) == Mark;

    /// <summary>Notes that the game begins to use the packs. Does nothing if it has already worked with them.</summary>
    public static void BeginTrial()
    {
        if (FileInOutput.Read(Trial) != Mark + PassedMark) Write(Trial, Mark);
    }

    /// <summary>Notes that the game can be played with the packs.</summary>
    public static void PassTrial() => Write(Trial, Mark + PassedMark);

    /// <summary>Notes that the game may end now without a fault of the packs.</summary>
    public static void PauseTrial()
    {
        if (IsTrialBroken) FileInOutput.Try(() => File.Delete(Trial));
    }

    static void Write(string file, string text) =>
        FileInOutput.Try(() => FileInOutput.writeStringToFileFromPath(text, file));

    /// <summary>Returns the path of a pack on this device.</summary>
    /// <exception cref="ArgumentException">The name is no valid name of a pack.</exception>
    public static string PathOf(string pack) =>
        PackNames.IsName(pack)
            ? Path.Combine(Folder, pack)
            : throw new ArgumentException($"'{pack}' is no name for a pack.", nameof(pack));

    /// <summary>Hash of a downloaded pack, as the server's list stated it; null if the pack has no hash file.</summary>
    public static string? HashOf(string pack) => FileInOutput.Read(PathOf(pack) + PackNames.Hash);

    public static AssetBundle? Open(string pack) =>
        UInt128.TryParse(HashOf(pack), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var hash)
            ? AssetBundle.Open(PathOf(pack), hash)
            : null;

    /// <summary>
    /// Moves a downloaded pack into the folder. The old hash file is deleted first and the new one is written last, so
    /// that after an interruption no hash belongs to another pack.
    /// </summary>
    public static void Take(string pack, string fetched, UInt128 hash)
    {
        string path = PathOf(pack);
        Remove(pack);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.Move(fetched, path, overwrite: true);
        FileInOutput.writeStringToFileFromPath(hash.ToString("x32", CultureInfo.InvariantCulture),
            path + PackNames.Hash);
    }

    public static void Remove(string pack)
    {
        string path = PathOf(pack);
        if (!Directory.Exists(Path.GetDirectoryName(path))) return;
        File.Delete(path + PackNames.Hash);
        File.Delete(path);
    }
}
