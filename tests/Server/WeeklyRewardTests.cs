using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>The weekly and monthly rankings. The tests move the clock forward.</summary>
public sealed class WeeklyRewardTests : AccountBed
{
    const int Tales = 3;

    [Test]
    public async Task Week_and_month_end_once_and_a_reward_expires_with_the_next_period()
    {
        Time.Reach(new(2026, 6, 28, 12, 0, 0)); // A Sunday. The month ends on the following Tuesday.
        Score(500_000);
        Assert.That(Waits(), Is.EqualTo((false, false)));
        Time.Reach(new(2026, 6, 29, 0, 59, 0));
        Assert.That(Waits(), Is.EqualTo((false, false)), "the week isn't over");
        Time.Reach(new(2026, 6, 29, 1, 0, 1));
        Assert.That(Waits(), Is.EqualTo((true, false)));
        var list = Player.Ask("Game/WeeklyRewardAwardList");
        Assert.That((int)list["weekly_reward_gold"]!, Is.EqualTo(WeeklyRewardPayout.Of(World.WeeklyRewards[Tales].Gold, 1, isMonth: false)));
        Time.Reach(new(2026, 7, 1, 1, 0, 1));
        Assert.That(Waits(), Is.EqualTo((true, true)));
        int gold = Known().Gold;
        Assert.That(((int)Player.Ask("Game/MonthlyRewardRecv")["r_gold"]!, Player.Error("Game/MonthlyRewardRecv")),
            Is.EqualTo((WeeklyRewardPayout.Of(World.WeeklyRewards[Tales].Gold, 1, isMonth: true), "14")));
        Assert.That(Known().Gold, Is.GreaterThan(gold));
        Time.Reach(new(2026, 7, 6, 1, 0, 1));
        Assert.That(Waits(), Is.EqualTo((false, false)), "the next week had no points, and the old reward has expired");

        string table = Table();
        int port = Server.Address.Port;
        Player.Dispose();
        await Server.DisposeAsync();
        await Serve(port);
        Player.Begin("Sindbad");
        Assert.That(Table(), Is.EqualTo(table), "the ranking stays after a restart");
    }

    /// <summary>Sets the points of the week and of the month.</summary>
    void Score(int points) => Change(account =>
    {
        foreach (bool isMonth in (ReadOnlySpan<bool>)[false, true])
            account.Points[RankingPeriod.At(Time.GetUtcNow().UtcDateTime, isMonth).TableOf(WeeklyRewardKind.StagePoints)] = points;
        (account.WeeklyRewards.Week, account.WeeklyRewards.Month) =
            (RankingPeriod.At(Time.GetUtcNow().UtcDateTime, false).Number, RankingPeriod.At(Time.GetUtcNow().UtcDateTime, true).Number);
    });

    (bool Week, bool Month) Waits()
    {
        var reply = Player.Ask("Game/WeeklyRewardTopUser", ("t", 1));
        return ((bool)reply["weekly_reward"]!, (bool)reply["monthly_reward"]!);
    }

    string Table() => Player.Ask("Game/WeeklyRewardInfo", ("id", Tales))["list"]!.ToJsonString();
}
