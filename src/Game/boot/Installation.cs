namespace Fablemarch.Game;

/// <summary>What each installation sets for itself: addresses, ids and keys. They stand in content/installation.txt.</summary>
public static class Installation
{
    public static string Server => Value("server");

    public static string ContentServer => Value("content_server");

    public static string WebClientId => Value("web_client_id");

    public static string PassPhrase => Value("pass_phrase");

    public static string TrackerKey => Value("tracker_key");

    static string Value(string name)
    {
        foreach (var line in (Loop.Current.Assets.Text("installation.txt") ?? "").AsSpan().EnumerateLines())
            if (line.StartsWith(name) && line[name.Length..] is ['=', .. var value]) return value.Trim().ToString();
        return "";
    }
}
