namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A fight on a march together is over. Only the player's own game knows of it.</summary>
public sealed class ConquestFight : WebSocketMessage<ConquestFight>
{
    public static void REQ(bool won, int beaten, int fallen) => Nets.CONQUEST.Send(nameof(ConquestFight), new { won, beaten, fallen });
}
