namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that deletes the player's account with all its data. The caller must restart the game afterwards.
/// </summary>
public sealed class InitAccount : HttpHandler
{
    public string init_time { get; set; } = "";

    protected override string[] Needed => ["init_time"];

    public static void Request(Action<InitAccount>? callback) => HttpAgent.NEW.Request(callback);
}
