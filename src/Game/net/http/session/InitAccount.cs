namespace Fablemarch.Game.Net.Http;

/// <summary>The account goes, and with it everything. Whoever asks for it begins the game anew.</summary>
public sealed class InitAccount : HttpHandler
{
    public string init_time { get; set; } = "";

    protected override string[] Needed => ["init_time"];

    public static void Request(Action<InitAccount>? callback) => HttpAgent.NEW.Request(callback);
}
