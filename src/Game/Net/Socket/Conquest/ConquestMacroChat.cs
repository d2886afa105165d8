namespace Fablemarch.Game.Net.WebSocket;

public sealed class ConquestMacroChat : WebSocketMessage<ConquestMacroChat>
{
    public string nickname { get; set; } = "";

    /// <summary>Number of the prepared phrase.</summary>
    public string msg { get; set; } = "";

    /// <summary>
    /// Time at which it was said, in seconds since 1970 by the server's clock; 0 if an older server doesn't tell it.
    /// </summary>
    public double time { get; set; }

    public static void REQ(int macro) => Nets.CONQUEST.Send(nameof(ConquestMacroChat), new ChosenPhrase(macro));
}
