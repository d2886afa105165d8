namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Invites a player to the party.</summary>
public sealed class ConquestInvite : WebSocketMessage<ConquestInvite>
{
    public int rank { get; set; }
    public string sender { get; set; } = "";
    public string receiver { get; set; } = "";

    /// <summary>Whether the invitation has ended because the party can't take the receiver any more.</summary>
    public bool isOver { get; set; }

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestInvite), new { nickname });
}
