namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Somebody leaves. Whom it is about hears what he gets.</summary>
public abstract class LeavingMessage<T> : PartyMessage<T> where T : LeavingMessage<T>
{
    public int r_gold { get; set; }

    /// <summary>The fights for which one is paid; none when there was no march yet.</summary>
    public int? won { get; set; }

    // How many marches count by now; none when the server does not say.
    public int? t_q { get; set; }
    public int t_q_w { get; set; }
    public int t_q_m { get; set; }
    public int t_q_h { get; set; }
    public int t_q_r { get; set; }

    /// <summary>One's money back, or one's share.</summary>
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
