namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that another player of the party has finished a fight, with its result.</summary>
public sealed class ConquestRecord : WebSocketMessage<ConquestRecord>
{
    public string nickname { get; set; } = "";
    public int place { get; set; }
    public bool won { get; set; }

    /// <summary>Seconds since the fight; 0 for one that has just ended.</summary>
    public int ago { get; set; }
}
