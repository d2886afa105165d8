namespace Fablemarch.Game.Net.Http;

/// <summary>Deletes the account with all its data. The caller must restart the game.</summary>
public sealed class InitAccount : HttpHandler
{
    public string init_time { get; set; } = "";

    protected override string[] Needed => ["init_time"];

    public static void Request(Action<InitAccount>? callback) => HttpAgent.NEW.Request(callback);
}
