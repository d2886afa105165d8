namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request for the player's uncollected rewards from rankings, with the places for which he gets them.
/// </summary>
public sealed class WeeklyRewardAwardList : BackgroundRequest
{
    public RewardData[] weekly_reward_list { get; set; } = [];

    public RewardData[] monthly_reward_list { get; set; } = [];

    public int weekly_reward_gold { get; set; }

    public int weekly_reward_chip { get; set; }

    public int monthly_reward_gold { get; set; }

    public int monthly_reward_chip { get; set; }

    public static void Request(Action<WeeklyRewardAwardList>? callback) => Ask(new { }, callback);

    public override void Succeed() =>
        UserData.Instance.InitWeeklyRewardDataList(weekly_reward_list, monthly_reward_list, weekly_reward_gold,
            weekly_reward_chip, monthly_reward_gold, monthly_reward_chip);

    /// <summary>Ignores a failure, because the request is repeated when the main view is shown next.</summary>
    public override bool MayGetLost => true;
}
