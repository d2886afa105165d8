namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Sends somebody home. With a room it tells the others of that, or of any other change there.</summary>
public sealed class ConquestExile : LeavingMessage<ConquestExile>
{
    /// <summary>It was oneself.</summary>
    public bool exile { get; set; }

    public static void REQ(string nickname) => Nets.CONQUEST.Send(nameof(ConquestExile), new { nickname });

    public override void Succeeded()
    {
        if (info == null && !exile) return;
        if (info == null) Take();
        base.Succeeded();
    }
}
