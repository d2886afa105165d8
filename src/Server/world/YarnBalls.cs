/*
 * Builds two weighted lists of finds once, in the constructor, and answers each later draw from
 * them with one random number. A plain draw that lands on no listed find means money, and IsGold
 * then rolls again for its sort. A golden draw falls back to a listed find instead.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>What lies in a ball of yarn, and how likely.</summary>
sealed class YarnBalls
{
    const int Plain = 1, Golden = 2;

    readonly Find[] plain, golden;
    /// <summary>
    /// The same mods that share the legendary mod chance in the golden list. LegendaryMod needs at
    /// least one.
    /// </summary>
    readonly int[] legendaryMods;
    readonly double goldShare;

    public YarnBalls(Economy economy, FindOdds finds, Findable[] mods, Findable[] items, Findable[] sprays)
    {
        var odds = economy.ball.odds;
        double gold = odds.First(row => row.kind == "gold").rate;
        // Gold's share of the money alone: rates of 0.3 and 0.1 give 0.75.
        goldShare = gold / (gold + odds.First(row => row.kind == "chip").rate);
        // The rows for money give no entries, so their rates stay uncovered and such rolls end in
        // the default.
        plain = [.. odds.SelectMany(row => row.kind switch
        {
            "mod" => Shared(FindKind.Mod, row.rate, mods.Where(one => one.Rank == row.rank && IsIn(one, Plain))),
            "item" => Shared(FindKind.Item, row.rate, items.Where(one => one.Rank == row.rank && IsIn(one, Plain))),
            "spray" => Shared(FindKind.Spray, row.rate, sprays.Where(one => IsIn(one, Plain))),
            "hero" => [new Find(FindKind.Hero, 0, row.rate)],
            _ => [],
        })];

        var legendary = mods.Where(one => one.Rank == Legendary && IsIn(one, Golden)).ToArray();
        legendaryMods = [.. legendary.Select(one => one.Id)];
        // A super weapon's find carries the grade as its Id. The legendary chance is split by
        // grade first: 0.1 with a first share of 0.7 leaves 0.07 for all weapons of grade 1.
        golden = [.. finds.GoldenYarn().SelectMany(find => find.Kind switch // The list that players read.
        {
            FindKind.SuperItem => Weapons(Super, find.Id, find.Chance),
            FindKind.LegendaryMod => Shared(FindKind.Mod, find.Chance, legendary),
            FindKind.LegendaryItem => economy.ball_super.item_legendary_grade.SelectMany((share, i) => Weapons(Legendary, i + 1, find.Chance * share)),
            _ => [find],
        })];

        IEnumerable<Find> Weapons(int rank, int grade, double chance) =>
            // Those of a single hero are found by research.
            Shared(FindKind.Item, chance, items.Where(one => one.Rank == rank && one.Grade == grade && one.Drop.Research == 0));
    }

    /// <summary>The default is money.</summary>
    public Find FromPlain(Random dice) => FindOdds.Pick(plain, dice.NextDouble());

    public Find FromGolden(Random dice) => FindOdds.Pick(golden, dice.NextDouble()) is { Chance: > 0 } find ? find : golden[^1];

    /// <summary>Whether the money in a plain ball is gold, not buttons.</summary>
    public bool IsGold(Random dice) => dice.NextDouble() < goldShare;

    /// <summary>Comes in place of whatever nobody needs any more.</summary>
    public int LegendaryMod(Random dice) => legendaryMods[dice.Next(legendaryMods.Length)];

    static bool IsIn(Findable one, int ball) => one.Drop.Ball == ball || one.Drop.Ball == DropCells.Everywhere;

    static IEnumerable<Find> Shared(FindKind kind, double chance, IEnumerable<Findable> all)
    {
        // Counted before dividing: 0.06 among three gives 0.02 each. An empty group adds no
        // entries, so its chance goes to the draw's fallback.
        Findable[] among = [.. all];
        return among.Select(one => new Find(kind, one.Id, chance / among.Length));
    }
}
