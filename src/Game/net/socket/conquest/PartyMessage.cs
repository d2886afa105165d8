namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A message that can also contain the new totals of the account.</summary>
public abstract class PartyMessage<T> : WebSocketMessage<T> where T : PartyMessage<T>
{
    /// <summary>The party. Null if the message concerns the player alone.</summary>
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
