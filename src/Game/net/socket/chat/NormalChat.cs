namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A typed line in the chat. The player's own lines are received, too.</summary>
public sealed class NormalChat : WebSocketMessage<NormalChat>
{
    public string nickname { get; set; } = "";
    public string msg { get; set; } = "";
    public int time { get; set; }

    public static void REQ(string msg) => Nets.GAME_CHATTING.Send(nameof(NormalChat), new { msg });
}
