namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message with which a player leaves the party. If the received message contains a party, another player has left it.
/// </summary>
public sealed class ConquestExit : LeavingMessage<ConquestExit>
{
    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestExit), new { });

    public override void Succeeded()
    {
        if (info == null) Take();
        base.Succeeded();
    }
}
