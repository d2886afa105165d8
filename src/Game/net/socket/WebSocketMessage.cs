namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Something that one side says unasked. It is named like its class, its members are those of the payload, and it has a line in <see cref="Messages"/>.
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
    /// <summary>It came, perhaps without any payload.</summary>
    public abstract void Succeeded();

    /// <summary>The server has refused what was said: the player is told.</summary>
    public virtual void Failed(ErrorCode error) => PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(error), true, null);
}

/// <summary>One that others wait for: <c>ConquestReady.Came += message => ...</c></summary>
public abstract class WebSocketMessage<T> : WebSocketMessage where T : WebSocketMessage<T>
{
    public static event Action<T> Received = delegate { };

    public override void Succeeded() => Received((T)this);
}
