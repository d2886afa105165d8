namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests that collect the player's rewards for his places in rankings.</summary>
public abstract class RewardRecvHandler : HttpHandler
{
    public int r_gold { get; set; }

    public int r_chip { get; set; }

    protected override string[] Needed => ["r_gold", "r_chip"];

    protected abstract bool IsWeekly { get; }

    public override void Succeed()
    {
        UserData.Instance.IncResouce(IsWeekly ? RewardPlace.WeeklyReward : RewardPlace.MonthlyReward,
            new AddResourceData().AddGold(r_gold).AddChip(r_chip), "", true);
        UserData.Instance.UpdateGetReward(IsWeekly);
    }
}
