namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// WebSocket connection over which the server can send messages at any time. It can be opened and closed repeatedly.
/// </summary>
public sealed class WebSocketAgent(string servAddr)
{
    public const string NET_HEADER = "H";

    // Seconds until the game connects again after a connection was lost. The time doubles with each failure.
    const float FirstPause = 1;
    const float LongestPause = 16; // Longest time between the beginnings of two attempts to connect, in seconds.

    const float UsualDelay = 1; // Longest time until the server usually confirms a message, in seconds.

    readonly UnconfirmedMessages unconfirmed = new();

    Connection? socket;
    bool pings = true, isWanted;
    double again;

    /// <summary>
    /// Whether the server has answered the sign-in message on this connection. Until then, messages that can be sent
    /// again wait.
    /// </summary>
    bool isSignedIn;

    /// <summary>Whether the server confirms messages. Older servers don't.</summary>
    bool isConfirming;

    /// <summary>
    /// Sends the sign-in message on the connection. It is called after opening, and again when the server doesn't know
    /// the player any more.
    /// </summary>
    public Action SocketLoginAction { get; set; } = delegate { };

    /// <summary>Called when the connection was interrupted, but not after a call of <see cref="Close"/>.</summary>
    public Action Lost { get; set; } = delegate { };

    public bool IsOpen => socket is { IsOpen: true };

    /// <summary>
    /// Whether a connection was interrupted before this one, so that the game may have missed something.
    /// </summary>
    public bool WasLost { get; private set; }

    /// <summary>The open connection; null if there is none.</summary>
    internal TextSocket? Socket => IsOpen ? socket!.Socket : null;

    bool IsOver => socket is null or { IsOver: true };

    public void Open()
    {
        if (!IsOver || servAddr == "") return;
        isSignedIn = false;
        socket = new Connection(ServerAddress.ToEncrypted("ws://" + servAddr), pings, OnMessageReceived);
    }

    public void Close()
    {
        isWanted = false;
        socket?.Close();
        socket = null;
    }

    /// <summary>
    /// Coroutine that opens the connection, signs in, and reconnects after at most 16 seconds when the connection is
    /// lost. It ends with <see cref="Close"/>. To start it: <c>Start(Nets.CLAN_CHATTING.StayOpen())</c>
    /// </summary>
    public IEnumerator<Wait> StayOpen()
    {
        isWanted = true;
        for (float pause = FirstPause; isWanted; pause = Math.Min(pause * 2, LongestPause))
        {
            Open();
            // Over a silent line, an attempt takes longer than most pauses. The next one then follows at once.
            double begun = Loop.Current.Clock.RealNow;
            yield return Wait.Until(() => IsOpen || IsOver);
            if (IsOpen)
            {
                pause = FirstPause;
                SocketLoginAction();
                yield return Wait.Until(() => IsOver);
                begun = Loop.Current.Clock.RealNow;
                WasLost = true;
                if (isWanted) Lost();
            }
            again = begun + pause;
            yield return Wait.Until(() => Loop.Current.Clock.RealNow >= again);
        }
    }

    /// <summary>Reconnects immediately, without waiting for the next scheduled attempt.</summary>
    public void Retry() => again = 0;

    /// <summary>
    /// Switches regular ping messages on; EndPingThread switches them off. The change takes effect when the connection
    /// is opened next.
    /// </summary>
    [FixedName] public void StartPingThread() => pings = true;

    /// <inheritdoc cref="StartPingThread"/>
    [FixedName] public void EndPingThread() => pings = false;

    /// <inheritdoc cref="Send(string, object)"/>
    public void Send(string header) => Write(header, null);

    /// <summary>
    /// Sends a message. If the connection is broken, it is sent over the next one, unless that would be too late: see
    /// <see cref="Messages.GetLifetime"/>.
    /// </summary>
    /// <param name="payload">An object whose members are sent.</param>
    public void Send(string header, object payload) => Write(header, payload);

    /// <summary>
    /// Payloads that the server hasn't confirmed yet but will still get, oldest first. While the connection is open,
    /// those of the last second are left out, because they usually are confirmed at once.
    /// </summary>
    public IEnumerable<object?> GetDelayed()
    {
        double latest = Loop.Current.Clock.RealNow - (IsOpen ? UsualDelay : 0);
        return unconfirmed.All.Where(message => message.Time <= latest && !message.IsExpired)
            .Select(static message => message.Payload);
    }

    void Write(string header, object? payload)
    {
        if (Messages.GetLifetime(header) is > 0 and var lifetime)
        {
            var message = unconfirmed.Add(header, payload, lifetime);
            if (!isSignedIn) return;
            socket?.Send(message.Text);
            if (!isConfirming) unconfirmed.Clear();
        }
        else
        {
            int? confirmed = Messages.IsSignIn(header) ? unconfirmed.Confirmed : null;
            socket?.Send(UnconfirmedMessages.Write(header, payload, confirmed));
        }
    }

    void OnMessageReceived(string text)
    {
        if (MessageJson.Read<WebSocketHandler>(text) is not { } received) return;
        received.Sent = unconfirmed.All.FirstOrDefault(message => message.Number == received.N)?.Payload;
        bool isNew = received.N is not { } number || unconfirmed.Confirm(number);
        isConfirming |= received.N != null;
        bool isSignIn = Messages.IsSignIn(received.H);
        if (isNew || isSignIn) received.handle(SocketLoginAction);
        if (isSignIn && !isSignedIn) SendAgain();
    }

    /// <summary>Sends all messages that the server hasn't confirmed.</summary>
    void SendAgain()
    {
        isSignedIn = true;
        unconfirmed.RemoveExpired();
        foreach (var message in unconfirmed.All) socket?.Send(message.Text);
        if (!isConfirming) unconfirmed.Clear();
    }
}
