namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Searches for a party of a rank. If the reply contains none, the request must be repeated.</summary>
public sealed class ConquestJoin : PartyMessage<ConquestJoin>
{
    public static event Action Refused = delegate { };

    /// <inheritdoc cref="ConquestCreate.c_gold"/>
    public int c_gold { get; set; }

    /// <summary>Average duration of a search in seconds.</summary>
    public int average_time { get; set; }

    public static void REQ(int rank) => Nets.CONQUEST.Send(nameof(ConquestJoin), new { rank });

    /// <summary>The search ends.</summary>
    public override void Failed(ErrorCode error)
    {
        Refused();
        base.Failed(error);
    }

    internal static void ResetStatics() => Refused = delegate { };
}
