using System.Globalization;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Balance;

/// <summary>
/// Lets the heroes of invented players fight, and compares their points with those that the rankings give them.
/// </summary>
static class People
{
    public const string Tales = "tales", Bridge = "bridge", Colossals = "colossals";

    const int Weeks = 4; // Number of league weeks that each player plays.

    // Number of defences in a row, and by how many rounds the first one begins earlier than those of the player.
    const int Defences = 10, RoundsBefore = 17;

    static readonly GameContent content = GameContent.Find();

    /// <summary>Nicknames of invented players, one of each strength, the weakest first.</summary>
    public static string[] Names { get; } =
        [.. content.Bots.All.OrderBy(bot => bot.lang != "eng").DistinctBy(bot => bot.tier).OrderBy(bot => bot.tier)
            .Select(bot => bot.nickname)];

    static string Head =>
        $"{"",-16}{"rank",5}{Tales,8}{Bridge,8}{Colossals,11}{"round",8}{"in list",9}{"green",8}{"in list",9}";

    public static async Task Report(string[] names, Options options)
    {
        Console.WriteLine(Head);
        foreach (string name in names)
        {
            var bot = Find(name);
            var season = Season.Play(bot, Weeks);
            var bridgeHeld = HoldBridge(bot, Math.Max(0, bot.defence_round - RoundsBefore), Defences, options.First);
            var tales = await Measure(name, Tales, options.SeedsInOrder, options.Jobs);
            var bridge = await Measure(name, Bridge, options.SeedsInOrder, options.Jobs);
            var colossals = await Measure(name, Colossals, options.SeedsInOrder, options.Jobs);
            double green = await season;
            int round = await bridgeHeld;
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{name,-16}{bot.rank,5}{tales,8:0%}{bridge,8:0%}{colossals,11:0%}{round,8}{bot.defence_round,9}{green,8:0}{bot.wp,9}"));
        }
    }

    /// <summary>Plays battles with the heroes of an invented player.</summary>
    /// <param name="name">Nickname of the player.</param>
    /// <param name="mode">One of the constants of this class.</param>
    /// <returns>The points as a share of those that the rankings give him for the same battles. Battles without points
    /// in either don't count.</returns>
    public static async Task<double> Measure(string name, string mode, IEnumerable<int> seeds, int jobs)
    {
        var plans = seeds.Select(seed => PlanOf(Find(name), mode, seed)).ToList();
        var outcomes = await Task.WhenAll(Workers.Play([.. plans.Select(plan => plan.Fight)], jobs));
        double fought = 0, listed = 0;
        foreach (var (plan, outcome) in plans.Zip(outcomes))
        {
            int points = plan.Listed(outcome);
            if (points == 0 || outcome.Points == 0) continue;
            fought += outcome.Points;
            listed += points;
        }
        return fought / listed;
    }

    /// <summary>Plays defences in a row, each from the round at which it begins after those before.</summary>
    /// <param name="held">The highest round that was won before.</param>
    /// <returns>The highest round that was won.</returns>
    public static async Task<int> HoldBridge(Bots.Bot bot, int held, int defences, int seed)
    {
        using var game = Workers.Begin();
        for (int i = 0; i < defences; i++)
        {
            var outcome =
                await Workers.Play(game, FightOf(bot, $"{Stages.Bridge}-{DefenceRounds.StartAfter(held)}", seed + i));
            held = Math.Max(held, (int)outcome.Reached);
        }
        game.StandardInput.Close();
        return held;
    }

    static Bots.Bot Find(string name) => content.Bots.All.First(bot => bot.nickname == name);

    /// <summary>
    /// Returns a battle, and a function for the points that an invented player is given if it ends in a certain way.
    /// </summary>
    static (Fight Fight, Func<Outcome, int> Listed) PlanOf(Bots.Bot bot, string mode, int seed)
    {
        var scores = content.BotPoints;
        switch (mode)
        {
            case Bridge:
                int first = DefenceRounds.StartAfter(bot.defence_round);
                return (FightOf(bot, $"{Stages.Bridge}-{first}", seed),
                    outcome => scores.OfDefence(first, (int)outcome.Reached));
            case Colossals:
                int monster = content.WarIsland.SuperMonsters.Keys.Order()
                    .ElementAt(seed % content.WarIsland.SuperMonsters.Count);
                return (FightOf(bot, $"{Stages.Colossal}-{monster}-{bot.SummonRank}", seed),
                    _ => scores.OfSummon(bot, monster));
            default:
                var pages = scores.PagesOf(content.Bots.TierOf(bot)).ToList();
                var (stage, page) = pages[seed % pages.Count];
                string name = stage.LevelOf(page) is > 0 and var level ? $"{stage.Id}-c{level}" : $"{stage.Id}-{page}";
                return (FightOf(bot, name, seed),
                    outcome => outcome.Result?.IsWon == true ? scores.OfStage(stage, page) : 0);
        }
    }

    static Fight FightOf(Bots.Bot bot, string stage, int seed) =>
        new(stage, seed, Fight.TextOf(content.Bots.CreateAccount(bot).GetLineup(LineupKind.World)), bot.rank, bot.tech,
            Gear: 0, Vanish: 0);
}
