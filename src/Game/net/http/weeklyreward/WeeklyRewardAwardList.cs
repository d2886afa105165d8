namespace Fablemarch.Game.Net.Http;

/// <summary>The player's uncollected rewards, and the places for which they are given.</summary>
public sealed class WeeklyRewardAwardList : HttpHandler
{
    public RewardData[] weekly_reward_list { get; set; } = [];

    public RewardData[] monthly_reward_list { get; set; } = [];

    public int weekly_reward_gold { get; set; }

    public int weekly_reward_chip { get; set; }

    public int monthly_reward_gold { get; set; }

    public int monthly_reward_chip { get; set; }

    public static void Request(Action<WeeklyRewardAwardList>? callback) => Ask(new { }, callback);

    public override void Succeed() =>
        UserData.Instance.InitWeeklyRewardDataList(weekly_reward_list, monthly_reward_list, weekly_reward_gold, weekly_reward_chip, monthly_reward_gold,
            monthly_reward_chip);

    /// <summary>A failure is ignored: the request is repeated when the main view is shown next.</summary>
    public override bool OfferRetry() => true;
}
