namespace Fablemarch.Server;

/// <summary>Requests that the game sends before the player has signed in.</summary>
static class GreetingRequests
{
    /// <summary>Reports that the game was started for the first time on a device.</summary>
    public static object New(RequestContext context) => new { };
}
