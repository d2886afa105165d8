namespace Fablemarch.Server;

/// <summary>
/// Marks a class whose public static methods each handle the message of their name on a channel: <code>[MessageHandlers(ChannelKind.Party,
/// nameof(ConquestLogin))] static class ConquestPartyMessages { public static object? ConquestReady(RequestContext context) => ...; }</code> What the
/// method returns is sent back under the same name; null sends nothing. To send messages to other players, call <see cref="Lines.Send"/>.
/// </summary>
/// <param name="first">The message that joins the channel. Until then the player is asked to log in.</param>
[AttributeUsage(AttributeTargets.Class)]
sealed class MessageHandlersAttribute(ChannelKind kind, string first) : Attribute
{
    public ChannelKind Channel { get; } = kind;
    public string First { get; } = first;

    /// <summary>Name of a private method that is called when a player has no connection to the channel any more.</summary>
    public string? Last { get; init; }
}
