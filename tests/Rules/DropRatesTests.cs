/*
 * Computes drop chances from one small set of tables and compares them as short text, so a case
 * shows ids, percentages, order and luck at a glance. Thing fills the tables, odds holds them for
 * all tests, and Text turns a result into the form that is compared. The last test also checks the
 * sum of the chances and the draw made from them.
 */
namespace Fablemarch.Rules.Tests;

/// <summary>Drop chances as players read them, in percent.</summary>
public sealed class DropRatesTests
{
    const int Rare = 1, Legendary = 2, Super = 3;

    /// <summary>
    /// Sources left out are 0, which means that the thing isn't found there; a case names just the
    /// sources it is about.
    /// </summary>
    static DropCandidate Thing(int id, int rank, int grade = 0, string stages = "0", int ball = 0, int league = 0,
        int defence = 0, string summon = "0") =>
        new(id, rank, grade, new(ball, stages, league, defence, summon, "0", 0));

    /// <summary>
    /// Thing 2 shows that stages may be a list, and 9999 matches whichever stage, round or colossal
    /// is asked for. Changing an entry shifts the expected numbers of several cases, because things
    /// of the same kind share a chance.
    /// </summary>
    static readonly DropRates odds = new(
        [Thing(1, Rare, stages: "4"), Thing(2, Rare, stages: "4;7"), Thing(3, Legendary, stages: "4"),
            Thing(4, Super, stages: "9999", league: 1),
            Thing(5, Super, defence: 51, summon: "9400;D;C"), Thing(6, Super, defence: 52, summon: "9400;S"),
            Thing(7, Super, ball: 2, defence: 9999, summon: "9999"), Thing(8, Super, summon: "9410;S"),
            Thing(10, 0, ball: 1), Thing(11, Rare, league: 1)],
        [Thing(21, Rare, stages: "9999"), Thing(22, Legendary, 1, "4", league: 1),
            Thing(23, Legendary, 2, "4", league: 1), Thing(24, Super, 2, league: 1),
            Thing(25, Rare, league: 1)],
        [Thing(31, 0, stages: "4"), Thing(32, 0, stages: "5", league: 1)]);

    /// <summary>
    /// Chances are fractions of 1 and are shown in percent with up to five decimals; an exclamation
    /// mark stands for luck.
    /// </summary>
    static string Text(IEnumerable<DropChance> chances) =>
        string.Join(' ',
            chances.Select(chance => $"{chance.Id}:{chance.Chance * 100:0.#####}{(chance.IsLucky ? "!" : "")}"));

    /// <summary>
    /// Luck multiplies a chance by 1.2, so 5 becomes 6. At a stone the others pay for it: 0.2 grows
    /// to 0.24 and 42.8 shrinks to 42.76. Telling a tale again adds 0.025 for thing 4 each time, so
    /// nine times give 0.225. A thing listed three times among four gets three quarters of the 50
    /// percent, 37.5. Things out of reach for now may stay in the list with 0, such as thing 6,
    /// which begins at round 52, when round 51 is next.
    /// </summary>
    static IEnumerable<TestCaseData> Places =>
    [
        new TestCaseData(odds.World(4, 0), "31:1 1:0.25 2:0.25 21:9.8").SetArgDisplayNames("a tale told first"),
        new TestCaseData(odds.World(4, 1), "31:1 4:0.025 22:0.098").SetArgDisplayNames("told again"),
        new TestCaseData(odds.World(4, 9), "31:1 4:0.225").SetArgDisplayNames("told again at last"),
        new TestCaseData(odds.League(), "32:1 4:0.288 24:0.15 23:0.15").SetArgDisplayNames("the league"),
        new TestCaseData(odds.UnlistedLeague(), "10:47.856 11:47.856 25:2.7").SetArgDisplayNames(
            "the league, not listed"),
        new TestCaseData(odds.Unlisted(4, 1, 0.12, 0.06, 0.003), "10:12 3:0.3 1:0.25 2:0.25 21:9.8").SetArgDisplayNames(
            "told again, not listed"),
        new TestCaseData(odds.Summon(9400, 6, false), "7:5 6:5 5:0").SetArgDisplayNames("a colossal of rank S"),
        new TestCaseData(odds.Summon(9400, 6, true), "7:6! 6:6! 5:0").SetArgDisplayNames("on a lucky day"),
        new TestCaseData(odds.Summon(0, 0, false), "7:0").SetArgDisplayNames("before the first colossal"),
        new TestCaseData(odds.Defence(50, false), "7:0.1 5:0.1 6:0").SetArgDisplayNames("the bridge from round 51"),
        new TestCaseData(odds.Defence(100, false), "7:0.33333 5:0.33333 6:0.33333").SetArgDisplayNames(
            "after its last round"),
        new TestCaseData(DropRates.Tombstone([(1, Rare), (2, Rare), (3, Legendary), (4, Super), (9, 0)], 3, 2, false),
            "1:21.4 2:21.4 3:7 4:0.2").SetArgDisplayNames("a stone"),
        new TestCaseData(DropRates.Tombstone([(1, Rare), (4, Super)], 3, 2, true),
            "1:42.76 4:0.24!").SetArgDisplayNames(
            "a lucky stone"),
        new TestCaseData(DropRates.Tombstone([(1, Rare), (1, Rare), (2, Rare), (1, Rare)], 0, 0, false),
            "1:37.5 2:12.5").SetArgDisplayNames("a stone of friends"),
        new TestCaseData(DropRates.Tombstone([(1, Rare), (2, Rare)], 0, 0, true), "1:25 2:25").SetArgDisplayNames(
            "the first stone"),
    ];

    [TestCaseSource(nameof(Places))]
    public void Drop_chances_follow_from_the_tables(IEnumerable<DropChance> chances, string expected) =>
    Assert.That(Text(chances), Is.EqualTo(expected));

    [Test]
    public void Chances_of_a_super_ball_add_up_to_one_and_decide_what_is_drawn()
    {
        var chances = odds.BallSuper().ToList();
        Assert.That(chances.Sum(chance => chance.Chance), Is.EqualTo(1).Within(0.000001), "the chances add up to 1");
        // Ids repeat between kinds, so a chance is identified by kind and id together.
        Assert.That(Text(chances.Where(chance => chance.Kind == DropKind.SuperItem && chance.Id is 2 or 9)),
            Is.EqualTo("2:2.964 9:0.001"));
        Assert.That(Text(chances.Where(chance => chance.Kind == DropKind.Mod)), Is.EqualTo("7:1.72"),
            "only super mods that are in such balls");
        // Entries with id 0 stand for the rest of a group. For mods, 41.28 and the 1.72 of mod 7
        // make 43 percent.
        Assert.That(Text(chances.Where(chance => chance.Id == 0)), Is.EqualTo("0:2 0:2.85 0:0.15 0:41.28 0:46.79758"),
            "heroes, skins, legendary skins, mods and items");
        // A roll is matched against the chances added up in their order: 0.021 lies just past the
        // heroes' 0.02 and so falls to the skins. An empty list gives a chance of 0 instead of
        // throwing.
        Assert.That(
            (DropRates.Pick(chances, 0).Kind, DropRates.Pick(chances, 0.021).Kind, DropRates.Pick(chances, 0.9).Kind,
                DropRates.Pick([], 0).Chance), Is.EqualTo((DropKind.Hero, DropKind.Skin, DropKind.LegendaryItem, 0.0)));
    }
}
