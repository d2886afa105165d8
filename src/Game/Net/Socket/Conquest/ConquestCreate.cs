namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that creates a party of players for a conquest.</summary>
public sealed class ConquestCreate : PartyMessage<ConquestCreate>
{
    /// <summary>Price that the player has paid for the party, in gold.</summary>
    public int c_gold { get; set; }

    public static void REQ(int rank, bool secret) => Nets.CONQUEST.Send(nameof(ConquestCreate), new { rank, secret });
}
