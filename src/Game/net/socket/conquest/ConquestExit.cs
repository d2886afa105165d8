namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Leaves the party. With a room it was somebody else.</summary>
public sealed class ConquestExit : LeavingMessage<ConquestExit>
{
    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestExit), new { });

    public override void Succeeded()
    {
        if (info == null) Take();
        base.Succeeded();
    }
}
