using System.Globalization;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Plays the shortest battles that are possible in each mode: the strongest heroes against the weakest enemies, and the
/// reverse. The server must believe all their results, see <see cref="BattleLimits"/>.
/// </summary>
static class Limits
{
    const int HighestLevel = 99, BestGear = 6;

    const int Tales = 15, Pages = 3, Challenges = 9;

    const int Candidates = 10; // Number of invented players from which opponents of the stones are taken.

    static readonly GameContent content = GameContent.Find();

    static readonly int[] heroes = [.. content.Heroes.Keys.Order()];

    /// <summary>
    /// Creates the battle for a seed in each mode. The second parameter tells whether the player is the strong one.
    /// </summary>
    static readonly IReadOnlyList<(string Mode, Func<int, bool, Fight> Create)> modes =
    [
        ("tales", (seed, isStrong) => Create(isStrong ? PageOf(seed) : ChallengeOf(seed), seed, isStrong)),
        (Stages.Green, (seed, isStrong) => Create($"{Stages.Green}-1", seed, isStrong) with
        {
            Foes = isStrong ? Beginners(seed, count: PlayerLimits.LineupSize) : Champions(seed),
        }),
        (Stages.Garden, (seed, isStrong) => Create(Stages.Garden, seed, isStrong) with
        {
            Foes = isStrong ? Beginners(seed, count: 1) : Champions(seed),
        }),
        (Stages.Stones, (seed, isStrong) =>
        {
            int rank = isStrong ? TombstoneOpponents.LowestRank : TombstoneOpponents.HighestRank;
            var rival = content.Bots.All.OrderBy(bot => Math.Abs(bot.rank - rank)).ElementAt(seed % Candidates);
            return Create($"{Stages.Stones}-{seed % (Tales - 2) + 1}-{(isStrong ? 0 : 9)}", seed, isStrong) with
            {
                Foes = Fight.TextOf(TombstoneOpponents.CreateLineup(content.Bots, rival, rank)),
                Places = string.Join(',', rival.formation),
            };
        }),
        (Stages.Bridge, (seed, isStrong) =>
        {
            int first = DefenceRounds.StartAfter(isStrong ? 0 : DefenceRounds.LastRound);
            return Create($"{Stages.Bridge}-{first}", seed, isStrong);
        }),
        (Stages.Colossal, (seed, isStrong) =>
        {
            var monsters = content.WarIsland.SuperMonsters;
            var (id, monster) = monsters.OrderBy(pair => pair.Key).ElementAt(seed % monsters.Count);
            return Create($"{Stages.Colossal}-{id}-{(isStrong ? 1 : SummonRanks.HighestRank)}", seed, isStrong) with
            {
                // A colossal keeps its wounds until the next battle.
                Health = isStrong ? string.Join(',', monster.Health(1).Select(_ => 1)) : "",
            };
        }),
        (Stages.March, (seed, isStrong) =>
        {
            int place = content.ConquestRows.Keys.Order().ElementAt(seed % content.ConquestRows.Count);
            return Create($"{Stages.March}-{place}-{(isStrong ? 'E' : 'S')}", seed, isStrong);
        }),
    ];

    /// <summary>Prints the shortest battles of each mode.</summary>
    /// <returns>Whether the server would believe all results.</returns>
    public static async Task<bool> Report(Options options)
    {
        bool isBelieved = true;
        Console.WriteLine($"{"",-10}{"heroes",-11}{"results",8}{"won",6}{"soonest",9}{"shortest victory",18}{"refused",9}");
        foreach (var (mode, create) in modes)
            foreach (bool isStrong in (bool[])[true, false])
            {
                // The strongest heroes win nearly all rounds of a defence, each of which has a result of its own.
                int battles = isStrong && mode == Stages.Bridge ? Math.Max(1, options.Seeds / 50) : options.Seeds;
                var outcomes = await Task.WhenAll(Workers.Play(
                    [.. options.SeedsInOrder.Take(battles).Select(seed => create(seed, isStrong))], options.Jobs));
                ReportedResult[] results = [.. outcomes.SelectMany(one => one.Reports)];
                string[] refusals = [.. results.Select(one => one.Impossibility).OfType<string>()];
                isBelieved &= refusals.Length == 0;
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                    $"{mode,-10}{(isStrong ? "strongest" : "weakest"),-11}{results.Length,8}{results.Average(one => one.IsWon ? 1 : 0),6:0%}{results.Min(one => one.Seconds),9:0.0}{results.Where(one => one.IsWon).Min(one => (int?)one.LogSeconds),18}{refusals.Length,9}"));
                foreach (string why in refusals.Distinct().Take(5)) Console.WriteLine($"        {why}");
            }
        return isBelieved;
    }

    static Fight Create(string stage, int seed, bool isStrong)
    {
        if (isStrong)
        {
            int[] five = [.. heroes];
            new Random(seed).Shuffle(five);
            return new(stage, seed, string.Join(',', five.Take(PlayerLimits.LineupSize)), HighestLevel, HighestLevel,
                BestGear, Vanish: 0) { Endings = "once" };
        }
        // Only matches of the league need five heroes.
        string lineup = stage.StartsWith(Stages.Green, StringComparison.Ordinal)
            ? Fight.Lineups[seed % Fight.Lineups.Length]
            : $"{heroes[seed % heroes.Length]}";
        return new(stage, seed, lineup, Rank: 1, Tech: 1, Gear: 0, Vanish: 0);
    }

    /// <summary>Heroes with whom a player has done nothing yet.</summary>
    static string Beginners(int seed, int count) =>
        Fight.TextOf(Enumerable.Range(seed, count).Select(i => heroes[i % heroes.Length])
            .Select(id => new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item }));

    static string Champions(int seed) =>
        Fight.TextOf(TombstoneOpponents.CreateLineup(content.Bots,
            content.Bots.All.OrderByDescending(bot => bot.rank).ElementAt(seed % Candidates), HighestLevel));

    static string PageOf(int seed) => $"{seed / Pages % Tales + 1}-{seed % Pages + 1}";

    static string ChallengeOf(int seed) => $"{seed / Challenges % Tales + 1}-c{seed % Challenges + 1}";
}
