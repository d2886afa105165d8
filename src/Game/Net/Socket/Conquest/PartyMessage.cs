namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Base class of messages about the conquest party. They can also contain new totals for the player's account.
/// </summary>
public abstract class PartyMessage<T> : WebSocketMessage<T> where T : PartyMessage<T>
{
    /// <summary>Current state of the party; null if the message concerns only the receiving player.</summary>
    public PartyRoomData? info { get; set; }

    public int? t_gold { get; set; }
    public int t_chip { get; set; }
    public int t_ball { get; set; }
    public int t_ball_super { get; set; }

    public override void Succeeded()
    {
        base.Succeeded();
        if (t_gold is { } gold) UserData.Instance.SetResources(gold, t_chip, t_ball, t_ball_super);
    }
}
