namespace Fablemarch.Game;

/// <summary>Settings of this installation from the file content/installation.txt: addresses, ids and keys.</summary>
public static class Installation
{
    const string FileName = "installation.txt";

    public static string Server => Value("server");

    public static string ContentServer => Value("content_server");

    /// <summary>
    /// Host names of the trusted game servers. The address of the game server in the downloaded version file is
    /// accepted only if it belongs to one of them or to the content server.
    /// </summary>
    public static string[] Hosts => Value("hosts").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Address from which the player can get a newer version of the game; empty for none.</summary>
    public static string Store => Value("store");

    public static string WebClientId => Value("web_client_id");

    /// <summary>Pass phrase with which the files on the device are encrypted.</summary>
    /// <exception cref="InvalidDataException">
    /// The installation has no pass phrase. Without this exception, all settings files would seem to be damaged.
    /// </exception>
    public static string PassPhrase =>
        Value("pass_phrase") is { Length: > 0 } phrase ? phrase : throw new InvalidDataException(Flaw);

    public static string TrackerKey => Value("tracker_key");

    /// <summary>Address of the players' community page; empty for none.</summary>
    public static string Community => Value("community");

    /// <summary>Error text if the settings don't allow the game to start; null if they are valid.</summary>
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

    internal static string? FlawOf(string file)
    {
        if (!File.Exists(file))
            return $"This installation lacks its settings: there is no file {FileName} in the folder 'content'.";
        if (Value("pass_phrase", file) == "")
            return $"This installation is not complete: {FileName} in the folder 'content' names no pass_phrase.";
        return null;
    }

    static string Value(string name) => Value(name, Place);

    static string Value(string name, string file)
    {
        foreach (string line in File.ReadLines(file))
            if (line.Split('=', 2) is [var found, var value] && found.Trim() == name) return value.Trim();
        return "";
    }
}
