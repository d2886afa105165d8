using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Simulates twenty minutes of a player who just meets the requirements of a conquest rank. Tells how much gold each
/// battle mode brings: what the server pays, less its prices.
/// </summary>
static class Evening
{
    const int Length = ConquestRanks.Length;

    /// <summary>Seconds from the end of a battle to the next loading screen.</summary>
    const int BetweenBattles = 12;

    /// <summary>Number of defences and of summons a day.</summary>
    const int TriesADay = 5;

    /// <summary>
    /// A mode that pays less than this share of what economy.md says has been forgotten in a change of numbers.
    /// </summary>
    const double LeastShare = 2 / 3.0;

    static readonly GameContent content = GameContent.Find();

    static IReadOnlyList<string> Modes => ["march", "tale", "bridge", "green", "colossals"];

    /// <summary>Gold of each mode by conquest rank, as the table in economy.md gives it.</summary>
    static Dictionary<char, double[]> Promised => (
        from line in File.ReadLines(Path.Combine(FolderFiles.Find("content"), "world", "economy.md"))
        let cells = line.Split('|', StringSplitOptions.TrimEntries)
        where cells.Length == Modes.Count + 4 && cells[1].Length == 1 && Stages.Classes.Contains(cells[1][0])
        select cells).ToDictionary(cells => cells[1][0],
            cells => cells[3..^1].Select(cell => double.Parse(cell, CultureInfo.InvariantCulture)).ToArray());

    /// <summary>
    /// Plays evenings at several conquest ranks, and prints the gold that they bring on average. Returns whether each
    /// mode brings at least <see cref="LeastShare"/> of the gold that economy.md plans for it.
    /// </summary>
    /// <param name="stages">Such as "evening-E".</param>
    /// <param name="seeds">One for each evening at each rank. Together with the rank, it also chooses the
    /// lineup.</param>
    /// <param name="jobs">Number of evenings that are played at the same time.</param>
    public static async Task<bool> Play(IReadOnlyList<string> stages, IEnumerable<int> seeds, int jobs,
        TextWriter output)
    {
        output.WriteLine($"{"stage",-12}{string.Concat(Modes.Select(mode => $"{mode,11}"))}");
        var paid = new double[Modes.Count];
        var said = new double[Modes.Count];
        var promised = Promised;
        using var free = new SemaphoreSlim(jobs);
        var games = new ConcurrentBag<Process>();
        var all =
            stages.Select(stage =>
                Task.WhenAll(seeds.Select(seed => Play(Stages.Classes.IndexOf(stage[^1]), seed, free, games))))
                .ToList();
        foreach (var (stage, evenings) in stages.Zip(all))
        {
            var gold = await evenings;
            double[] average = [.. Modes.Select((_, mode) => gold.Average(evening => evening[mode]))],
                planned = promised[stage[^1]];
            output.WriteLine(
                $"{stage,-12}{string.Concat(average.Select(sum => string.Create(CultureInfo.InvariantCulture, $"{sum,11:0}")))}");
            // Relative to the best mode: otherwise only the highest ranks would count.
            for (int mode = 0; mode < Modes.Count; mode++)
            {
                paid[mode] += average[mode] / planned.Max();
                said[mode] += planned[mode] / planned.Max();
            }
        }
        foreach (var game in games) game.StandardInput.Close(); // The process ends when it has read everything.
        int[] poor = [.. Enumerable.Range(0, Modes.Count).Where(mode => paid[mode] < said[mode] * LeastShare)];
        foreach (int mode in poor)
            output.WriteLine(
                string.Create(CultureInfo.InvariantCulture,
                    $"{Modes[mode]}: pays {paid[mode] / said[mode]:0 %} of what economy.md says"));
        return poor.Length == 0;
    }

    /// <summary>Returns the gold that each mode brings in one evening.</summary>
    /// <param name="games">Processes that have played an evening and can play another.</param>
    static async Task<double[]> Play(int rank, int seed, SemaphoreSlim free, ConcurrentBag<Process> games)
    {
        await free.WaitAsync();
        var game = games.TryTake(out var used) ? used : Workers.Begin();
        var player = new Player(game, rank, Fight.Lineups[(seed + rank) % Fight.Lineups.Length], seed * 100);
        double[] gold = [await player.March(), await player.Tale(), await player.Bridge(), player.Green(),
            await player.Colossals()];
        games.Add(game);
        free.Release();
        return gold;
    }

    sealed class Player(Process game, int rank, string lineup, int seed)
    {
        readonly Progress strength = Progress.ForConquest(rank);
        double passed;

        /// <summary>
        /// Conquest, until the action points are used up. After a defeat the player tries the next place.
        /// </summary>
        public async Task<double> March()
        {
            var wins = new int[content.ConquestRows.Count];
            var feet = ConquestRanks.StartActionPoints;
            var place = 0;
            for (passed = 0; feet > 0 && wins.Sum() < ConquestRanks.WinsForFullReward;)
            {
                bool isWon = (await Fight($"{Stages.March}-{place + 1}-{Stages.Classes[rank]}")).Result?.IsWon == true;
                if (passed > Length) break;
                if (isWon) wins[place]++;
                else feet--;
                if (isWon && wins[place] < content.ConquestRows[place + 1].Wins) continue;
                do place = (place + 1) % wins.Length; while (wins[place] == content.ConquestRows[place + 1].Wins);
            }
            return content.Economy.conquest.gold_by_rank[rank] * wins.Sum() / ConquestRanks.WinsForFullReward
                - BattlePrices.Conquest(rank);
        }

        /// <summary>
        /// The world: the sub-stage or challenge that pays best among those for which the player is strong enough.
        /// </summary>
        public async Task<double> Tale()
        {
            var pay = content.Economy.world;
            var (page, gold) = (from tale in StageDataScript.GET_LIST()
                                from level in Enumerable.Range(0, pay.challenge_gold.Length)
                                where tale.AdvisedFor(level == 0 ? tale.SubStageCount : 1, level).Rank <= strength.Rank
                                select ($"{tale.ID}-{(level == 0 ? tale.SubStageCount : $"c{level}")}",
                                    pay.gold_win[tale.ID - 1] * pay.challenge_gold[level])).MaxBy(one =>
                                    one.Item2);
            double sum = 0;
            for (passed = 0; ;)
            {
                bool isWon = (await Fight(page)).Result?.IsWon == true;
                if (passed > Length) return sum;
                sum += isWon ? gold : gold * pay.gold_loss_share;
            }
        }

        /// <summary>Defence. Where a run begins depends on the best one of the days before.</summary>
        public async Task<double> Bridge()
        {
            var (best, sum) = (0, 0.0);
            for (int run = -TriesADay; run < TriesADay; run++)
            {
                if (run == 0) passed = sum = 0;
                int start = DefenceRounds.StartAfter(best),
                    held = Math.Max(start - 1, (int)(await Fight($"{Stages.Bridge}-{start}")).Reached);
                if (run >= 0 && passed > Length) break;
                for (int round = start; round <= held; round++) sum += DefencePayout.GoldOf(round);
                if (held < Math.Min(start, best)) sum -= BattlePrices.Defence(start, 1, 1);
                best = Math.Max(best, held);
            }
            return sum;
        }

        /// <summary>
        /// The league. This is computed and not played: matches last a minute, and the player wins three of five
        /// (tools/simulate green). He stops when the next match costs more than it brings.
        /// </summary>
        public double Green()
        {
            var pay = content.Economy.league;
            double one = 0.6
                * (pay.win.gold * pay.grade_gold[$"{Stages.Classes[rank]}"] + (pay.box.gold[0] + pay.box.gold[1]) / 2.0)
                + 0.4 * pay.loss.gold;
            return Enumerable.Range(0, Length / (60 + BetweenBattles))
                .Sum(tries => Math.Max(0, one - BattlePrices.League(tries, 1, 1)));
        }

        /// <summary>
        /// Summon. The player fights the strongest monster that his rank allows until it is defeated, then the next
        /// one.
        /// </summary>
        public async Task<double> Colossals()
        {
            var pay = content.Economy.summon;
            double sum = 0;
            passed = 0;
            for (int tries = 0; tries < TriesADay; tries++)
            {
                double gone = (await Fight($"{Stages.Colossal}-{9400 + tries * 10}-{rank + 1}")).Reached;
                if (passed > Length) break;
                sum += gone * pay.gold[rank] - BattlePrices.Summon(rank + 1, tries, 1, 1);
            }
            return sum;
        }

        async Task<Outcome> Fight(string stage)
        {
            var outcome =
                await Workers.Play(game, new(stage, ++seed, lineup, strength.Rank, strength.Tech, strength.Gear, 0));
            passed += outcome.Took + BetweenBattles;
            return outcome;
        }
    }
}
