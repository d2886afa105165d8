/*
 * Follows the whole first day by clicks, notes each change of row for the test output, and then
 * checks on the server's account the heroes, the match, the highest r and that no step is due.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class FirstDayTests : DayBed
{
    [Test]
    public async Task A_first_day_leads_through_a_match_and_a_march_to_the_square()
    {
        await Begin();
        var rows = new List<int>();
        Follow(() =>
        {
            if (rows.Count == 0 || rows[^1] != Row) rows.Add(Row);
            return IsOver;
        }, "the end of the day");
        TestContext.Out.WriteLine($"{string.Join(' ', rows)} after {Loop.Clock.Now:0} s");
        var known = Known();
        Assert.That((known.Heroes.Count, known.Records.t_l, known.Records.t_w, known.Heroes.Max(hero => hero.r), known.DueStep), Is.EqualTo((5, 1, 1, 2, 0)));
    }
}
