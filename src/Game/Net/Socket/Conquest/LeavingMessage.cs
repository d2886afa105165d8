using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Base class of messages that a player leaves the party. The leaving player's own game also receives his reward.
/// </summary>
public abstract class LeavingMessage<T> : PartyMessage<T> where T : LeavingMessage<T>
{
    public int r_gold { get; set; }

    /// <summary>Whether the leader has removed the current player from the party.</summary>
    public bool exile { get; set; }

    /// <summary>Number of victories for which the player gets a reward; null if he gets the price back.</summary>
    public int? won { get; set; }

    // The player's total number of conquests. Null if the server doesn't send totals.
    public int? t_q { get; set; }
    public int t_q_w { get; set; }
    public int t_q_m { get; set; }
    public int t_q_h { get; set; }
    public int t_q_r { get; set; }

    /// <summary>
    /// Adds the received gold to the account and updates the total battle counts. The gold is the reward, or the
    /// refunded price of the party.
    /// </summary>
    protected void Take()
    {
        UserData.Instance.IncResouce(RewardPlace.None, new AddResourceData().AddGold(r_gold), "", true);
        if (t_q == null) return;
        SetTotals();
        // The reply to an earlier request may still bring the old numbers.
        HttpTransport.Instance.WhenAnswered(SetTotals);
    }

    void SetTotals()
    {
        var record = UserRecord.Instance;
        record.TotalConquest = t_q!.Value;
        record.TotalConquestWin = t_q_w;
        record.TotalConquestMission = t_q_m;
        record.TotalConquestHidden = t_q_h;
        record.TotalConquestRank = t_q_r;
    }
}
