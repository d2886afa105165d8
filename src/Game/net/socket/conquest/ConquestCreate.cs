namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Creates a party.</summary>
public sealed class ConquestCreate : PartyMessage<ConquestCreate>
{
    /// <summary>The price in gold.</summary>
    public int c_gold { get; set; }

    public static void REQ(int rank, bool secret) => Nets.CONQUEST.Send(nameof(ConquestCreate), new { rank, secret });
}
