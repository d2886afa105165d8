using System.Globalization;

namespace Fablemarch.Desktop;

/// <summary>Options of the command line.</summary>
sealed class CommandLineOptions
{
    const string Script = "./play";

    /// <summary>
    /// The command that started this program, for the help text. Players start the program directly, developers by a
    /// script.
    /// </summary>
    static readonly string program = Path.GetFileNameWithoutExtension(Environment.ProcessPath) == GameWindow.Title
        ? "./" + GameWindow.Title
        : Script;

    /// <summary>Lines of <see cref="Help"/> about developer scenes; empty in the version for players.</summary>
    static readonly string scenes = program != Script ? "" : $"""

        {program + " --scenes",-29}lists the scenes for developers
        {program + " --scene NAME",-29}opens one of them; "scenes" shows the list
        """,
        developerSettings = program != Script ? "" : """
        , stage=1-1, record=FILE;
                                       as=NAME signs in by this name, without a password
        """;

    public static string Help { get; } = $"""
        {program,-29}starts the game{scenes}
          --picture FILE             saves a picture and exits; needs no display
          --at SECONDS               time of the picture; 4,4.1,4.2 saves three pictures
          --headless                 runs without a window and prints the result
          --measure                  runs at full speed and prints the time per frame
          --set NAME=VALUE           passes an option: language=ja, seed=7{developerSettings}
          --server ADDRESS           uses this server instead of the game's own
          --size 1280x720            size of the window for this run
          --log FILE                 writes log messages to a file
        """;

    /// <summary>Text that is printed instead of starting the game, such as the help; empty to start the game.</summary>
    public string Wanted { get; private set; } = "";

    public bool Scenes { get; private set; }
    public string Scene { get; private set; } = "gamestart";
    public string Picture { get; private set; } = "";
    public float[] Moments { get; private set; } = [];
    public float? At => Moments is [.., float last] ? last : null;
    public bool Headless { get; private set; }
    public bool Measure { get; private set; }
    public string Log { get; private set; } = "";

    /// <summary>Address of the game server, ending in "/". If empty, the game starts a server of its own.</summary>
    public string Server { get; private set; } = "";

    /// <summary>Size of the window. Null for the size that the player used last.</summary>
    public WindowShape? Size { get; private set; }

    public Settings Settings { get; } = new();

    /// <summary>Reads the command line.</summary>
    /// <exception cref="FormatException">Names a word that isn't understood.</exception>
    public static CommandLineOptions Read(string[] words)
    {
        var options = new CommandLineOptions();
        for (int i = 0; i < words.Length; i++)
        {
            string Next() => ++i < words.Length ? words[i] : throw new FormatException($"{words[i - 1]} needs a value");
            switch (words[i])
            {
                case "--help": options.Wanted = Help; break;
                case "--scenes": options.Scenes = true; break;
                case "--scene": options.Scene = Next(); break;
                case "--picture": options.Picture = Next(); break;
                case "--at": options.Moments = [.. Next().Split(',').Select(SecondsOf).Order()]; break;
                case "--headless": options.Headless = true; break;
                case "--measure": options.Measure = true; break;
                case "--set": options.Settings.Add(Next()); break;
                case "--log": options.Log = Next(); break;
                case "--server": options.Server = ServerOf(Next()); break;
                case "--size": options.Size = SizeOf(Next()); break;
                default: throw new FormatException($"unknown option '{words[i]}'");
            }
        }
        return options;
    }

    static float SecondsOf(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float seconds)
            ? seconds
            : throw new FormatException($"--at {text}: expected seconds");

    /// <summary>
    /// Reads the address of a server, also without http:// in front. Other machines are asked by https in any case.
    /// </summary>
    /// <returns>The address, ending in "/".</returns>
    static string ServerOf(string text)
    {
        string whole = text.Contains("://", StringComparison.Ordinal) ? text : $"http://{text}";
        return Uri.TryCreate(whole, UriKind.Absolute, out var address) && address.Scheme is ("http" or "https")
            ? whole.TrimEnd('/') + "/"
            : throw new FormatException(
                $"--server {text}: expected an address such as 127.0.0.1:5000 or https://march.example.org");
    }

    static WindowShape SizeOf(string text) =>
        WindowShape.TryRead(text, out var shape)
            ? shape
            : throw new FormatException($"--size {text}: expected a size such as 1280x720");
}
