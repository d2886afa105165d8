namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Somebody else leads from now on.</summary>
public sealed class ConquestMandate : WebSocketMessage<ConquestMandate>
{
    public string nickname { get; set; } = "";

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestMandate), new { nickname });
}
