using System.Net.Http;
using System.Net.WebSockets;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// A single WebSocket connection from its opening to its end. It works on other threads, but its public state changes
/// only between frames.
/// </summary>
sealed class Connection
{
    /// <summary>
    /// MostUnread limits the total length of the texts that wait to be sent, in characters. LongestText limits a
    /// received text, in bytes; it can contain the chat of two hours.
    /// </summary>
    const int MostUnread = 1 << 22, LongestText = 1 << 20;

    // Longest time for opening a connection.
    static readonly TimeSpan ConnectionTimeout = TimeSpan.FromSeconds(10);

    readonly Loop loop = Loop.Current;
    readonly Action<string> hear;
    TextSocket? socket;
    bool closed;

    public Connection(Uri address, bool pings, Action<string> hear)
    {
        this.hear = hear;
        _ = Run(address, pings); // Not tracked by the loop: it runs as long as the connection is open.
    }

    public bool IsOpen { get; private set; }
    public bool IsOver { get; private set; }
    public TextSocket? Socket => socket;

    public void Send(string text) => socket?.Send(text);

    public void Close()
    {
        closed = true;
        IsOpen = false;
        IsOver = true;
        socket?.Close();
    }

    async Task Run(Uri address, bool pings)
    {
        using var client = new ClientWebSocket();
        (client.Options.KeepAliveInterval, client.Options.KeepAliveTimeout) =
            pings ? (PingTimes.Interval, PingTimes.ReplyTimeout) : (Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        var opening = Open(client, address);
        loop.TrackTask(opening); // Otherwise a game that runs faster than real time would give up too early.
        if (await opening.ConfigureAwait(false) is not { } opened) return;
        var carrying = opened.Carry();
        while (await opened.Receive().ConfigureAwait(false) is { } text) loop.Post(() => Deliver(text));
        loop.Post(End);
        opened.Close();
        await carrying.ConfigureAwait(false);
    }

    /// <summary>Returns null if the other side can't be reached.</summary>
    async Task<TextSocket?> Open(ClientWebSocket client, Uri address)
    {
        try
        {
            using var end = new CancellationTokenSource(ConnectionTimeout);
            await client.ConnectAsync(address, end.Token).ConfigureAwait(false);
        }
        catch (Exception fault) when (fault is WebSocketException or HttpRequestException or IOException
            or OperationCanceledException)
        {
            loop.Post(End);
            return null;
        }
        var opened = new TextSocket(client, MostUnread, LongestText);
        loop.Post(() => Begin(opened));
        return opened;
    }

    void Begin(TextSocket opened)
    {
        socket = opened;
        if (closed) opened.Close();
        else IsOpen = true;
    }

    void Deliver(string text)
    {
        if (!closed) hear(text);
    }

    void End() => (IsOpen, IsOver) = (false, true);
}
