namespace Fablemarch.Game.Net.WebSocket;

public sealed class ConquestMacroChat : WebSocketMessage<ConquestMacroChat>
{
    public string nickname { get; set; } = "";

    /// <summary>Number of the prepared phrase.</summary>
    public string msg { get; set; } = "";

    public static void REQ(int macro) => Nets.CONQUEST.Send(nameof(ConquestMacroChat), new ChosenPhrase(macro));
}
