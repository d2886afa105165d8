using System.Net;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Connections.Features;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Limits the number of open connections, because each uses a file handle. When the limit is reached, the oldest connection without a
/// signed-in player is closed. If all belong to players, new ones wait.
/// </summary>
sealed class ConnectionLimit(IConnectionListenerFactory transport) : IConnectionListenerFactory
{
    /// <summary>Maximum number of connections. Some systems allow a process 256 files, of which the server itself needs about 110.</summary>
    internal const int Most = 120;

    static readonly object player = new(); // Marks connections that belong to a signed-in player.

    /// <summary>Marks the connection of a request as one of a signed-in player, so that it isn't closed for others.</summary>
    public static void Keep(HttpContext context)
    {
        if (context.Features.Get<IConnectionItemsFeature>()?.Items is not { } items) return; // A test has sent it without a connection.
        lock (items) items[player] = player;
    }

    public async ValueTask<IConnectionListener> BindAsync(EndPoint endpoint, CancellationToken cancellationToken = default) =>
        new Listener(await transport.BindAsync(endpoint, cancellationToken));

    sealed class Listener(IConnectionListener listener) : IConnectionListener
    {
        readonly SemaphoreSlim room = new(Most);
        readonly List<ConnectionContext> open = [];

        public EndPoint EndPoint => listener.EndPoint;

        public async ValueTask<ConnectionContext?> AcceptAsync(CancellationToken cancellationToken = default)
        {
            if (!room.Wait(0, CancellationToken.None))
            {
                OldestStranger()?.Abort();
                await room.WaitAsync(cancellationToken);
            }
            if (await listener.AcceptAsync(cancellationToken) is not { } connection) return null;
            lock (open) open.Add(connection);
            connection.ConnectionClosed.Register(() => Leave(connection));
            return connection;
        }

        public ValueTask UnbindAsync(CancellationToken cancellationToken = default) => listener.UnbindAsync(cancellationToken);

        public ValueTask DisposeAsync() => listener.DisposeAsync();

        /// <summary>Returns the oldest connection that belongs to no player.</summary>
        ConnectionContext? OldestStranger()
        {
            lock (open) return open.Find(one => !IsPlayer(one));
        }

        void Leave(ConnectionContext connection)
        {
            lock (open) open.Remove(connection);
            room.Release();
        }

        static bool IsPlayer(ConnectionContext connection)
        {
            lock (connection.Items) return connection.Items.ContainsKey(player);
        }
    }
}
