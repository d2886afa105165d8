using System.Net;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Connections.Features;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Limits the open connections: each takes a file of the process, and a process without files ends. When the limit is reached, the oldest
/// connection that doesn't belong to a player is closed for the next one. While all belong to players, newcomers wait.
/// </summary>
sealed class ConnectionLimit(IConnectionListenerFactory transport) : IConnectionListenerFactory
{
    /// <summary>Some systems allow a process 256 files, of which the server itself needs about 110.</summary>
    internal const int Most = 120;

    static readonly object player = new();

    /// <summary>Tells that a request came from a player who has signed in. The connection that carried it is never closed in favour of others.</summary>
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
