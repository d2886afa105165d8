using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>
/// Finds the rank at which the first five heroes of a player win half of their battles on a page while he only watches,
/// and checks the rank that the map shows.
/// </summary>
static class EvenOdds
{
    /// <summary>
    /// Ranks at which each page is played, relative to the one that the map shows. That one is the second.
    /// </summary>
    static readonly int[] steps = [-3, 0, 3];

    /// <summary>
    /// Plays battles and prints a line for each page. If the even rank is further than three from the one that is
    /// shown, it is an estimate: correct the one that is shown, and measure again.
    /// </summary>
    public static async Task Report(string[] pages, Options options)
    {
        var fights = from page in pages
            from step in steps
            let rank = Math.Max(1, ShownRank(page) + step)
            from seed in options.SeedsInOrder
            select new Fight(page, seed, FirstFives.At(rank, seed), rank, null, null, 0);
        Fight[] plans = [.. fights];
        var outcomes = Workers.Play(plans, options.Jobs);
        Console.WriteLine($"{"page",-8}{"shown",6}{"even",6}{"won 3 below",13}{"at the rank shown",19}{"3 above",9}");
        double[] atShown = new double[pages.Length];
        int next = 0;
        foreach (var (i, page) in pages.Index())
        {
            var won = new (int Rank, double Share)[steps.Length];
            for (int step = 0; step < won.Length; step++, next += options.Seeds)
            {
                var battles = await Task.WhenAll(outcomes.Skip(next).Take(options.Seeds));
                won[step] = (plans[next].Rank!.Value, battles.Average(one => one.Result?.IsWon == true ? 1 : 0));
            }
            atShown[i] = won[1].Share;
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{page,-8}{ShownRank(page),6}{EvenRank(won),6:0.0}{won[0].Share,13:0%}{won[1].Share,19:0%}{won[2].Share,9:0%}"));
        }
        foreach (var tale in pages.Zip(atShown).GroupBy(pair => pair.First.Split('-')[0]))
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"tale {tale.Key,-28}{tale.Average(pair => pair.Second),19:0%}"));
    }

    /// <summary>
    /// Returns the rank of even odds. The logarithm of the odds grows evenly with the rank, so it lies on a line
    /// through the measured ones.
    /// </summary>
    static double EvenRank((int Rank, double Share)[] won)
    {
        // Shares of 0 and 1 are avoided, because their odds would be 0 and infinite.
        double[] odds = [.. won.Select(one => Math.Log((one.Share + 0.01) / (1.01 - one.Share)))];
        double middle = won.Average(one => one.Rank);
        double slope = won.Zip(odds, (one, odd) => (one.Rank - middle) * odd).Sum()
            / won.Sum(one => (one.Rank - middle) * (one.Rank - middle));
        return middle - odds.Average() / slope;
    }

    static int ShownRank(string page)
    {
        string[] place = page.Split('-');
        return StageDataScript.GET(int.Parse(place[0], CultureInfo.InvariantCulture))!
            .NeededFor(int.Parse(place[1], CultureInfo.InvariantCulture)).Rank;
    }
}
