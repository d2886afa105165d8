namespace Fablemarch.Server;

/// <summary>
/// On a static method that answers a part of somebody else's reply, so that each subject tells its own:
/// <code>[ExtendsReply("Login")] static object Pass(Call call) => new { s_p = ... };</code>
/// It is asked after the reply itself, and what it names holds.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
sealed class ExtendsReplyAttribute(string request) : Attribute
{
    public string Request { get; } = request;
}
