namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that accepts an invitation to a party.</summary>
public sealed class ConquestInviteJoin : PartyMessage<ConquestInviteJoin>
{
    /// <inheritdoc cref="ConquestCreate.c_gold"/>
    public int c_gold { get; set; }

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestInviteJoin), new { nickname });
}
