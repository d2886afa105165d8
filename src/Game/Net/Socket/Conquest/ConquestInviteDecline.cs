namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that declines an invitation to a party. Its members receive it, too.</summary>
public sealed class ConquestInviteDecline : WebSocketMessage<ConquestInviteDecline>
{
    /// <summary>The player who has declined.</summary>
    public string nickname { get; set; } = "";

    /// <param name="nickname">The player who has sent the invitation.</param>
    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestInviteDecline), new { nickname });
}
