namespace Fablemarch.Server;

/// <summary>
/// On a class whose public static methods each answer the request of their name, below that part of the address:
/// <code>[RequestHandlers("Game")] static class HeroRequests { public static object HeroUpgrade(Call call) => ...; }</code>
/// Those of no family lie at the root. What the method returns is the reply. What it changes in <see cref="RequestContext.Account"/> is kept, unless it throws.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class RequestHandlersAttribute(string family) : Attribute
{
    public string Family { get; } = family;

    /// <summary>Whose additions its replies get; none for each method's own.</summary>
    public string? Replies { get; init; }
}
