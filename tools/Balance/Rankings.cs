using System.Collections.Concurrent;
using System.Globalization;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Lets players with the heroes and habits of invented players play for a week, and compares the places of both in all
/// rankings.
/// </summary>
static class Rankings
{
    /// <summary>Highest difference between the places of two equal players.</summary>
    public const int Near = 10;

    const int AWeek = 7;

    static readonly GameContent content = GameContent.Find();

    /// <summary>Prints each player's median difference, and the share of evenings on which it was small.</summary>
    public static async Task Report(string[] names, Options options)
    {
        var evenings = await Play(names, options.SeedsInOrder, AWeek, options.Jobs);
        Console.WriteLine($"{"",-16}{"first",6}{"last",6}{"all",6}{"luck",6}  {string.Join(' ', names)}");
        foreach (var ranking in evenings.GroupBy(one => one.Places.Ranking))
        {
            var players = from name in names
                          let apart = ranking.Where(one => one.Name == name).Select(one => one.Apart).ToList()
                          select apart.Count == 0 ? $"{"-",4}" : string.Create(CultureInfo.InvariantCulture,
                              $"{Median(apart),4:+0;-0;0}");
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{ranking.Key,-16}{CountNear(ranking.Where(one => one.Day < 2)),6:0%}{CountNear(ranking.Where(one => one.Day >= AWeek - 2)),6:0%}{CountNear(ranking),6:0%}{Luck(ranking),6:0}  {string.Join(' ', players)}"));
        }
    }

    /// <summary>Plays the beginning of a week.</summary>
    /// <param name="names">Nicknames of invented players.</param>
    /// <param name="seeds">One for each player who is compared with each of them.</param>
    /// <param name="jobs">Number of players who play at the same time.</param>
    public static async Task<List<Evening>> Play(IEnumerable<string> names, IEnumerable<int> seeds, int days, int jobs)
    {
        var waiting = new ConcurrentQueue<(Bots.Bot Bot, int Seed)>(
            from name in names from seed in seeds
            select (content.Bots.All.First(bot => bot.nickname == name), seed));
        var played = await Task.WhenAll(Enumerable.Range(0, jobs).Select(_ => Task.Run(() => Play(waiting, days))));
        return [.. played.SelectMany(evenings => evenings)];
    }

    static async Task<List<Evening>> Play(ConcurrentQueue<(Bots.Bot Bot, int Seed)> waiting, int days)
    {
        var evenings = new List<Evening>();
        using var game = Workers.Begin();
        while (waiting.TryDequeue(out var next))
        {
            using var player = new RankedPlayer(next.Bot, next.Seed, game);
            await player.PlayBefore();
            for (int day = 0; day < days; day++)
                evenings.AddRange((await player.PlayDay(day)).Select(places =>
                    new Evening(next.Bot.nickname, next.Seed, day, places)));
        }
        game.StandardInput.Close(); // The process ends when it has read everything.
        return evenings;
    }

    static double CountNear(IEnumerable<Evening> evenings) =>
        evenings.Select(one => Math.Abs(one.Apart) <= Near ? 1.0 : 0).DefaultIfEmpty(double.NaN).Average();

    /// <summary>Returns how many places two players are apart who differ only in their luck.</summary>
    static double Luck(IEnumerable<Evening> ranking) => Median(
        from evening in ranking.GroupBy(one => (one.Name, one.Day))
        let places = evening.GroupBy(one => one.Seed).Select(one => one.Average(player => player.Places.Own)).ToList()
        from i in Enumerable.Range(1, places.Count - 1)
        select Math.Abs(places[i] - places[i - 1]));

    public static double Median(IEnumerable<double> numbers)
    {
        double[] sorted = [.. numbers.Order()];
        return sorted.Length == 0 ? double.NaN : (sorted[(sorted.Length - 1) / 2] + sorted[sorted.Length / 2]) / 2;
    }

    /// <summary>Places in a ranking at the end of a day.</summary>
    /// <param name="Name">Nickname of the invented player.</param>
    public sealed record Evening(string Name, int Seed, int Day, RankedPlayer.Places Places)
    {
        /// <summary>By how many places the player is worse than the invented one.</summary>
        public double Apart => Places.Own - Places.Other;
    }
}
