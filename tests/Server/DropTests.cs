/*
 * Draws rewards 50,000 times from dice with a fixed seed and compares how often each came up with
 * its expected share. The draws call the rules directly, without a server. Check holds the
 * tolerance for the comparisons of chances, and Rank brings mods, items and sprays onto one scale
 * of rarity.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Rewards that are drawn, counted over many draws.</summary>
public sealed class DropTests
{
    const int Draws = 50_000;

    static readonly GameContent content = GameContent.Find();

    [TestCase(1)]
    [TestCase(1.3)]
    public void Monster_drops_listed_and_rare_mods_more_often_with_luck(double luck)
    {
        const int Listed = 104;
        var dice = new Random(7);
        var found = Enumerable.Range(0, Draws)
            .CountBy(_ => content.WarIsland.DrawMod([new(DropKind.Mod, Listed, 0.02)], 0.2, luck, dice)).ToDictionary();
        int[] rares = [.. content.ModRanks.Where(mod => mod.Value == Rarity.Rare).Select(mod => mod.Key)];
        Assert.That(found.Keys, Is.EquivalentTo([0, Listed, .. rares]));
        Check("listed", 0.02 * luck, found[Listed]);
        // The chance of 0.2 is for any rare mod together, so each one gets an equal part of it.
        // Luck multiplies this chance just as it does the listed one: 0.02 becomes 0.026 at luck
        // 1.3.
        foreach (int id in rares) Check($"mod {id}", 0.2 * luck / rares.Length, found[id]);
    }

    /// <summary>Three of the five parts of this monster improve the finds.</summary>
    [TestCase(new[] { 0, 9, 9, 9, 9, 9 }, 1)]
    [TestCase(new[] { 0, 0, 0, 9, 0, 0 }, 1.2)]
    [TestCase(new[] { 0, 0, 0, 0, 0, 0 }, 1.3)]
    public void Destroyed_parts_of_a_monster_improve_its_drops(int[] left, double luck) =>
        Assert.That(content.WarIsland.SuperMonsters[9400].Luck(left), Is.EqualTo(luck).Within(1e-9));

    [Test]
    public void Short_exploration_finds_one_thing_and_a_long_one_two_better_ones()
    {
        var (dice, pay) = (new Random(7), content.Economy.exploration);
        var quick = Enumerable.Range(0, Draws).Select(_ => ExplorationReward.Of(content, isLong: false, dice)).ToList();
        var far = Enumerable.Range(0, Draws).Select(_ => ExplorationReward.Of(content, isLong: true, dice)).ToList();
        var chips = quick.Where(reward => reward.Things.Length == 0).Select(reward => reward.Chip).ToList();
        var things = quick.SelectMany(reward => reward.Things).ToList();
        // A short trip brings either chips or one thing, so both counts together make up the
        // number of draws. The lowest and highest amounts must both have been drawn, which shows
        // that the bounds are inclusive.
        Assert.That((chips.Min(), chips.Max(), chips.Count + things.Count),
            Is.EqualTo((pay.chip_short[0], pay.chip_short[1], Draws)));
        Assert.That(
            (far.Min(reward => reward.Chip), far.Max(reward => reward.Chip),
                far.All(reward => reward.Things.Length == 2)), Is.EqualTo((pay.chip_long[0], pay.chip_long[1], true)));
        foreach (var (kind, share) in new[] { ("mod", pay.mod), ("item", pay.item), ("spray", pay.spray) })
        {
            Check(kind, share, things.Count(one => one.Kind == kind));
            // A long trip brings two things for certain, so the shares are scaled to a sum of 1
            // and doubled. Shares of 0.2, 0.1 and 0.1 would give 2 * 0.2 / 0.4 = 1 mod for each
            // trip.
            Check($"{kind} from far", 2 * share / (pay.mod + pay.item + pay.spray),
                far.Sum(reward => reward.Ids(kind).Length));
        }
        Check("rare", (pay.mod + pay.item + pay.spray) / 2, things.Count(one => Rank(one) == Rarity.Rare));
        Check("legendary from far", 2 * pay.legendary,
            far.Sum(reward => reward.Things.Count(thing => Rank(thing) == Rarity.Legendary)));
        Assert.That((things.Max(Rank), far.SelectMany(reward => reward.Things).Min(Rank)),
            Is.EqualTo((Rarity.Rare, Rarity.Rare)));
    }

    static int Rank((string Kind, int Id) one) =>
        one.Kind switch
        {
            "mod" => content.ModRanks[one.Id],
            "item" => content.Items[one.Id].Rank,
            _ => content.SprayRanks[one.Id],
        };

    /// <summary>
    /// Allows five times the square root of the expected number, about five standard deviations for
    /// rare finds. A chance of 0.02 expects 1000 finds and accepts a difference of up to 158.
    /// </summary>
    static void Check(string what, double chance, int found) =>
        Assert.That(found, Is.EqualTo(chance * Draws).Within(5 * Math.Sqrt(chance * Draws)), what);
}
