namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Opens the talk of a party. Whoever was on a march hears how far he had come.</summary>
public sealed class ConquestLogin : WebSocketMessage<ConquestLogin>
{
    /// <summary>How many lost fights one's heroes still walk away from; none when there is no march.</summary>
    public int? feet { get; set; }

    /// <summary>One's victories at each place, from the first.</summary>
    public int[] wins { get; set; } = [];

    /// <summary>As one's own game has told of the masters there.</summary>
    public int[][] left { get; set; } = [];

    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestLogin), new { nickname = UserData.Instance.Nickname });
}
