using System.Security.Cryptography;
using System.Text.Json;

namespace Fablemarch.Game;

/// <summary>
/// A text that the device keeps through whatever happens to its file. A copy that knows its own checksum is written first: when
/// the file is torn or spoilt, the copy steps in, and the file is put aside for whoever wants to look into it.
/// </summary>
static class KeptText
{
    const string Copy = ".copy", Spoilt = ".spoilt";

    public static void Write(string name, string text)
    {
        // Only the file itself waits for the disk: a copy that is torn meanwhile knows it.
        Directory.CreateDirectory(FileInOutput.Folder);
        File.WriteAllText(FileInOutput.pathForDocumentsFile(name + Copy), $"{Checksum.Of(text)}\n{text}");
        Save(name, text);
    }

    /// <param name="take">Takes the text, or throws what reading and deciphering throw when it makes no sense.</param>
    /// <returns>Whether there was a text to take.</returns>
    public static bool Read(string name, Action<string> take)
    {
        string? copy = GoodCopy(name);
        if (FileInOutput.readStringFromFile(name) is not { } text)
        {
            if (copy == null || !Takes(name, copy, take)) return false;
            Save(name, copy); // Somebody has taken the file away: the copy knows the same.
            return true;
        }
        if (copy == null && text == "") return false;
        bool isWhole = copy == null || copy == text;
        if (isWhole && Takes(name, text, take)) return true;

        string path = FileInOutput.pathForDocumentsFile(name);
        File.Copy(path, path + Spoilt, overwrite: true);
        if (isWhole || !Takes(name, copy!, take)) return false;
        Save(name, copy!);
        return true;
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
        FileInOutput.readStringFromFile(name + Copy)?.Split('\n', 2) is [var checksum, var text] && checksum == Checksum.Of(text) ? text : null;

    static void Save(string name, string text) => FileInOutput.writeStringToFileFromPath(text, FileInOutput.pathForDocumentsFile(name));
}
