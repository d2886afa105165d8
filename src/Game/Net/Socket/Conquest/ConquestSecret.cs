namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that sets whether only members of the same clan can find the party.</summary>
public sealed class ConquestSecret : WebSocketMessage<ConquestSecret>
{
    public bool secret { get; set; }

    public static void REQ(bool secret) => Nets.CONQUEST.Send(nameof(ConquestSecret), new { secret });
}
