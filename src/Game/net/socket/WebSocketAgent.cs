namespace Fablemarch.Game.Net.WebSocket;

/// <summary>One connection that stays open, so that the server can speak first. It may be opened and closed many times.</summary>
public sealed class WebSocketAgent(string servAddr)
{
    public const string NET_HEADER = "H";

    const float FirstPause = 1, LongestPause = 16;

    Connection? socket;
    bool pings = true, isWanted;
    double again;

    /// <summary>Logs in, also when the server has forgotten who this is.</summary>
    public Action SocketLoginAction { get; set; } = delegate { };

    /// <summary>The other side has closed it, or is away.</summary>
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

    /// <summary>Opens it, logs in, and does so again whenever it is lost, within half a minute, until it is closed.
    /// Its owner runs it: <c>Start(Nets.CLAN_CHATTING.StayOpen())</c></summary>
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

    /// <summary>Waits no longer with the next try.</summary>
    public void Retry() => again = 0;

    /// <summary>Counts from the next opening on.</summary>
    [FixedName] public void StartPingThread() => pings = true;

    /// <inheritdoc cref="StartPingThread"/>
    [FixedName] public void EndPingThread() => pings = false;

    public void Send(string header) => Write(new { H = header });

    /// <param name="payload">Its members travel under their names.</param>
    public void Send(string header, object payload) => Write(new { C = payload, H = header });

    void Write(object envelope) => socket?.Send(MessageJson.Write(envelope));

    void OnMessageReceived(string text) => MessageJson.Read<WebSocketHandler>(text)?.handle(SocketLoginAction);
}
