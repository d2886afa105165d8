namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message that removes a player from the party. If the received message contains a party, the current player still
/// belongs to it and only its members have changed.
/// </summary>
public sealed class ConquestExile : LeavingMessage<ConquestExile>
{
    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestExile), new { nickname });

    public override void Succeeded()
    {
        if (info == null && !exile) return;
        if (info == null) Take();
        base.Succeeded();
    }
}
