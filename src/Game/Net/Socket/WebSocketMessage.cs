namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// A message over a WebSocket, which either side can send at any time. Its class has the name of the message and the
/// members of its payload. Each class needs an entry in <see cref="Messages"/>.
/// <code>
/// public sealed class ConquestReady : WebSocketMessage&lt;ConquestReady&gt;
/// {
///     public string nickname { get; set; } = "";
///     public bool ready { get; set; }
///
///     public static void REQ(bool ready) => Nets.CONQUEST.Send(nameof(ConquestReady), new { ready });
/// }
/// </code>
/// </summary>
public abstract class WebSocketMessage
{
    /// <summary>
    /// In <see cref="Failed"/>, the payload that the server has refused. Null if an older server doesn't tell which.
    /// </summary>
    protected internal object? Sent { get; internal set; }

    /// <summary>
    /// Called when the message was received. It may have come without a payload; the members then have their default
    /// values.
    /// </summary>
    public abstract void Succeeded();

    /// <summary>
    /// Called when the server has refused a message of this kind. The base method shows the reason to the player.
    /// </summary>
    /// <param name="error">See <see cref="WebSocketHandler.E"/>.</param>
    public virtual void Failed(ErrorCode error) => PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(error), true, null);
}

/// <summary>
/// Base class of messages with an event for listeners: <c>ConquestReady.Received += message => ...</c>
/// </summary>
public abstract class WebSocketMessage<T> : WebSocketMessage where T : WebSocketMessage<T>
{
    public static event Action<T> Received
    {
        add => MessageHandlers.Add(typeof(T), value);
        remove => MessageHandlers.Remove(typeof(T), value);
    }

    public override void Succeeded() => (MessageHandlers.Get(typeof(T)) as Action<T>)?.Invoke((T)this);
}

/// <summary>Registry of the functions that handle received messages, by the class of the message.</summary>
static class MessageHandlers
{
    static Dictionary<Type, Delegate?> all = [];

    public static Delegate? Get(Type message) => all.GetValueOrDefault(message);

    public static void Add(Type message, Delegate handler) => all[message] = Delegate.Combine(Get(message), handler);

    public static void Remove(Type message, Delegate handler) => all[message] = Delegate.Remove(Get(message), handler);

    internal static void ResetStatics() => all = [];
}
