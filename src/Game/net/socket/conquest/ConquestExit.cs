namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Leaves the party. If it contains a room, another player has left.</summary>
public sealed class ConquestExit : LeavingMessage<ConquestExit>
{
    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestExit), new { });

    public override void Succeeded()
    {
        if (info == null) Take();
        base.Succeeded();
    }
}
