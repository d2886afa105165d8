/*
 * Sends requests that name a day or a price from just before a deadline and arrive shortly after
 * it. Each test writes the state before the deadline with Change, moves the clock past it with
 * Time.Reach and compares what was paid. Two minutes of delay are still honoured, eleven are not.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>
/// The player takes the reward of a daily mission or pays a price just before midnight, and the request arrives after
/// it, because the line is bad.
/// </summary>
public sealed class LateRequestTests : ServerBed
{
    /// <summary>
    /// Points that the late request's success also brings for the visit; the mission adds one more.
    /// </summary>
    const int BingoPointsOfDay = 5;

    /// <param name="number">Position of the mission. The first one trades balls, the last one isn't completed.</param>
    [TestCase(1, 2, ErrorCode.None, 0, -100, 1)]
    [TestCase(2, 2, ErrorCode.None, 2000, 0, 0)]
    [TestCase(3, 2, ErrorCode.Missing, 0, 0, 0)]
    [TestCase(2, 11, ErrorCode.Missing, 0, 0, 0, TestName = "After too long a delay")]
    [TestCase(1, 24 * 60 + 2, ErrorCode.Missing, 0, 0, 0, TestName = "On the day after the next")]
    public void Late_request_is_about_the_missions_of_its_day(int number, int minutes, ErrorCode refusal, int gold,
        int ball, int ballSuper)
    {
        Player.Ask("Game/TimeUpdate");
        // The returned account is the state before midnight, from which all differences below are
        // taken.
        var evening = Change(account =>
        {
            (account.Today.Missions, account.Today.MissionsPaid) = ([1, 11, 21], [0, 0, 0]);
            (account.Records.DailyWorld, account.Ball) = (5, 250);
        });
        var midnight = evening.Today.End;
        Time.Reach(midnight.AddMinutes(minutes));
        // The same claim is sent twice, and the second is refused in each case, so a late reward
        // can't be taken again.
        Assert.That((TakeReward(midnight), TakeReward(midnight)), Is.EqualTo((refusal, ErrorCode.Missing)));

        var account = ReadAccount();
        // The sum of 0 shows that the reward of the past day isn't marked as paid in the new day's
        // missions.
        Assert.That(
            (account.Gold - evening.Gold, account.Ball - evening.Ball, account.BallSuper - evening.BallSuper,
                account.Today.MissionsPaid.Sum()), Is.EqualTo((gold, ball, ballSuper, 0)));
        Assert.That(account.Events.Bingo.Patches - evening.Events.Bingo.Patches,
            Is.EqualTo(refusal == ErrorCode.None ? BingoPointsOfDay + 1 : 0), "points for the visit and the mission");
        // Names the coming midnight, the end of the new day, so this claim isn't late.
        if (number == 1)
            Assert.That(TakeReward(Time.GetUtcNow().UtcDateTime.Date.AddDays(1)), Is.EqualTo(ErrorCode.None),
                "the new day has its own trade");

        // The request tells its day by the Unix time at which that day ends.
        ErrorCode TakeReward(DateTime end) => Player.Refusal("Game/MissionReward", ("number", number),
            ("sec_std", (end - DateTime.UnixEpoch).TotalSeconds));
    }

    /// <param name="price">Price that the player has seen.</param>
    [TestCase(2, 3500, 3500)]
    [TestCase(2, 5000, 5000)]
    [TestCase(11, 3500, 5000)]
    public void Exploration_costs_what_the_player_has_seen_before_the_treasure_hunt_ended(int minutes, int price,
        int paid)
    {
        const int Siegfried = 2;
        // Searches the 56 days from the account's beginning and takes the end of the earliest
        // treasure hunt.
        var begun = DateOnly.FromDateTime(ReadAccount().Begun);
        var last = Enumerable.Range(0, 56).SelectMany(day => Content.Events.Running(begun, begun.AddDays(day)))
            .First(run => run.Kind == EVENT_KIND.TRESURE_HUNT).Ends;
        Time.Reach(last.ToDateTime(TimeOnly.MinValue, DateTimeKind.Utc).AddMinutes(minutes));
        // C# evaluates the targets from left to right, so AddHero has run before GetHero looks for
        // Siegfried. The gold just covers the full price of 5000.
        Change(account =>
            (account.Gold, account.AddHero(Siegfried, Content).r, account.GetHero(Siegfried).t) = (5000, 30, 30));
        var reply = Player.Ask("Game/HeroExplorationStart", ("hero_id", Siegfried), ("distance", 1), ("c_gold", price));
        Assert.That((int)reply["c_gold"]!, Is.EqualTo(paid));
    }
}
