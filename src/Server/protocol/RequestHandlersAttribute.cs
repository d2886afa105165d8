namespace Fablemarch.Server;

/// <summary>
/// Marks a class whose public static methods each handle the request of their name, below a part of the address: <code>[RequestHandlers("Game")]
/// static class HeroRequests { public static object HeroUpgrade(RequestContext context) => ...; }</code> An empty part stands for the root. What the
/// method returns is the reply. What it changes in <see cref="RequestContext.Account"/> is saved, unless it throws.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class RequestHandlersAttribute(string family) : Attribute
{
    public string Family { get; } = family;

    /// <summary>
    /// Name of the request whose <see cref="ExtendsReplyAttribute"/> methods extend the replies of this class. Null for each method's own name.
    /// </summary>
    public string? Replies { get; init; }
}
