using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>Possible contents of Balls and BallSupers, the two kinds of loot boxes, with their chances.</summary>
sealed class BallDrops
{
    const int KindOfBall = 1; // Value of the column "ball" for things that are in normal balls.
    const int KindOfBallSuper = 2; // Value of the column "ball" for things that are in super balls.

    readonly DropChance[] ballSuperOdds;
    readonly int[] legendaryMods;
    readonly double goldShare;

    public BallDrops(Economy economy, DropRates finds, DropCandidate[] mods, DropCandidate[] items,
        DropCandidate[] sprays)
    {
        var odds = economy.ball.odds;
        double gold = odds.First(row => row.kind == "gold").rate;
        goldShare = gold / (gold + odds.First(row => row.kind == "chip").rate);
        BallOdds = [.. odds.SelectMany(InBall)];

        DropCandidate[] legendary =
            [.. mods.Where(candidate => candidate.Rank == Legendary && IsIn(candidate, KindOfBallSuper))];
        legendaryMods = [.. legendary.Select(candidate => candidate.Id)];
        ballSuperOdds = [.. finds.BallSuper().SelectMany(InBallSuper)]; // The chances that players can read.

        IEnumerable<DropChance> InBall(Economy.Card card) => card.kind switch
        {
            "mod" => ShareAmong(DropKind.Mod, card.rate, OfRank(mods, card.rank)),
            "item" => ShareAmong(DropKind.Item, card.rate, OfRank(items, card.rank)),
            "spray" => ShareAmong(DropKind.Spray, card.rate, OfRank(sprays, rank: null)),
            "hero" => [new DropChance(DropKind.Hero, 0, card.rate)],
            _ => [],
        };

        static IEnumerable<DropCandidate> OfRank(DropCandidate[] candidates, int? rank) =>
            candidates.Where(candidate => (rank == null || candidate.Rank == rank) && IsIn(candidate, KindOfBall));

        IEnumerable<DropChance> InBallSuper(DropChance find) => find.Kind switch
        {
            DropKind.SuperItem => Weapons(Super, find.Id, find.Chance),
            DropKind.LegendaryMod => ShareAmong(DropKind.Mod, find.Chance, legendary),
            DropKind.LegendaryItem => LegendaryWeapons(find.Chance),
            _ => [find],
        };

        IEnumerable<DropChance> LegendaryWeapons(double chance) =>
            economy.ball_super.item_legendary_grade.SelectMany((share, i) => Weapons(Legendary, i + 1, chance * share));

        // Weapons for a single hero come from research.
        IEnumerable<DropChance> Weapons(int rank, int grade, double chance) =>
            ShareAmong(DropKind.Item, chance, items.Where(item =>
                item.Rank == rank && item.Grade == grade && item.Drop.Research == 0));
    }

    /// <summary>
    /// Equipment that a Ball can contain, with its probabilities. The remaining probability is that of gold or chips.
    /// </summary>
    public IReadOnlyList<DropChance> BallOdds { get; }

    /// <summary>Draws the content of a Ball. The default value means gold or chips.</summary>
    public DropChance DrawFromBall(Random dice) => DropRates.Pick(BallOdds, dice.NextDouble());

    public DropChance DrawFromBallSuper(Random dice) =>
        DropRates.Pick(ballSuperOdds, dice.NextDouble()) is { Chance: > 0 } dropChance ? dropChance : ballSuperOdds[^1];

    /// <summary>Decides whether a Ball with money contains gold or chips.</summary>
    public bool IsGold(Random dice) => dice.NextDouble() < goldShare;

    /// <summary>
    /// Draws a legendary mod. The player gets it instead of a hero who can't grow any further, or of a skin if none is
    /// missing.
    /// </summary>
    public int DrawLegendaryMod(Random dice) => legendaryMods[dice.Next(legendaryMods.Length)];

    /// <summary>Whether a kind of ball can contain a thing.</summary>
    static bool IsIn(DropCandidate one, int ball) => one.Drop.Ball == ball || one.Drop.Ball == DropSources.Everywhere;

    /// <summary>Divides a probability equally among candidates.</summary>
    static IEnumerable<DropChance> ShareAmong(DropKind kind, double chance, IEnumerable<DropCandidate> all)
    {
        DropCandidate[] among = [.. all];
        return among.Select(candidate => new DropChance(kind, candidate.Id, chance / among.Length));
    }
}
