namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Accepts an invitation to a party.</summary>
public sealed class ConquestInviteJoin : PartyMessage<ConquestInviteJoin>
{
    /// <inheritdoc cref="ConquestCreate.c_gold"/>
    public int c_gold { get; set; }

    /// <summary>Declines an invitation, so that the party doesn't wait.</summary>
    public static void Decline(string nickname) => Nets.CONQUEST.Send("ConquestInviteDecline", new { nickname });

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestInviteJoin), new { nickname });
}
