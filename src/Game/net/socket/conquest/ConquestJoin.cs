namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Looks for a party of that class; without one in the answer, one has to ask again.</summary>
public sealed class ConquestJoin : PartyMessage<ConquestJoin>
{
    public static event Action Refused = delegate { };

    /// <inheritdoc cref="ConquestCreate.c_gold"/>
    public int c_gold { get; set; }

    /// <summary>How long a search takes, in seconds.</summary>
    public int average_time { get; set; }

    public static void REQ(int rank) => Nets.CONQUEST.Send(nameof(ConquestJoin), new { rank });

    /// <summary>Nobody goes on looking.</summary>
    public override void Failed(ErrorCode error)
    {
        Refused();
        base.Failed(error);
    }
}
