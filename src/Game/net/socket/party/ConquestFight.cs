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
    public static void REQ(int place, string result) => Nets.CONQUEST.Send(nameof(ConquestFight), new { place, result });

    public override void Failed(string error)
    {
        Refused();
        base.Failed(error);
    }
}
