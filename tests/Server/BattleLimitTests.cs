/*
 * Checks which battle results FindImpossibility accepts, for which it returns null, and the rules
 * for points and health behind them. The table of limits builds its results from a number: 0 stays
 * on the limit, 1 goes one step past it. The remaining tests call BattleLimits, LeagueSeason and
 * the game content directly.
 */
using static Fablemarch.Server.CurrentBattle;

namespace Fablemarch.Server.Tests;

/// <summary>Which battle results the server believes.</summary>
public sealed class BattleLimitTests
{
    /// <summary>
    /// Copies made by `with` differ from this possible result in the named values, so a refusal
    /// comes from those. Its two fallen enemies allow 2 × 2 = 4 kills.
    /// </summary>
    static readonly FinishedBattle stage =
        new(new() { Mode = Kind.World }, End.Won) { Seconds = 20, FallenEnemies = [1, 2] };

    /// <summary>Each result is possible at its exact limit, and impossible one beyond it.</summary>
    static readonly (string Limit, Func<int, FinishedBattle> Result)[] limits =
    [
        ("two kills for each enemy", over => stage with { Kills = 4 + over }),
        ("200 enemies", over => stage with { FallenEnemies = new int[200 + over] }),
        ("five heroes left", over => stage with { Survivors = 5 + over }),
        ("damage of 5 times the health, and 5 % a second",
            over => stage with { EnemyHealth = 100, Damage = 600 + over }),
        ("400 s for any battle", over => stage with { Seconds = 400 + over }),
        ("8 s for a stage", over => stage with { Seconds = 8 - over }),
        ("1 s for a match", over => new(new() { Mode = Kind.League }, End.Won) { Seconds = 1 - over }),
        ("4 s for the first round", over => Rounds(1, 1) with { Seconds = 4 - over }),
        ("6 s for the 24th round", over => Rounds(21, 24) with { Seconds = 6 - over }),
        ("a second for 60,000 health of a monster",
            over =>
                new(new() { Mode = Kind.Summon }, End.Lost) { Shortest = BattleLimits.ShortestSummon(120_000),
                    Seconds = 2 - over }),
    ];

    [Test]
    public void Result_is_refused_only_beyond_its_limit()
    {
        // Names of limits that fail in either direction are collected, so one failure message
        // lists them all.
        Assert.That(
            limits.Where(one => one.Result(0).FindImpossibility() != null || one.Result(1).FindImpossibility() == null)
                .Select(one => one.Limit), Is.Empty);
        Assert.That((stage with { End = End.Lost, Seconds = 0 }).FindImpossibility(), Is.Null, "a defeat can be short");
        // Round 12 alone takes 5 s and rounds 1 to 11 add 44 s, so a run from round 1 takes 49 s.
        Assert.That(new[] { stage, Rounds(1, 12), Rounds(12, 12) }.Select(one => one.ShortestSince),
            Is.EqualTo(new[] { 12, 11 * 4 + 5, 5 }), "a run takes the time of all its rounds");
    }

    [Test]
    public void Points_of_a_defence_are_limited_by_the_enemies_of_ten_rounds()
    {
        var island = GameContent.Find().WarIsland;
        double Most(int first, int round) => BattleLimits.DefencePoints(island, first, round);
        double Round(int round) => island.HealthOf(round) + 10_000;
        // Points add up within a block of ten rounds and start again at round 11, whatever the
        // first round was: a run from 6 to 8 counts three rounds, one from 6 to 12 counts rounds
        // 11 and 12.
        Assert.That(new[] { Most(1, 1), Most(1, 10) - Most(1, 9), Most(1, 11), Most(6, 8), Most(6, 12) },
            Is.EqualTo(new[] { Round(1), Round(10), Round(11), Round(6) + Round(7) + Round(8), Round(11) + Round(12) })
                .Within(0.1));
    }

    [Test]
    public void Enemies_have_more_health_at_each_challenge_level()
    {
        var content = GameContent.Find();
        var stage = content.Stages[1];
        double[] health = [content.HealthOf(stage, stage.Pages),
            .. Enumerable.Range(1, 9).Select(level => content.HealthOf(stage, stage.PageAt(level)))];
        // Ordered accepts equal neighbours; Unique demands a real rise at every level.
        Assert.That(health, Is.Ordered.Ascending.And.Unique);
    }

    /// <summary>
    /// A victory over an equal gives 10 points, over a rival 20 points ahead 11, over one 20 behind
    /// 9. The last case loses 5 of 5 points and ends at 0.
    /// </summary>
    [TestCase(100, 100, true, 10)]
    [TestCase(100, 120, true, 11)]
    [TestCase(100, 900, true, 20)]
    [TestCase(100, 80, true, 9)]
    [TestCase(900, 100, true, 5)]
    [TestCase(900, 100, false, -8)]
    [TestCase(5, 100, false, -5)]
    public void League_points_depend_on_the_points_of_both_players(int own, int rival, bool isWon, int change) =>
        Assert.That(LeagueSeason.GetPointChange(own, rival, isWon), Is.EqualTo(change));

    /// <summary>A Defence run from its first round to the one that was won last.</summary>
    static FinishedBattle Rounds(int first, int last) =>
        new(new() { Mode = Kind.Defence, FirstRound = first, Round = last }, End.Won);
}
