namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Invites a player to the party.</summary>
public sealed class ConquestInvite : WebSocketMessage<ConquestInvite>
{
    public int rank { get; set; }
    public string sender { get; set; } = "";
    public string receiver { get; set; } = "";

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestInvite), new { nickname });
}
