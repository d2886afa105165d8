namespace Fablemarch.Game;

/// <summary>What each installation sets for itself: addresses, ids and keys. They stand in content/installation.txt.</summary>
public static class Installation
{
    const string FileName = "installation.txt";

    public static string Server => Value("server");

    public static string ContentServer => Value("content_server");

    /// <summary>Which game servers a version file may name, beside its own.</summary>
    public static string[] Hosts => Value("hosts").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Where a newer edition can be had; none when it is empty.</summary>
    public static string Store => Value("store");

    public static string WebClientId => Value("web_client_id");

    /// <exception cref="InvalidDataException">There is none, and without it every settings file would seem to be spoilt.</exception>
    public static string PassPhrase => Value("pass_phrase") is { Length: > 0 } phrase ? phrase : throw new InvalidDataException(Flaw);

    public static string TrackerKey => Value("tracker_key");

    /// <summary>Where players talk about the game; none when it is empty.</summary>
    public static string Community => Value("community");

    /// <summary>Why the game cannot start from here, in words for whoever has installed it; null when it can.</summary>
    public static string? Flaw
    {
        get
        {
            try
            {
                return FlawOf(Place);
            }
            catch (DirectoryNotFoundException fault)
            {
                return fault.Message;
            }
        }
    }

    static string Place => Path.Combine(FolderFiles.Find("content"), FileName);

    internal static string? FlawOf(string file) =>
        !File.Exists(file) ? $"This installation lacks its settings: there is no file {FileName} in the folder 'content'."
        : Value("pass_phrase", file) == "" ? $"This installation is not complete: {FileName} in the folder 'content' names no pass_phrase."
        : null;

    static string Value(string name) => Value(name, Place);

    static string Value(string name, string file)
    {
        foreach (string line in File.ReadLines(file))
            if (line.Split('=', 2) is [var found, var value] && found.Trim() == name) return value.Trim();
        return "";
    }
}
