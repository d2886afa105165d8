namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Tells of a fight on a march together by its log, right after it.</summary>
public sealed class ConquestFight : WebSocketMessage<ConquestFight>
{
    /// <summary>The server takes it for none.</summary>
    public static event Action Refused = delegate { };

    /// <inheritdoc cref="ConquestLogin.feet"/>
    public int feet { get; set; }

    public int[] wins { get; set; } = [];

    /// <param name="result">The log, compressed.</param>
    /// <param name="left">How its master has come out of it: the server keeps that for whoever comes back.</param>
    public static void REQ(int place, string result, string left) => Nets.CONQUEST.Send(nameof(ConquestFight), new { place, result, left });

    public override void Failed(ErrorCode error)
    {
        Refused();
        base.Failed(error);
    }
}
