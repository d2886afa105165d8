using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request that collects the reward of a completed daily mission.</summary>
public sealed class MissionReward : HttpHandler
{
    /// <summary>Position of the mission in the list of daily missions, from 1.</summary>
    public int number { get; set; }

    public int r_gold { get; set; }

    public int r_ball_super { get; set; }

    protected override string[] Needed => ["number"];

    public static void Request(int index, Action<MissionReward>? callback) =>
        HttpAgent.NEW_THROTTLED<MissionReward>(1,
            agent =>
                agent.Request(new() { ["number"] = (index + 1).ToString(CultureInfo.InvariantCulture) }, callback));

    public override void Succeed()
    {
        int index = number - 1;
        UserData.Instance.IncResouce(RewardPlace.Mission,
            new AddResourceData().AddGold(r_gold).AddBallSuper(r_ball_super),
            $"{UserRecord.Instance.GetMission(index)?.ID}", true);
        UserRecord.Instance.completeMission(index);
    }
}
