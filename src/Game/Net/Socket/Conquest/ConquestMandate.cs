namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that makes another player the master of the party.</summary>
public sealed class ConquestMandate : WebSocketMessage<ConquestMandate>
{
    public string nickname { get; set; } = "";

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestMandate), new { nickname });
}
