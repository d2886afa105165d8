namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A player is ready for the start, or isn't any more.</summary>
public sealed class ConquestReady : WebSocketMessage<ConquestReady>
{
    public string nickname { get; set; } = "";
    public bool ready { get; set; }

    public static void REQ(bool ready) => Nets.CONQUEST.Send(nameof(ConquestReady), new { ready });
}
