namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that a player of the party is ready for the start, or no longer ready.</summary>
public sealed class ConquestReady : WebSocketMessage<ConquestReady>
{
    public string nickname { get; set; } = "";
    public bool ready { get; set; }

    public static void REQ(bool ready) => Nets.CONQUEST.Send(nameof(ConquestReady), new { ready });
}
