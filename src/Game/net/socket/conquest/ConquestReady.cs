namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Somebody has tied his boots, or has to do it again.</summary>
public sealed class ConquestReady : WebSocketMessage<ConquestReady>
{
    public string nickname { get; set; } = "";
    public bool ready { get; set; }

    public static void REQ(bool ready) => Nets.CONQUEST.Send(nameof(ConquestReady), new { ready });
}
