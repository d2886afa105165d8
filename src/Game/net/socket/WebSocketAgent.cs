namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A connection that stays open, so that the server can send messages at any time. It can be opened and closed repeatedly.</summary>
public sealed class WebSocketAgent(string servAddr)
{
    public const string NET_HEADER = "H";

    const float FirstPause = 1, LongestPause = 16;

    Connection? socket;
    bool pings = true, isWanted;
    double again;

    /// <summary>Signs in on the connection. It is also called when the server doesn't know the player any more.</summary>
    public Action SocketLoginAction { get; set; } = delegate { };

    /// <summary>Called when the connection was lost, but not when it was closed by <see cref="Close"/>.</summary>
    public Action Lost { get; set; } = delegate { };

    public bool IsOpen => socket is { IsOpen: true };

    bool IsOver => socket is null or { IsOver: true };

    public void Open()
    {
        if (IsOver && servAddr != "") socket = new Connection(ServerAddress.Safe("ws://" + servAddr), pings, OnMessageReceived);
    }

    public void Close()
    {
        isWanted = false;
        socket?.Close();
        socket = null;
    }

    /// <summary>
    /// Opens the connection and signs in. If the connection is lost, it is opened again after at most 16 seconds. Ends with <see cref="Close"/>. Run
    /// it as a routine: <c>Start(Nets.CLAN_CHATTING.StayOpen())</c>
    /// </summary>
    public IEnumerator<Wait> StayOpen()
    {
        isWanted = true;
        for (float pause = FirstPause; isWanted; pause = Math.Min(pause * 2, LongestPause))
        {
            Open();
            yield return Wait.Until(() => IsOpen || IsOver);
            if (IsOpen)
            {
                pause = FirstPause;
                SocketLoginAction();
                yield return Wait.Until(() => IsOver);
                if (isWanted) Lost();
            }
            again = Loop.Current.Clock.RealNow + pause;
            yield return Wait.Until(() => Loop.Current.Clock.RealNow >= again);
        }
    }

    /// <summary>Tries again at once instead of waiting.</summary>
    public void Retry() => again = 0;

    /// <summary>Takes effect when the connection is opened next.</summary>
    [FixedName] public void StartPingThread() => pings = true;

    /// <inheritdoc cref="StartPingThread"/>
    [FixedName] public void EndPingThread() => pings = false;

    public void Send(string header) => Write(new { H = header });

    /// <param name="payload">An object whose members are sent.</param>
    public void Send(string header, object payload) => Write(new { C = payload, H = header });

    void Write(object envelope) => socket?.Send(MessageJson.Write(envelope));

    void OnMessageReceived(string text) => MessageJson.Read<WebSocketHandler>(text)?.handle(SocketLoginAction);
}
