namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Somebody else of the party has fought on the way.</summary>
public sealed class ConquestRecord : WebSocketMessage<ConquestRecord>
{
    public string nickname { get; set; } = "";
    public int place { get; set; }
    public bool won { get; set; }
}
