namespace Fablemarch.Server;

/// <summary>
/// Marks a method that adds members to the reply of another handler: <code>[ExtendsReply("Login")] static object Pass(RequestContext context) => new
/// { s_p = ... };</code> It runs after the handler, and its members replace those of the same name.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
sealed class ExtendsReplyAttribute(string request) : Attribute
{
    public string Request { get; } = request;
}
