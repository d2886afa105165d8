using System.Security.Cryptography;
using System.Text.Json;

namespace Fablemarch.Game;

/// <summary>
/// Reads and writes text files with a backup. The backup contains a checksum and is written first. If the file is
/// damaged, the backup replaces it, and the damaged file is kept for analysis.
/// </summary>
public static class BackedUpTextFile
{
    const string Copy = ".copy", Spoilt = ".spoilt";

    /// <summary>
    /// Writes a file and its backup. If that fails, for example because the disk is full, the game continues and tries
    /// again later.
    /// </summary>
    public static void Write(string name, string text) => PendingFileWrites.Of(Loop.Current).Save(name, text);

    /// <summary>Reads a file. If it is damaged, its backup is read.</summary>
    /// <param name="take">Reads the text. It must throw an exception if the text is invalid.</param>
    /// <returns>Whether there was a valid text.</returns>
    public static bool Read(string name, Action<string> take)
    {
        if (PendingFileWrites.Of(Loop.Current).Find(name) is { } unwritten) return TryRead(name, unwritten, take);
        string? text = Held(name), copy = ReadValidBackup(name), best = copy ?? text;
        if (best == null || (copy == null && text == "")) return false;
        bool isTaken = TryRead(name, best, take);
        if (isTaken && text == best) return true;
        if (text != null)
            FileInOutput.Try(() =>
                File.Copy(FileInOutput.pathForDocumentsFile(name), FileInOutput.pathForDocumentsFile(name + Spoilt),
                    overwrite: true));
        if (isTaken) FileInOutput.Try(() => Save(name, best, waits: true)); // Also if the file was deleted.
        return isTaken;
    }

    /// <summary>Writes a file and its backup.</summary>
    /// <returns>Whether the file was written.</returns>
    internal static bool Save(string name, string text) => FileInOutput.Try(() =>
    {
        // Only the file itself waits for the disk. A backup that is damaged by a power failure is recognised by its
        // checksum.
        Save(name + Copy, $"{TextHash.Compute(text)}\n{text}", waits: false);
        Save(name, text, waits: true);
    });

    static void Save(string name, string text, bool waits) =>
        FileInOutput.writeStringToFileFromPath(text, FileInOutput.pathForDocumentsFile(name), waits);

    /// <summary>Reads the text of a file; null if the file is missing or can't be read.</summary>
    static string? Held(string name)
    {
        string? text = null;
        FileInOutput.Try(() => text = FileInOutput.readStringFromFile(name));
        return text;
    }

    static bool TryRead(string name, string text, Action<string> take)
    {
        try
        {
            take(text);
            return true;
        }
        catch (Exception fault) when (fault is FormatException or JsonException or CryptographicException)
        {
            Loop.Current.Log.Warn($"{name} cannot be read: {fault.Message}");
            return false;
        }
    }

    static string? ReadValidBackup(string name) =>
        Held(name + Copy)?.Split('\n', 2) is [var checksum, var text] && checksum == TextHash.Compute(text)
            ? text
            : null;
}
