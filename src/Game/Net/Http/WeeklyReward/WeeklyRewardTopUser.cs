namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the winners of last week's rankings, and whether the player has uncollected rewards.</summary>
public sealed class WeeklyRewardTopUser : BackgroundRequest
{
    /// <summary>Minimum number of seconds between two requests. The game sends none sooner.</summary>
    const float RequestInterval = 300;

    public bool weekly_reward { get; set; }

    public bool monthly_reward { get; set; }

    public RewardFirstUser[] info { get; set; } = [];

    protected override string[] Needed => ["weekly_reward", "monthly_reward"];

    /// <param name="elapsed">Called instead of the callback if the last request was less than
    /// <see cref="RequestInterval"/> seconds ago.</param>
    public static void Request(Action<WeeklyRewardTopUser>? callback, Action<float>? elapsed) =>
        Ask(new { t = 1 }, callback, RequestInterval, elapsed);

    public override void Succeed() => UserData.Instance.InitWeeklyReward(weekly_reward, monthly_reward, info);

    /// <summary>Ignores a failure, because the request is repeated when the main view is shown next.</summary>
    public override bool MayGetLost => true;
}
