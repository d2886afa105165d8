using System.Globalization;

namespace Fablemarch.Desktop;

/// <summary>Options of the command line.</summary>
sealed class CommandLineOptions
{
    const string Script = "./play";

    /// <summary>How this program was started. Players start it directly, developers by a script.</summary>
    static readonly string program = Path.GetFileNameWithoutExtension(Environment.ProcessPath) == GameWindow.Title ? "./" + GameWindow.Title : Script;

    /// <summary>Lines of <see cref="Help"/> on what only developers can do; empty for players.</summary>
    static readonly string scenes = program != Script ? "" : $"""

        {program + " --scenes",-29}lists the scenes to look at
        {program + " --scene NAME",-29}opens one of them; "scenes" is the list
        """,
        developerSettings = program != Script ? "" : """
        , stage=1-1, record=FILE;
                                       as=NAME signs in by that name, until the game ends
        """;

    public static string Help { get; } = $"""
        {program,-29}opens the game{scenes}
          --picture FILE             saves a picture of it and ends, also without a display
          --at SECONDS               when: each scene has a moment of its own; 4,4.1,4.2 saves a picture of each
          --headless                 runs it without any window and says what came out
          --measure                  runs it as fast as it goes and tells what a frame costs
          --set NAME=VALUE           tells it something: language=ja, seed=7{developerSettings}
          --server ADDRESS           plays there; without it the game brings a server of its own
          --size 1280x720            the window, for this time
          --log FILE                 writes down what the game has to say
        """;

    /// <summary>A text to print instead of starting the game; empty for none.</summary>
    public string Wanted { get; private set; } = "";

    public bool Scenes { get; private set; }
    public string Scene { get; private set; } = "gamestart";
    public string Picture { get; private set; } = "";
    public float[] Moments { get; private set; } = [];
    public float? At => Moments is [.., float last] ? last : null;
    public bool Headless { get; private set; }
    public bool Measure { get; private set; }
    public string Log { get; private set; } = "";

    /// <summary>Address of the game server, ending in "/". Empty for the game's own server, which starts and ends with it.</summary>
    public string Server { get; private set; } = "";

    /// <summary>Size of the window. Null for one that suits the player and is kept for the next start.</summary>
    public WindowShape? Size { get; private set; }

    public Settings Settings { get; } = new();

    /// <exception cref="FormatException">Names a word that isn't understood.</exception>
    public static CommandLineOptions Read(string[] words)
    {
        var options = new CommandLineOptions();
        for (int i = 0; i < words.Length; i++)
        {
            string Next() => ++i < words.Length ? words[i] : throw new FormatException($"{words[i - 1]} needs something behind it");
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
                case "--server": options.Server = Next().TrimEnd('/') + "/"; break;
                case "--size": options.Size = SizeOf(Next()); break;
                default: throw new FormatException($"nobody knows '{words[i]}'");
            }
        }
        return options;
    }

    static float SecondsOf(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float seconds) ? seconds : throw new FormatException($"--at {text}: it should be seconds");

    static WindowShape SizeOf(string text) =>
        WindowShape.TryRead(text, out var shape) ? shape : throw new FormatException($"--size {text}: it should be like 1280x720");
}
