/*
 * Checks the counters behind the events: points for battles that buy letters of words, a present
 * earned by battles of one kind, the numbers of lineups, and the limits of a trade. The tests
 * build plain objects or call static methods, without a server. Most compare several results at
 * once as a tuple, so that one assertion describes a whole state.
 */
namespace Fablemarch.Rules.Tests;

public sealed class EventRulesTests
{
    [Test]
    public void Battles_earn_event_points_and_points_buy_letters_of_words()
    {
        var words = new EventWordCompletionInfo();
        // The sixth battle adds nothing to the mission, whose count stops at 5. This mission and
        // the three summons make 2 points together.
        for (int i = 0; i < 6; i++) words.Add(EventBattleKind.World);
        for (int i = 0; i < 3; i++) words.Add(EventBattleKind.Summon);
        Assert.That(
            (words.Points, words.GetTodayPoint(), words.GetMissionCount(0), words.IsEnableExchange(0),
                words.IsEnableExchange(1)), Is.EqualTo((2, 2, 5, true, false)));
        Assert.That((new EventWordCompletionInfo().HasRipe, words.HasRipe), Is.EqualTo((false, true)),
            "points can buy a letter");
        // There are no points here, so the parcels alone make HasRipe true.
        Assert.That(new EventWordCompletionInfo { Parcels = 7 }.HasRipe, "the first word is complete");
        // A new day clears today's points and missions but keeps the points that are not yet
        // spent.
        words.BeginDay();
        Assert.That((words.Points, words.GetTodayPoint(), words.GetMissionCount(0)), Is.EqualTo((2, 0, 0)));
        words.Points = 20;
        // The exchanges take 14 of the 20 points together, which leaves 6.
        for (int i = 0; i < 14; i++) words.Exchange(2);
        Assert.That(
            (words.Points, words.IsEnableWordReward(0), words.IsEnableWordReward(1), words.IsEnableWordReward(2)),
            Is.EqualTo((6, true, true, false)));
    }

    /// <summary>
    /// Played starts at 1. A battle of the same kind adds 1 and a defence adds its rounds, but the
    /// count stops at 5, where the present is ready: 1 + 7 gives 5. The kind None doesn't even
    /// count for itself.
    /// </summary>
    [TestCase(EventBattleKind.World, EventBattleKind.World, 2)]
    [TestCase(EventBattleKind.World, EventBattleKind.League, 1)]
    [TestCase(EventBattleKind.Defence, EventBattleKind.Defence, 5)]
    [TestCase(EventBattleKind.None, EventBattleKind.None, 1)]
    public void Event_present_counts_only_battles_of_its_kind_and_defence_by_rounds(EventBattleKind named,
        EventBattleKind fought, int count)
    {
        var present = new EventPresent { Kind = (int)named, Played = 1 };
        present.Add(fought, rounds: 7);
        Assert.That((present.Played, present.IsReady()), Is.EqualTo((count, count == 5)));
    }

    [TestCase(1, false, EventBattleKind.World, true)]
    [TestCase(1, false, EventBattleKind.League, false)]
    [TestCase(1, true, EventBattleKind.World, false)]
    [TestCase(0, false, EventBattleKind.None, false)]
    public void Event_present_is_marked_at_its_battles_until_it_is_taken(int kind, bool isTaken, EventBattleKind battle,
        bool isMarked) =>
        Assert.That(new EventPresent { Kind = kind, IsTaken = isTaken }.IsFor(battle), Is.EqualTo(isMarked));

    [Test]
    public void Lineups_of_battles_that_no_event_counts_have_no_number() =>
        Assert.That(Enumerable.Range(0, 6).Select(EventBattleNumbers.OfLineup).Select(EventBattleNumbers.InDay),
            Is.EqualTo(new[] { -1, 0, 1, 2, 3, -1 }));

    /// <summary>
    /// In the last row nothing was bought yet, so it is the points that leave 0 of ware 4.
    /// </summary>
    [TestCase(0, 350, 0, 3)]
    [TestCase(4, 9000, 18, 2)]
    [TestCase(4, 1999, 0, 0)]
    public void Trade_is_limited_by_points_and_by_stock(int ware, int points, int bought, int left) =>
        Assert.That(EventThresholds.Left(ware, points, bought), Is.EqualTo(left));
}
