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

    /// <summary>
    /// End of the day whose missions the game shows, in Unix seconds. Over a bad line, the request may arrive after it,
    /// when the server has other missions.
    /// </summary>
    static string DayEnd =>
        (UserData.Instance.StandardTime - DateTime.UnixEpoch).TotalSeconds.ToString(CultureInfo.InvariantCulture);

    public static void Request(int index, Action<MissionReward>? callback)
    {
        var fields = new OrderedDictionary<string, string>
        {
            ["number"] = (index + 1).ToString(CultureInfo.InvariantCulture),
            ["sec_std"] = DayEnd,
        };
        HttpAgent.NEW_THROTTLED<MissionReward>(1, agent => agent.Request(fields, callback));
    }

    public override void Succeed()
    {
        int index = number - 1;
        UserData.Instance.IncResouce(RewardPlace.Mission,
            new AddResourceData().AddGold(r_gold).AddBallSuper(r_ball_super),
            $"{UserRecord.Instance.GetMission(index)?.ID}", true);
        // The game may have received the missions of the next day meanwhile.
        if (Sent["sec_std"] == DayEnd) UserRecord.Instance.completeMission(index);
    }
}
