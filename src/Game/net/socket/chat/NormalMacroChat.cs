namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A ready-made line: everybody reads it in his own language.</summary>
public sealed class NormalMacroChat : WebSocketMessage<NormalMacroChat>
{
    public string nickname { get; set; } = "";

    /// <summary>The phrase's number.</summary>
    public string msg { get; set; } = "";

    public static void REQ(int macro) => Nets.GAME_CHATTING.Send(nameof(NormalMacroChat), new { msg = macro });
}
