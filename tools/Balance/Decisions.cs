using System.Globalization;

namespace Fablemarch.Balance;

/// <summary>
/// Measures what a player's decisions are worth on each page, at the rank and craft with which he first meets it.
/// </summary>
static class Decisions
{
    /// <summary>Victories in percent from which on no decision can show.</summary>
    const int WonByWatching = 97;

    /// <summary>Percentage points from which on decisions count.</summary>
    const int LeastDifference = 10;

    const int PagesOfTale = 3;

    /// <summary>
    /// Rank and craft by the number of the page, as the first five of ten players had them who played half an hour a
    /// day. They grow from evening to evening: on the first three days, players met the pages up to 7, 11 and 15.
    /// Between two entries, rank and craft grow evenly.
    /// </summary>
    static readonly IReadOnlyList<(int Page, float Rank, float Craft)> growth =
        [(1, 1, 1), (4, 6, 4), (7, 7, 4), (8, 11, 9), (11, 12, 9), (12, 15, 11), (15, 15, 11), (16, 19, 14),
            (26, 28, 21), (32, 32, 25), (36, 38, 31), (45, 41, 36)];

    /// <summary>By tale the kind of heroes on which its boss is hard, as the boss's card says.</summary>
    static readonly Dictionary<int, Unit.RACE> unfit = new()
    {
        [3] = Unit.RACE.HISTORY, [4] = Unit.RACE.MYTHOLOGY, [5] = Unit.RACE.HISTORY, [6] = Unit.RACE.LITERATURE,
    };

    /// <summary>
    /// Kinds of players to compare: random or recommended heroes with a player who only watches, and a careful choice
    /// with one who acts.
    /// </summary>
    static readonly IReadOnlyList<
        (string Name, Func<string, int, IEnumerable<int>> Heroes, string Things, string Endings)> players =
        [("random", Random, "never", "never"), ("advised", Recommended, "never", "never"),
            ("careful", Careful, "kept", "well")];

    static StageUnitScript[] All => [.. RecommendLineupScript.GET_LIST().Select(row => StageUnitScript.GET(row.id)!)];

    public static async Task Report(string[] pages, Options options)
    {
        Boot.Start(new Settings());
        ScriptManager.LoadAllScripts(true);
        var plans = from page in pages from player in players from seed in options.SeedsInOrder
            select Plan(page, player, seed);
        var outcomes = Workers.Play([.. plans], options.Jobs);
        Console.WriteLine(
            $"{"page",-6}{"rank",5}{"craft",6}{"random, watched",17}{"advised, watched",18}{"careful, acts",15}{"decisions",11}");
        int next = 0, counting = 0;
        List<string> watched = [];
        foreach (string page in pages)
        {
            double[] won = new double[players.Count];
            for (int player = 0; player < won.Length; player++, next += options.Seeds)
                won[player] = 100
                    * (await Task.WhenAll(outcomes.Skip(next).Take(options.Seeds))).Average(one =>
                        one.Result?.IsWon == true ? 1 : 0);
            var (rank, craft) = StrengthAt(page);
            double worth = won[2] - won[0];
            if (worth >= LeastDifference) counting++;
            if (won[1] >= WonByWatching) watched.Add(page);
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{page,-6}{rank,5}{craft,6}{won[0],15:0} %{won[1],16:0} %{won[2],13:0} %{worth,11:+0;-0;0}"));
        }
        Console.WriteLine(
            $"\nDecisions are worth {LeastDifference} points or more on {counting} of {pages.Length} pages.");
        Console.WriteLine($"Watching wins {WonByWatching} % or more on {watched.Count}: {string.Join(' ', watched)}");
    }

    static Fight Plan(string page,
        (string Name, Func<string, int, IEnumerable<int>> Heroes, string Things, string Endings) player, int seed)
    {
        var (rank, craft) = StrengthAt(page);
        return new(page, seed,
            Fight.IsFirstTale(page) ? Options.Starters : FirstFives.At(rank, seed, player.Heroes(page, seed)), rank,
            craft, null, 0)
        {
            Things = player.Things, Endings = player.Endings,
        };
    }

    static (int Rank, int Craft) StrengthAt(string page)
    {
        int number = (TaleOf(page) - 1) * PagesOfTale + int.Parse(page.Split('-')[1], CultureInfo.InvariantCulture);
        int next = Math.Max(1, growth.TakeWhile(entry => entry.Page < number).Count());
        var (from, to) = (growth[next - 1], growth[next]);
        float share = (float)(number - from.Page) / (to.Page - from.Page);
        return ((int)MathF.Round(float.Lerp(from.Rank, to.Rank, share)),
            (int)MathF.Round(float.Lerp(from.Craft, to.Craft, share)));
    }

    static int TaleOf(string page) => int.Parse(page.Split('-')[0], CultureInfo.InvariantCulture);

    static int[] Recommended(string page, int seed) =>
        RecommendLineupScript.GET_RECOMMEND_LINEUP(All[seed % All.Length].id, LineupManager.KIND.WORLD)!;

    static IEnumerable<int> Random(string page, int seed) => Draw(new Random(seed), All).Select(hero => hero.id);

    /// <summary>
    /// One or two shields, one healer, at least one striker, a whole chain attack, and nobody on whom the boss is hard.
    /// </summary>
    static IEnumerable<int> Careful(string page, int seed)
    {
        var dice = new Random(seed);
        StageUnitScript[] fit = [.. All.Where(hero =>
            !unfit.TryGetValue(TaleOf(page), out var race) || hero.race != race)];
        for (;;)
        {
            var five = Draw(dice, fit);
            int Count(Unit.FEATURE feature) => five.Count(hero => hero.feature == feature);
            if (Count(Unit.FEATURE.DEFENCE) is 1 or 2 && Count(Unit.FEATURE.RECOVERY) == 1
                && Count(Unit.FEATURE.ATTACK) > 0
                && five.Select(hero => hero.chain_kind).Distinct().Count() == 3)
            {
                return five.Select(hero => hero.id);
            }
        }
    }

    static StageUnitScript[] Draw(Random dice, StageUnitScript[] heroes)
    {
        StageUnitScript[] drawn = [.. heroes];
        dice.Shuffle(drawn);
        return drawn[..LineupManager.MEMBEM_MAX];
    }
}
