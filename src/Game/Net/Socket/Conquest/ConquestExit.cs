namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message with which a player leaves the party. If the received message contains a party, another player has left it.
/// </summary>
public sealed class ConquestExit : LeavingMessage<ConquestExit>
{
    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestExit), new { });

    /// <summary>Ends the membership although the server has failed to pay. It pays after the next connection.</summary>
    public override void Failed(ErrorCode error)
    {
        Succeeded();
        base.Failed(error);
    }

    public override void Succeeded()
    {
        if (info == null) Take();
        base.Succeeded();
    }
}
