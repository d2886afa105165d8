using System.Globalization;
using System.Text.RegularExpressions;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Lets all invented players play for a week, and writes into people.json what the rankings can't compute from the
/// strength of their heroes: how well these heroes do in each mode.
/// </summary>
static class Records
{
    const int Days = 7;

    static readonly GameContent content = GameContent.Find();

    /// <param name="options">Each player plays a week with each seed.</param>
    public static async Task Update(Options options)
    {
        string path = Path.Combine(FolderFiles.Find("content"), "world", "people.json"),
            text = await File.ReadAllTextAsync(path);
        using var free = new SemaphoreSlim(options.Jobs);
        foreach (var (name, results) in await Task.WhenAll(content.Bots.All.Select(bot => Measure(bot, options, free))))
        {
            Console.WriteLine($"{name,-16} {results}");
            text = Line(name).Replace(text, results);
        }
        await File.WriteAllTextAsync(path, text);
    }

    static async Task<(string Name, string Results)> Measure(Bots.Bot bot, Options options, SemaphoreSlim free)
    {
        await free.WaitAsync();
        try
        {
            var weeks = new List<(int Round, Dictionary<string, int> Points)>();
            using var game = Workers.Begin();
            foreach (int seed in options.SeedsInOrder)
            {
                using var player = new RankedPlayer(bot, seed, game);
                await player.PlayBefore();
                List<RankedPlayer.Places> places = [];
                for (int day = 0; day < Days; day++) places = await player.PlayDay(day);
                weeks.Add((player.HighestRound,
                    places.DistinctBy(one => one.Ranking).ToDictionary(one => one.Ranking, one => one.OwnPoints)));
            }
            game.StandardInput.Close(); // The process ends when it has read everything.
            return (bot.nickname, Write(bot, weeks));
        }
        finally
        {
            free.Release();
        }
    }

    /// <summary>Returns the part of the player's line that contains his results.</summary>
    static string Write(Bots.Bot bot, List<(int Round, Dictionary<string, int> Points)> weeks)
    {
        // No average: nearly all players stand before the boss of a tenth round, or five rounds after one.
        int round = weeks.Select(week => week.Round).Order().ElementAt(weeks.Count / 2);
        double Median(string ranking) =>
            Rankings.Median(weeks.Select(week => (double)week.Points.GetValueOrDefault(ranking)));
        var reached = from kind in Enum.GetValues<WeeklyRewardKind>()
                      let computed = Days * BotWeeklyPoints.OfDay(content, bot with { defence_round = round }, kind)
                      let played = weeks.Average(week => week.Points.GetValueOrDefault(kind.ToString()))
                      select Share(played, computed);
        return string.Create(CultureInfo.InvariantCulture,
            $"\"defence_round\": {round}, \"defence_best\": {Share(Median("BestDefence"), content.BotPoints.BestOfDefence(round))}, \"match_damage\": {content.BotPoints.DamageOfMatch(bot, (int)Median("BestMatch")):0.0}, \"reached\": [{string.Join(", ", reached)}]");
    }

    static string Share(double part, double whole) =>
        (whole == 0 ? 0 : part / whole).ToString("0.##", CultureInfo.InvariantCulture);

    static Regex Line(string name) =>
        new($"(?<=\"nickname\": \"{Regex.Escape(name)}\".*)\"defence_round\": .*?\\]");
}
