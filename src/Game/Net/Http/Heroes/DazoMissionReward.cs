/*
 * Collects the reward that follows the last one on record: after id 3, it asks for 4.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class DazoMissionReward : HttpHandler
{
    public int r_gold { get; set; }

    public int r_chip { get; set; }

    public static void Request(Action<DazoMissionReward>? callback) =>
        Ask(new { id = UserRecord.Instance.DazoMissionRewardId + 1 }, callback);

    public override void Succeed()
    {
        // Without both amounts, neither the resources nor the recorded progress change.
        if (!HasMembers("r_gold", "r_chip")) return;
        UserData.Instance.IncResouce(RewardPlace.DazoMission, new AddResourceData().AddGold(r_gold).AddChip(r_chip), "",
            true);
        UserRecord.Instance.SetDazoMissionReward();
    }
}
