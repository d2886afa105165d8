namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A player calls the others to a place on the map.</summary>
public sealed class ConquestSignal : WebSocketMessage<ConquestSignal>
{
    public string nickname { get; set; } = "";
    public int place { get; set; }

    /// <summary>1 to come along, 2 for help.</summary>
    public int signal { get; set; }

    public static void REQ(int place, int signal) => Nets.CONQUEST.Send(nameof(ConquestSignal), new { place, signal });
}
