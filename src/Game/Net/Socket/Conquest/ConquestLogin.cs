namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message that signs in to the conquest server. If the player takes part in a running conquest, the reply contains its
/// progress.
/// </summary>
public sealed class ConquestLogin : WebSocketMessage<ConquestLogin>
{
    /// <summary>Action points that the player has left; null if no conquest is running.</summary>
    public int? feet { get; set; }

    /// <summary>Number of the player's victories in each stage of the conquest map.</summary>
    public int[] wins { get; set; } = [];

    /// <summary>
    /// For each stage of the conquest map: its progress (for a single boss the damage done to it), then the remaining
    /// health of a super monster's core and parts. An entry is empty if the player's game has not reported anything for
    /// the stage.
    /// </summary>
    public int[][] left { get; set; } = [];

    public static void REQ() =>
        Nets.CONQUEST.Send(nameof(ConquestLogin), new { nickname = UserData.Instance.Nickname });
}
