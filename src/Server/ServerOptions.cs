using System.Globalization;
using System.Net;

namespace Fablemarch.Server;

/// <summary>Command line options of the server program.</summary>
/// <param name="Port">0 for any free one.</param>
/// <param name="Data">The folder with accounts and packs.</param>
/// <param name="IsClosed">Whether the server refuses new accounts.</param>
sealed record ServerOptions(int Port, IPAddress Listen, string Data, bool IsClosed)
{
    /// <summary>The proxy that tells the addresses of players; null if none is named.</summary>
    public IPAddress? Proxy { get; init; }

    // Highest number of accounts that can be created in a minute, by all players together.
    const int NewAccountsAMinute = 20;

    public const string Help = """
        dotnet run --project src/Server -- [OPTIONS]    runs a server on which several games play together
          --port NUMBER       where it listens; without it on any free port
          --listen ADDRESS    this machine's address by which games reach it, or 0.0.0.0 for all; without it only this machine does
          --proxy ADDRESS     the proxy through which players come, if it tells their addresses in X-Forwarded-For
          --data FOLDER       where it keeps accounts, and packs in "release"; without it where the game of this user does
          --closed            nobody can create an account; whoever has one can play
        How others connect: docs/hosting.md
        """;

    public string Accounts => Path.Combine(Data, GameServer.AccountsFile);

    /// <summary>Maximum number of accounts that are created in a minute.</summary>
    public int NewAccounts => IsClosed ? 0 : NewAccountsAMinute;

    public string Content => Path.Combine(Data, GameServer.PackFolder);

    /// <summary>Reads the command line.</summary>
    /// <returns>Null when help is asked for.</returns>
    /// <exception cref="FormatException">Says in one line what is wrong.</exception>
    public static ServerOptions? Read(string[] words)
    {
        var options = new ServerOptions(0, IPAddress.Loopback, GameServer.Home, IsClosed: false);
        for (int i = 0; i < words.Length; i++)
        {
            string option = words[i];
            if (option == "--help") return null;
            if (option == "--closed")
            {
                options = options with { IsClosed = true };
                continue;
            }
            if (option is not ("--port" or "--listen" or "--proxy" or "--data"))
                throw new FormatException($"There is no option '{option}': --help lists them.");
            if (++i == words.Length) throw new FormatException($"{option} needs a value.");
            options = option switch
            {
                "--port" => options with { Port = PortOf(words[i]) },
                "--listen" => options with { Listen = AddressOf(option, words[i]) },
                "--proxy" => options with { Proxy = AddressOf(option, words[i]) },
                _ => options with { Data = Path.GetFullPath(words[i]) },
            };
        }
        return options;
    }

    static IPAddress AddressOf(string option, string text) =>
        IPAddress.TryParse(text, out var address)
            ? address
            : throw new FormatException($"{option} {text}: this is no IP address.");

    static int PortOf(string text) =>
        ushort.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out ushort port) ? port
            : throw new FormatException($"--port {text}: a port is a number up to {ushort.MaxValue}.");
}
