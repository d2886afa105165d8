namespace Fablemarch.Server;

/// <summary>
/// On a class whose public static methods each answer the message of their name, from whoever has opened a line to that circle:
/// <code>[MessageHandlers(ChannelKind.Party, nameof(ConquestLogin))] static class ConquestPartyMessages { public static object? ConquestReady(Call call) =>
/// ...; }</code>
/// What the method returns goes back under the same name; null says nothing. Others are told by <see cref="Lines.Send"/>.
/// </summary>
/// <param name="first">The message that opens a line. Whoever says anything else before it is told to log in.</param>
[AttributeUsage(AttributeTargets.Class)]
sealed class MessageHandlersAttribute(ChannelKind kind, string first) : Attribute
{
    public ChannelKind Channel { get; } = kind;
    public string First { get; } = first;

    /// <summary>A private method that is called when somebody is no longer there: he has left, or his line was cut and he has no other.</summary>
    public string? Last { get; init; }
}
