using System.Globalization;
using System.Net;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Connections.Features;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Limits the number of open connections, because each uses a file handle. When the limit is reached, the oldest
/// connection is closed that has no signed-in player, or whose player has more than <see cref="MostOfPlayer"/>. If
/// there is none, new connections wait.
/// </summary>
/// <param name="most">Maximum number of connections.</param>
sealed class ConnectionLimit(IConnectionListenerFactory transport, int most) : IConnectionListenerFactory
{
    /// <summary>
    /// Number of connections that a player can keep when the limit is reached. A game needs at most five.
    /// </summary>
    internal const int MostOfPlayer = 8;

    /// <summary>
    /// OwnFiles: number of files that the server itself needs. 143 were counted, and a few more while the accounts are
    /// copied. LeastFiles: limit for a process on systems that don't tell it.
    /// </summary>
    const int OwnFiles = 170, LeastFiles = 256;

    /// <summary>Highest limit. With more players than that, the requests would take too long.</summary>
    const int Highest = 4_000;

    static readonly object player = new(); // Marks connections that belong to a signed-in player.

    /// <summary>Maximum number of connections for which the system gives this process enough file handles.</summary>
    public static int OfSystem { get; } = Math.Clamp(FilesOfProcess() - OwnFiles, LeastFiles - OwnFiles, Highest);

    /// <summary>
    /// Marks the connection of a request as one of a signed-in player, so that it isn't closed for others.
    /// </summary>
    /// <param name="account">ID of the player's account.</param>
    public static void Keep(HttpContext context, long account)
    {
        // A test has sent it without a connection.
        if (context.Features.Get<IConnectionItemsFeature>()?.Items is not { } items) return;
        lock (items) items[player] = account;
    }

    /// <summary>ID of the account of the player who uses the connection of a request; 0 before the sign-in.</summary>
    public static long PlayerOf(HttpContext context) =>
        PlayerOf(context.Features.Get<IConnectionItemsFeature>()?.Items);

    public async ValueTask<IConnectionListener> BindAsync(EndPoint endpoint,
        CancellationToken cancellationToken = default) =>
        new Listener(await transport.BindAsync(endpoint, cancellationToken), most);

    static long PlayerOf(IDictionary<object, object?>? items)
    {
        if (items == null) return 0;
        lock (items) return items.TryGetValue(player, out object? account) ? (long)account! : 0;
    }

    static int FilesOfProcess()
    {
        const string Limits = "/proc/self/limits", Files = "Max open files";
        if (OperatingSystem.IsWindows()) return int.MaxValue;
        if (!File.Exists(Limits)) return LeastFiles;
        string line = File.ReadLines(Limits).FirstOrDefault(one => one.StartsWith(Files, StringComparison.Ordinal))
            ?? "";
        string limit = line[Math.Min(Files.Length, line.Length)..].Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .FirstOrDefault("");
        if (limit == "unlimited") return int.MaxValue;
        return int.TryParse(limit, CultureInfo.InvariantCulture, out int files) ? files : LeastFiles;
    }

    sealed class Listener(IConnectionListener listener, int most) : IConnectionListener
    {
        readonly SemaphoreSlim room = new(most);
        readonly List<ConnectionContext> open = [];

        public EndPoint EndPoint => listener.EndPoint;

        public async ValueTask<ConnectionContext?> AcceptAsync(CancellationToken cancellationToken = default)
        {
            if (!room.Wait(0, CancellationToken.None))
            {
                OldestToClose()?.Abort();
                await room.WaitAsync(cancellationToken);
            }
            if (await listener.AcceptAsync(cancellationToken) is not { } connection) return null;
            lock (open) open.Add(connection);
            connection.ConnectionClosed.Register(() => Leave(connection));
            return connection;
        }

        public ValueTask UnbindAsync(CancellationToken cancellationToken = default) =>
            listener.UnbindAsync(cancellationToken);

        public ValueTask DisposeAsync() => listener.DisposeAsync();

        ConnectionContext? OldestToClose()
        {
            lock (open)
            {
                var counts = open.CountBy(one => PlayerOf(one.Items)).ToDictionary();
                // A player may sign in meanwhile, so that the counts lack the account.
                return open.Find(one =>
                    PlayerOf(one.Items) is var account
                    && (account == 0 || counts.GetValueOrDefault(account) > MostOfPlayer));
            }
        }

        void Leave(ConnectionContext connection)
        {
            lock (open) open.Remove(connection);
            room.Release();
        }
    }
}
