using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>
/// Finds the rank at which the first five heroes of a player win half of their battles on a page while he only watches,
/// and checks the rank that the map shows.
/// </summary>
static class EvenOdds
{
    const int HighestRank = 64;

    /// <summary>Plays battles and prints a line for each page. With new seeds each time, the last column is an
    /// independent check of the rank that is shown.</summary>
    public static async Task Report(string[] pages, Options options)
    {
        int[] shown = [.. pages.Select(ShownRank)];
        int[] low = new int[pages.Length];
        int[] high = [.. pages.Select(_ => HighestRank)];
        int first = options.First;
        while (high[0] - low[0] > 1)
        {
            int[] middle = [.. low.Zip(high, (from, to) => (from + to) / 2)];
            double[] won = await Play(pages, middle, first, options);
            for (int i = 0; i < pages.Length; i++) (won[i] < 0.5 ? low : high)[i] = middle[i];
            first += options.Seeds;
        }
        double[] atShown = await Play(pages, shown, first, options);
        Console.WriteLine($"{"page",-6}{"shown",6}{"even",6}{"won at the rank shown",23}");
        foreach (var (i, page) in pages.Index())
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{page,-6}{shown[i],6}{high[i],6}{atShown[i],23:0%}"));
        foreach (var tale in pages.Zip(atShown).GroupBy(pair => pair.First.Split('-')[0]))
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"tale {tale.Key,-13}{tale.Average(pair => pair.Second),23:0%}"));
    }

    /// <summary>Returns the share of battles won on each page by heroes of the rank at the same index.</summary>
    static async Task<double[]> Play(string[] pages, int[] ranks, int first, Options options)
    {
        var fights = from plan in pages.Zip(ranks)
                     from seed in Enumerable.Range(first, options.Seeds)
                     select new Fight(plan.First, seed, FirstFives.At(plan.Second, seed), plan.Second, null, null, 0);
        var outcomes = await Task.WhenAll(Workers.Play([.. fights], options.Jobs));
        return [.. outcomes.Chunk(options.Seeds).Select(page =>
            page.Average(one => one.Result?.IsWon == true ? 1 : 0))];
    }

    static int ShownRank(string page)
    {
        string[] place = page.Split('-');
        return StageDataScript.GET(int.Parse(place[0], CultureInfo.InvariantCulture))!
            .NeededFor(int.Parse(place[1], CultureInfo.InvariantCulture)).Rank;
    }
}
