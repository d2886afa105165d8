namespace Fablemarch.Balance.Tests;

public sealed class PeopleTests
{
    /// <summary>
    /// If this fails after a change of battles, measure how they end now (tools/simulate people), and adjust BotPoints.
    /// </summary>
    /// <param name="spread">How far the average of all battles may be off. Against a colossal, luck decides much.</param>
    [TestCase(People.Tales, 0.15)]
    [TestCase(People.Bridge, 0.2)]
    [TestCase(People.Colossals, 0.35)]
    public async Task Invented_players_reach_the_points_that_rankings_give_them(string mode, double spread)
    {
        string[] players = [People.Names[3], People.Names[5], People.Names[7]];
        var shares = await Task.WhenAll(players.Select(name =>
            People.Measure(name, mode, Enumerable.Range(1, 5), jobs: 1)));
        Assert.That(shares.Average(one => one.Share), Is.EqualTo(1).Within(spread));
    }
}
