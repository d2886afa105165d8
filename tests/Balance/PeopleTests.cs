namespace Fablemarch.Balance.Tests;

/// <summary>
/// If these tests fail after a change of battles or points, measure how battles end now: tools/simulate records, or
/// people for the constants of BotPoints. content/world/numbers.md tells how.
/// </summary>
public sealed class PeopleTests
{
    /// <param name="spread">How far the average of all battles may be off.
    /// Against a colossal, luck decides much.</param>
    [TestCase(People.Tales, 0.15)]
    [TestCase(People.Bridge, 0.2)]
    [TestCase(People.Colossals, 0.35)]
    public async Task Invented_players_reach_the_points_that_rankings_give_them(string mode, double spread)
    {
        string[] players = [People.Names[3], People.Names[5], People.Names[7]];
        var shares = await Task.WhenAll(players.Select(name =>
            People.Measure(name, mode, Enumerable.Range(1, 5), jobs: 1)));
        Assert.That(shares.Average(), Is.EqualTo(1).Within(spread));
    }

    /// <summary>
    /// Players of different strength, on the first days of a week. Who seldom plays would have no points by then.
    /// None of them seldom destroys a part of a super monster, because then a single one means many places.
    /// </summary>
    [Test]
    public async Task Equal_players_have_equal_places()
    {
        string[] players = [People.Names[1], People.Names[4], People.Names[6]];
        var evenings = await Rankings.Play(players, seeds: [1, 2], days: 3, jobs: players.Length);
        var apart = evenings.GroupBy(one => one.Places.Ranking)
            .ToDictionary(ranking => ranking.Key, ranking => Rankings.Median(ranking.Select(one => one.Apart)));
        Assert.That(apart.Values, Is.All.InRange(-Rankings.Near, Rankings.Near),
            string.Join(", ", apart.Select(one => $"{one.Key} {one.Value}")));
    }
}
