namespace Fablemarch.Game.Net.Http;

/// <summary>Whether a reward waits, and who won the last contests.</summary>
public sealed class WeeklyRewardTopUser : HttpHandler
{
    /// <summary>In seconds.</summary>
    const float Interval = 300;

    public bool weekly_reward { get; set; }

    public bool monthly_reward { get; set; }

    public RewardFirstUser[] info { get; set; } = [];

    protected override string[] Needed => ["weekly_reward", "monthly_reward"];

    /// <param name="elapsed">Told instead when it was asked for a moment ago.</param>
    public static void Request(Action<WeeklyRewardTopUser>? callback, Action<float>? elapsed) => Ask(new { t = 1 }, callback, Interval, elapsed);

    public override void Succeed() => UserData.Instance.InitWeeklyReward(weekly_reward, monthly_reward, info);

    /// <summary>Nobody has asked for it aloud: it is asked for again when the square is shown next.</summary>
    public override bool OfferRetry() => true;
}
