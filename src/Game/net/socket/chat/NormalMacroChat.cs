namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A phrase from a list. All players see it in their own language.</summary>
public sealed class NormalMacroChat : WebSocketMessage<NormalMacroChat>
{
    public string nickname { get; set; } = "";

    /// <summary>Number of the phrase.</summary>
    public string msg { get; set; } = "";

    public static void REQ(int macro) => Nets.GAME_CHATTING.Send(nameof(NormalMacroChat), new { msg = macro });
}
