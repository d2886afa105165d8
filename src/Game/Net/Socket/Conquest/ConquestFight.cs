namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that reports a finished fight in a conquest, with its battle log.</summary>
public sealed class ConquestFight : WebSocketMessage<ConquestFight>
{
    /// <summary>
    /// Raised when the server hasn't counted the fight. The argument is None if the server has failed, and otherwise
    /// the reason why it has refused the fight.
    /// </summary>
    public static event Action<ErrorCode> Refused = delegate { };

    /// <summary>Action points that the player has left.</summary>
    public int feet { get; set; }

    public int[] wins { get; set; } = [];

    /// <inheritdoc cref="ConquestLogin.logs"/>
    public string[] logs { get; set; } = [];

    /// <summary>Reports a finished fight.</summary>
    /// <param name="result">The compressed log.</param>
    /// <param name="left">State of the boss after the fight. The server keeps it for players who sign in again.</param>
    /// <param name="at">End of the fight, in seconds since the start of the conquest.</param>
    public static void REQ(int place, string result, string left, int at) =>
        Nets.CONQUEST.Send(nameof(ConquestFight), new { place, result, left, at });

    public override void Failed(ErrorCode error)
    {
        Refused(error);
        if (error != ErrorCode.None) base.Failed(error);
    }

    internal static void ResetStatics() => Refused = delegate { };
}
