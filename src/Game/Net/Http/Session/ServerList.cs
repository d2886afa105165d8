namespace Fablemarch.Game.Net.Http;

public sealed class ServerList : HttpHandler
{
    public Server[] list { get; set; } = [];

    public static void Request(Action<ServerList>? callback) => HttpAgent.NEW.RequestAuth(callback);

    public override void Failed() { }

    /// <summary>A server that the player can choose.</summary>
    /// <param name="state">0 closed, 1 quiet, 2 busy, 3 full.</param>
    public sealed record Server(string game_code, string state);
}
