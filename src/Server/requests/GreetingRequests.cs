namespace Fablemarch.Server;

/// <summary>What a game says before anybody has signed in.</summary>
[RequestHandlers("")]
static class GreetingRequests
{
    /// <summary>Somebody has opened the game for the first time.</summary>
    public static object New(RequestContext context) => new { };
}
