namespace Fablemarch.Tools;

/// <summary>
/// Reads and writes the files of the developer tools. They are stored in content/made, from where the next build takes
/// them instead of its own versions. Reading prefers them to the built content.
/// </summary>
public sealed class EditorFiles : Component
{
    const string Extension = ".json";

    readonly string content = FolderFiles.Find("content");

    public EditorFiles() => Folder = Path.Combine(content, "made");

    /// <summary>The folder to which the tools write. Tests set another.</summary>
    [NotCopied]
    public string Folder { get; set; }

    public static EditorFiles Of(Loop loop) => loop.Scenes.Persistent.GetOrAdd<EditorFiles>();

    /// <summary>Whether a text is a plain file name, which can't lead to another folder.</summary>
    public static bool IsName(string name) =>
        name.Length is > 0 and <= 60 && name.All(sign => char.IsLetterOrDigit(sign) || sign is '-' or '_');

    public bool IsMade(string folder, string name) => File.Exists(PathOf(folder, name));

    /// <summary>Time of the last change in these folders of the content.</summary>
    public DateTime ChangedAt(params IEnumerable<string> folders)
    {
        var existing = folders.Select(folder => new DirectoryInfo(Path.Combine(content, folder)))
            .Where(folder => folder.Exists);
        var files = existing.SelectMany(folder => folder.EnumerateFiles("*", SearchOption.AllDirectories));
        return files.Select(file => file.LastWriteTimeUtc).DefaultIfEmpty().Max();
    }

    public IEnumerable<string> Names(string folder)
    {
        var files = Loop.Assets.Files.In(folder).Concat(new FolderFiles(Folder).In(folder));
        return files.Where(file => file.EndsWith(Extension, StringComparison.Ordinal))
            .Select(file => file[..^Extension.Length]).Distinct();
    }

    /// <summary>Reads a file of the tools, or the one of the game if there is none.</summary>
    /// <returns>Null if there is no such file, or if it can't be opened.</returns>
    public string? Read(string folder, string name)
    {
        if (!IsName(name)) return null;
        try
        {
            return IsMade(folder, name)
                ? File.ReadAllText(PathOf(folder, name))
                : Loop.Assets.Text($"{folder}/{name}{Extension}");
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Loop.Log.Warn($"{folder}/{name} cannot be read: {fault.Message}");
            return null;
        }
    }

    /// <summary>Writes a file completely or not at all. Shows a message if that fails.</summary>
    public bool Write(string folder, string name, string text)
    {
        if (!IsName(name))
        {
            Tell("MAKING_NAME_WRONG");
            return false;
        }
        try
        {
            Directory.CreateDirectory(Path.Combine(Folder, folder));
            FileInOutput.writeStringToFileFromPath(text + "\n", PathOf(folder, name));
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Loop.Log.Warn($"{folder}/{name} cannot be written: {fault.Message}");
            Tell("MAKING_NOT_WRITTEN");
            return false;
        }
    }

    /// <summary>Shows a message box.</summary>
    /// <param name="key">Key of a text. Values for its places follow after '|', as in labels.</param>
    public static void Tell(string key) =>
        PopupMessage.MSG(null, Lang.MSG("MAKING"), InterfaceLanguage.Get(Loop.Current).Texts[key], modal: true, null);

    string PathOf(string folder, string name) => Path.Combine(Folder, folder, name + Extension);
}
