namespace Fablemarch.Game.Net.Http;

/// <summary>Request that collects the player's reward after enough attendances of the clan's members.</summary>
public sealed class ClanAttendanceReward : HttpHandler
{
    public int r_gold { get; set; }

    public static void Request(Action<ClanAttendanceReward>? callback) => Ask(new { }, callback);

    public override void Succeed() =>
        UserData.Instance.IncResouce(RewardPlace.ClanAttendance, new AddResourceData().AddGold(r_gold), "", true);
}
