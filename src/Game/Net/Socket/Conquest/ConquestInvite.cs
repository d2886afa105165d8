namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that invites another player to the party.</summary>
public sealed class ConquestInvite : WebSocketMessage<ConquestInvite>
{
    public int rank { get; set; }
    public string sender { get; set; } = "";
    public string receiver { get; set; } = "";

    /// <summary>Seconds until it ends; null for an invitation that has just been sent.</summary>
    public float? left { get; set; }

    /// <summary>Whether the invitation is no longer valid, because the party can't take another player.</summary>
    public bool isOver { get; set; }

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestInvite), new Guest(nickname));

    /// <summary>The player whom the message invites.</summary>
    public sealed record Guest(string nickname);
}
