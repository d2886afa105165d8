namespace Fablemarch.Server;

/// <summary>
/// The handler of a WebSocket message. What it returns is sent back under the name of the message; null sends nothing.
/// To send messages to other players, call <see cref="ClientConnections.Send"/>.
/// </summary>
/// <param name="IsFirst">Whether the message joins the channel. Before that, the game is asked to log in.</param>
/// <param name="HasLog">Whether the message contains the log of a battle.</param>
sealed record MessageRoute(ChannelKind Channel, Func<RequestContext, object?> Answer, bool IsFirst = false,
    bool HasLog = false);
