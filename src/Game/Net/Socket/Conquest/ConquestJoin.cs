namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message that searches for a party with a free place, for a conquest of the given rank (difficulty). If the reply
/// contains no party, the game must send it again.
/// </summary>
public sealed class ConquestJoin : PartyMessage<ConquestJoin>
{
    public static event Action Refused = delegate { };

    /// <inheritdoc cref="ConquestCreate.c_gold"/>
    public int c_gold { get; set; }

    /// <summary>Average duration of such a search, in seconds.</summary>
    public int average_time { get; set; }

    public static void REQ(int rank) => Nets.CONQUEST.Send(nameof(ConquestJoin), new { rank });

    /// <summary>Ends the search, because the server has refused it.</summary>
    public override void Failed(ErrorCode error)
    {
        Refused();
        base.Failed(error);
    }

    internal static void ResetStatics() => Refused = delegate { };
}
