namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Removes a player from the party. If it contains a room, another player was removed or the party has changed in another way.</summary>
public sealed class ConquestExile : LeavingMessage<ConquestExile>
{
    /// <summary>Whether the player was removed.</summary>
    public bool exile { get; set; }

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestExile), new { nickname });

    public override void Succeeded()
    {
        if (info == null && !exile) return;
        if (info == null) Take();
        base.Succeeded();
    }
}
