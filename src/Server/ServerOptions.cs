using System.Globalization;
using System.Net;

namespace Fablemarch.Server;

/// <summary>Command line options of the server program.</summary>
/// <param name="Port">0 for any free one.</param>
/// <param name="Data">The folder with accounts and packs.</param>
sealed record ServerOptions(int Port, IPAddress Listen, string Data)
{
    public const string Help = """
        dotnet run --project src/Server -- [OPTIONS]    runs a server on which several games play together
          --port NUMBER       where it listens; without it on any free port
          --listen ADDRESS    this machine's address by which games reach it, or 0.0.0.0 for all; without it only this machine does
          --data FOLDER       where it keeps accounts, and packs in "release"; without it where the game of this user does
        How others connect: docs/hosting.md
        """;

    public string Accounts => Path.Combine(Data, GameServer.AccountsFile);

    public string Content => Path.Combine(Data, GameServer.PackFolder);

    /// <summary>Reads the command line.</summary>
    /// <returns>Null when help is asked for.</returns>
    /// <exception cref="FormatException">Says in one line what is wrong.</exception>
    public static ServerOptions? Read(string[] words)
    {
        var options = new ServerOptions(0, IPAddress.Loopback, GameServer.Home);
        for (int i = 0; i < words.Length; i++)
        {
            string option = words[i];
            if (option == "--help") return null;
            if (option is not ("--port" or "--listen" or "--data")) throw new FormatException($"There is no option '{option}': --help lists them.");
            if (++i == words.Length) throw new FormatException($"{option} needs a value.");
            options = option switch
            {
                "--port" => options with { Port = PortOf(words[i]) },
                "--listen" => options with
                {
                    Listen = IPAddress.TryParse(words[i], out var address) ? address : throw new FormatException($"--listen {words[i]}: this is no IP address."),
                },
                _ => options with { Data = Path.GetFullPath(words[i]) },
            };
        }
        return options;
    }

    static int PortOf(string text) => ushort.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out ushort port) ? port
        : throw new FormatException($"--port {text}: a port is a number up to {ushort.MaxValue}.");
}
