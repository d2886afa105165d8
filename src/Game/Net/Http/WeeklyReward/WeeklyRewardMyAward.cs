/*
 * On success, hands the weekly and monthly lists to UserData together, separately from the
 * uncollected rewards that WeeklyRewardAwardList stores there.
 */
namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the player's current places in the rankings.</summary>
public sealed class WeeklyRewardMyAward : BackgroundRequest
{
    public RewardData[] weekly_reward_list { get; set; } = [];

    public RewardData[] monthly_reward_list { get; set; } = [];

    public static void Request(Action<WeeklyRewardMyAward>? callback) => Ask(new { }, callback);

    public override void Succeed() =>
        UserData.Instance.InitCurrentWeeklyReward(weekly_reward_list, monthly_reward_list);
}
