namespace Fablemarch.Game;

/// <summary>What each installation sets for itself: addresses, ids and keys. They stand in content/installation.txt.</summary>
public static class Installation
{
    public static string Server => Value("server");

    public static string ContentServer => Value("content_server");

    public static string WebClientId => Value("web_client_id");

    public static string PassPhrase => Value("pass_phrase");

    public static string TrackerKey => Value("tracker_key");

    /// <summary>Where players talk about the game; none when it is empty.</summary>
    public static string Community => Value("community");

    static string Value(string name)
    {
        foreach (string line in File.ReadLines(Path.Combine(FolderFiles.Find("content"), "installation.txt")))
            if (line.Split('=', 2) is [var found, var value] && found.Trim() == name) return value.Trim();
        return "";
    }
}
