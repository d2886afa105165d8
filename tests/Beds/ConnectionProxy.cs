using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Fablemarch.Tests;

/// <summary>
/// A proxy between the game and its server whose connections can break. It carries requests and WebSocket messages. The
/// game uses it from the next sign-in on.
/// </summary>
public sealed class ConnectionProxy : IAsyncDisposable
{
    static readonly TimeSpan pause = TimeSpan.FromMilliseconds(5);

    /// <summary>Beginning of the request that opens a WebSocket.</summary>
    static readonly byte[] socketRequest = [.. "GET /lines"u8];

    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly ConcurrentDictionary<TcpClient, bool> open = [];
    readonly Uri server;

    public ConnectionProxy(Uri server)
    {
        this.server = server;
        listener.Start();
        Address = new($"http://{listener.LocalEndpoint}/");
        ContentManager.SET_GAME_SERVER_URL(Address.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
        _ = Accept();
    }

    public Uri Address { get; }

    /// <summary>Whether it disturbs only WebSockets, so that all requests are answered.</summary>
    public bool KeepsRequests { get; set; }

    /// <summary>
    /// Whether no WebSocket opens. If messages are only lost, the game waits some seconds until it tries again.
    /// </summary>
    public bool RefusesSockets { get; set; }

    /// <summary>Whether everything that the game sends is lost.</summary>
    public bool LosesRequests { get; set; }

    /// <summary>Whether everything that the server sends is lost.</summary>
    public bool LosesReplies { get; set; }

    /// <summary>
    /// Whether nothing arrives, and neither side is told. What was sent meanwhile arrives afterwards, if both sides
    /// have kept the connection.
    /// </summary>
    public bool IsSilent { get; set; }

    /// <summary>Cuts all connections, which both sides notice at once.</summary>
    public void Cut()
    {
        foreach (var (end, isDisturbed) in open)
            if (isDisturbed) end.Close();
    }

    public ValueTask DisposeAsync()
    {
        IsSilent = false;
        listener.Dispose();
        Cut();
        return ValueTask.CompletedTask;
    }

    async Task Accept()
    {
        try
        {
            while (true) _ = Connect(await listener.AcceptTcpClientAsync());
        }
        catch (Exception end) when (end is SocketException or ObjectDisposedException)
        {
            // The test is over.
        }
    }

    async Task Connect(TcpClient game)
    {
        using var near = game;
        using var far = new TcpClient();
        open[near] = open[far] = true;
        try
        {
            await far.ConnectAsync(server.Host, server.Port);
            byte[] start = new byte[socketRequest.Length];
            await near.Client.ReceiveAsync(start, SocketFlags.Peek);
            bool isDisturbed = !KeepsRequests || start.AsSpan().SequenceEqual(socketRequest);
            open[near] = open[far] = isDisturbed;
            if (isDisturbed && RefusesSockets) return;
            await Task.WhenAny(Carry(near, far, () => LosesRequests && isDisturbed, isDisturbed),
                Carry(far, near, () => LosesReplies && isDisturbed, isDisturbed));
        }
        catch (Exception end) when (end is SocketException or ObjectDisposedException)
        {
            // The server has ended, or the line was cut.
        }
        open.TryRemove(near, out _);
        open.TryRemove(far, out _);
    }

    async Task Carry(TcpClient from, TcpClient to, Func<bool> isLost, bool isDisturbed)
    {
        byte[] piece = new byte[1 << 14];
        try
        {
            while (true)
            {
                int count = await from.GetStream().ReadAsync(piece);
                while (IsSilent && isDisturbed) await Task.Delay(pause);
                if (count == 0) return;
                if (!isLost()) await to.GetStream().WriteAsync(piece.AsMemory(0, count));
            }
        }
        catch (Exception end) when (end is IOException or ObjectDisposedException or InvalidOperationException)
        {
            while (IsSilent && isDisturbed) await Task.Delay(pause);
        }
    }
}
