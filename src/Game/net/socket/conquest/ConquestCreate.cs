namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Lights a fire of one's own.</summary>
public sealed class ConquestCreate : PartyMessage<ConquestCreate>
{
    /// <summary>What it has cost.</summary>
    public int c_gold { get; set; }

    public static void REQ(int rank, bool secret) => Nets.CONQUEST.Send(nameof(ConquestCreate), new { rank, secret });
}
