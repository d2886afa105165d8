namespace Fablemarch.Server;

/// <summary>
/// On a class whose public static methods each answer the message of their name, from whoever has opened a line to that circle:
/// <code>[Hears(Circle.Party, nameof(ConquestLogin))] static class Parties { public static object? ConquestReady(Call call) => ...; }</code>
/// What the method returns goes back under the same name; null says nothing. Others are told by <see cref="Lines.Tell"/>.
/// </summary>
/// <param name="first">The message that opens a line. Whoever says anything else before it is told to log in.</param>
[AttributeUsage(AttributeTargets.Class)]
sealed class HearsAttribute(Circle circle, string first) : Attribute
{
    public Circle Circle { get; } = circle;
    public string First { get; } = first;

    /// <summary>A private method that is called when somebody is no longer there: he has left, or his line was cut and he has no other.</summary>
    public string? Last { get; init; }
}
