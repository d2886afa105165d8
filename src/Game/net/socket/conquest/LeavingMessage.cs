namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A player leaves the party. That player's own game also gets the reward.</summary>
public abstract class LeavingMessage<T> : PartyMessage<T> where T : LeavingMessage<T>
{
    public int r_gold { get; set; }

    /// <summary>Number of victories that are paid. Null if the conquest hasn't started.</summary>
    public int? won { get; set; }

    // The player's total number of conquests. Null if the server doesn't send totals.
    public int? t_q { get; set; }
    public int t_q_w { get; set; }
    public int t_q_m { get; set; }
    public int t_q_h { get; set; }
    public int t_q_r { get; set; }

    /// <summary>Adds the gold, which is the price of the party or the reward, and updates the totals.</summary>
    protected void Take()
    {
        UserData.Instance.IncResouce(RewardPlace.None, new AddResourceData().AddGold(r_gold), "", true);
        if (t_q is not { } marches) return;
        var record = UserRecord.Instance;
        record.TotalConquest = marches;
        record.TotalConquestWin = t_q_w;
        record.TotalConquestMission = t_q_m;
        record.TotalConquestHidden = t_q_h;
        record.TotalConquestRank = t_q_r;
    }
}
