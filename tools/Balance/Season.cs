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

    static readonly GameContent content = GameContent.Find();

    public static IEnumerable<int> Days => accounts.Keys;

    /// <summary>Simulates some matches of the league.</summary>
    /// <param name="stage">Such as "green-14".</param>
    public static async Task<(string Line, IReadOnlyList<Outcome> Outcomes)> Play(string stage, int matches)
    {
        int day = int.Parse(stage.Split('-')[1], CultureInfo.InvariantCulture);
        var (rank, tech, gear) = accounts[day];
        var played = await Play(day, matches, ADay, self: null,
            match => new(stage, match + 1, Fight.Lineups[match % Fight.Lineups.Length], rank, tech, gear, 0));
        string faults = string.Concat(played.SelectMany(match => match.Outcome.Faults).Distinct()
            .Select(fault => "\n        " + fault));
        double won = played.Average(match => IsWon(match.Outcome) ? 1 : 0),
            points = played.Average(match => match.Points);
        return (string.Create(CultureInfo.InvariantCulture,
            $"{stage,-10} won {won:0%} of {matches}, with {points:0} points on average{faults}"),
            [.. played.Select(match => match.Outcome)]);
    }

    /// <summary>
    /// Simulates the matches of an invented player. Returns the points with which his weeks end on average.
    /// </summary>
    public static async Task<double> Play(Bots.Bot bot, int weeks)
    {
        int aDay = Math.Max(1, (int)BotBattleStatistics.CountADay(bot, BotBattleStatistics.Mode.League));
        string lineup = Fight.TextOf(content.Bots.CreateAccount(bot).GetLineup(LineupKind.League));
        var played = await Play(bot.id, weeks * AWeek * aDay, aDay, bot,
            match => new($"{Stages.Green}-1", bot.id * 1000 + match, lineup, bot.rank, bot.tech, Gear: 0, Vanish: 0));
        return played.Chunk(played.Count / weeks).Average(week => week[^1].Points);
    }

    /// <summary>Returns the outcome of each match, and the player's points after it.</summary>
    /// <param name="self">The invented player who plays. He begins with half his usual points; null for
    /// others.</param>
    static async Task<List<(Outcome Outcome, double Points)>> Play(int seed, int matches, int aDay, Bots.Bot? self,
        Func<int, Fight> fightOf)
    {
        var dice = new Random(seed);
        var met = new Queue<Bots.Bot>();
        var played = new List<(Outcome, double)>();
        double points = self?.wp ?? 0;
        using var game = Workers.Begin();
        for (int i = 0; i < matches; i++)
        {
            int today = i / aDay % AWeek;
            if (i % aDay == 0) points = today == 0 ? points / 2 : points + AtHome;
            double Now(Bots.Bot one) => one.wp * (1 + (today + 0.5) / AWeek) / 2;
            Bots.Bot[] near = [.. content.Bots.All.Where(one => one != self && !met.Contains(one))
                .OrderBy(one => Math.Abs(Now(one) - points)).Take(CandidatesAround)];
            var rival = near[dice.Next(near.Length)];
            met.Enqueue(rival);
            if (met.Count > RememberedRivals) met.Dequeue();
            var outcome = await Workers.Play(game, fightOf(i) with
            {
                Foes = Fight.TextOf(content.Bots.CreateAccount(rival).GetLineup(LineupKind.League)),
                Places = string.Join(',', rival.formation),
            });
            points = Math.Max(0, points + LeagueSeason.GetPointChange((int)points, (int)Now(rival), IsWon(outcome)));
            played.Add((outcome, points));
        }
        game.StandardInput.Close();
        return played;
    }

    static bool IsWon(Outcome outcome) => outcome.Result?.IsWon == true;
}
