namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Signs in to the conquest server. If the player is in a conquest, the reply contains the progress.</summary>
public sealed class ConquestLogin : WebSocketMessage<ConquestLogin>
{
    /// <summary>Action points, or null if there is no conquest.</summary>
    public int? feet { get; set; }

    /// <summary>The player's victories at each place.</summary>
    public int[] wins { get; set; } = [];

    /// <summary>State of the boss at each place, as this game has reported it.</summary>
    public int[][] left { get; set; } = [];

    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestLogin), new { nickname = UserData.Instance.Nickname });
}
