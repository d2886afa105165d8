using System.Security.Cryptography;
using System.Text.Json;

namespace Fablemarch.Game;

/// <summary>
/// A text that the device keeps through whatever happens to its file. A copy that knows its own checksum is written first: when
/// the file is torn or spoilt, the copy steps in, and the file is put aside for whoever wants to look into it.
/// </summary>
public static class BackedUpTextFile
{
    const string Copy = ".copy", Spoilt = ".spoilt";

    /// <summary>Where it cannot be written, because the disk is full or somebody holds the file, the game goes on and tries again.</summary>
    public static void Write(string name, string text) => PendingFileWrites.Of(Loop.Current).Keep(name, text);

    /// <param name="take">Takes the text, or throws what reading and deciphering throw when it makes no sense.</param>
    /// <returns>Whether there was a text to take.</returns>
    public static bool Read(string name, Action<string> take)
    {
        if (PendingFileWrites.Of(Loop.Current).Find(name) is { } unwritten) return Takes(name, unwritten, take);
        string? text = Held(name), copy = GoodCopy(name), best = copy ?? text;
        if (best == null || (copy == null && text == "")) return false;
        bool isTaken = Takes(name, best, take);
        if (isTaken && text == best) return true;
        if (text != null)
            FileInOutput.Try(() => File.Copy(FileInOutput.pathForDocumentsFile(name), FileInOutput.pathForDocumentsFile(name + Spoilt), overwrite: true));
        if (isTaken) FileInOutput.Try(() => Save(name, best, waits: true)); // Also when somebody has taken the file away.
        return isTaken;
    }

    /// <returns>Whether it is kept now.</returns>
    internal static bool Keep(string name, string text) => FileInOutput.Try(() =>
    {
        Save(name + Copy, $"{TextHash.Of(text)}\n{text}", waits: false); // Only the file itself waits for the disk: a copy that is torn meanwhile knows it.
        Save(name, text, waits: true);
    });

    static void Save(string name, string text, bool waits) => FileInOutput.writeStringToFileFromPath(text, FileInOutput.pathForDocumentsFile(name), waits);

    /// <summary>Null also for what cannot be read now.</summary>
    static string? Held(string name)
    {
        string? text = null;
        FileInOutput.Try(() => text = FileInOutput.readStringFromFile(name));
        return text;
    }

    static bool Takes(string name, string text, Action<string> take)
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

    static string? GoodCopy(string name) =>
        Held(name + Copy)?.Split('\n', 2) is [var checksum, var text] && checksum == TextHash.Of(text) ? text : null;
}
