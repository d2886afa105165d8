using System.Globalization;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Plays league matches in a row. After each match the next opponent is chosen by the player's new points, so that he
/// has the points he would have in the game.
/// </summary>
static class Season
{
    const int ADay = 5, AWeek = 7, CandidatesAround = 10, RememberedRivals = 3;

    /// <summary>Points a day from matches in which others attack the player.</summary>
    const double AtHome = 7.5;

    /// <summary>
    /// Strength of somebody who plays half an hour a day, by the number of days. From content/world/economy.md.
    /// </summary>
    static readonly Dictionary<int, (int Rank, int Tech, int Gear)> accounts =
        new() { [7] = (30, 23, 3), [14] = (40, 32, 4), [30] = (50, 48, 4) };

    public static IEnumerable<int> Days => accounts.Keys;

    /// <summary>Simulates some matches of the league.</summary>
    /// <param name="stage">Such as "green-14".</param>
    public static async Task<(string Line, IReadOnlyList<Outcome> Outcomes)> Play(string stage, int matches)
    {
        int day = int.Parse(stage.Split('-')[1], CultureInfo.InvariantCulture), won = 0;
        var (rank, tech, gear) = accounts[day];
        var bots = GameContent.Find().Bots;
        var dice = new Random(day);
        var met = new Queue<Bots.Bot>();
        var outcomes = new List<Outcome>();
        double points = 0, sum = 0;
        using var game = Workers.Begin();
        for (int i = 0; i < matches; i++)
        {
            int today = i / ADay % AWeek;
            if (i % ADay == 0) points = today == 0 ? points / 2 : points + AtHome;
            double Now(Bots.Bot one) => one.wp * (1 + (today + 0.5) / AWeek) / 2;
            Bots.Bot[] near = [.. bots.All.Where(one => !met.Contains(one)).OrderBy(one => Math.Abs(Now(one) - points))
                .Take(CandidatesAround)];
            var rival = near[dice.Next(near.Length)];
            met.Enqueue(rival);
            if (met.Count > RememberedRivals) met.Dequeue();
            string foes = string.Join(',',
                bots.Of(rival).Lineup(LineupKind.League)
                    .Select(hero =>
                        FormattableString.Invariant(
                            $"{hero.id},0,0,{hero.r},{hero.t},{hero.s},{hero.i},{hero.m0},{hero.m1},{hero.m2},{hero.m3},{hero.m4}")));
            var fight = new Fight(stage, i + 1, Fight.Lineups[i % Fight.Lineups.Length], rank, tech, gear, 0, foes,
                string.Join(',', rival.formation));
            var outcome = await Workers.Play(game, fight);
            outcomes.Add(outcome);
            bool isWon = outcome.Result?.IsWon == true;
            if (isWon) won++;
            points = Math.Max(0, points + Server.LeagueSeason.GetPointChange((int)points, (int)Now(rival), isWon));
            sum += points;
        }
        game.StandardInput.Close();
        string faults =
            string.Concat(outcomes.SelectMany(one => one.Faults).Distinct().Select(fault => "\n        " + fault));
        return (string.Create(CultureInfo.InvariantCulture,
            $"{stage,-10} won {(double)won / matches:0%} of {matches}, with {sum / matches:0} points on average{faults}"), outcomes);
    }
}
