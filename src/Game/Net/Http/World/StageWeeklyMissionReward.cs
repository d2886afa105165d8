using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request that collects the reward of a completed weekly mission on the world map.</summary>
public sealed class StageWeeklyMissionReward : HttpHandler
{
    public int mission_id { get; set; }

    public int r_gold { get; set; }

    public int r_chip { get; set; }

    protected override string[] Needed => ["mission_id"];

    /// <param name="npc">The character who gave the mission, from 1 to 6.</param>
    public static void Request(int npc, Action<StageWeeklyMissionReward>? callback) => Ask(new { npc }, callback);

    public override void Succeed()
    {
        UserRecord.Instance.UpdateWorldMissionReward(mission_id);
        UserData.Instance.IncResouce(RewardPlace.StageWeekMission,
            new AddResourceData().AddGold(r_gold).AddChip(r_chip), mission_id.ToString(CultureInfo.InvariantCulture),
            true);
    }
}
