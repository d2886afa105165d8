namespace Fablemarch.Game.Net.Http;

/// <summary>Request that collects the player's reward for the completed mission of his clan.</summary>
public sealed class ClanMissionReward : HttpHandler
{
    public int r_ball_super { get; set; }

    public static void Request(Action<ClanMissionReward>? callback) => Ask(new { }, callback);

    public override void Succeed() =>
        UserData.Instance.IncResouce(RewardPlace.ClanMission, new AddResourceData().AddBallSuper(r_ball_super),
            $"{ClanData.Instance.MissionId}", true);
}
