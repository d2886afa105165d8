/*
 * Checks which mods are advised for a hero, each case written as short texts of ids. Check builds
 * the hero, puts on what he wears, lets either Choose or Compare advise, and turns the rows back
 * into such a text.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The recommended mods among those that the player owns. Mods 101 and 102 are super, 3, 13, 33 and 43 legendary, 2 and 12 rare.</summary>
public sealed class ModAdviceTests : GameBed
{
    [SetUp]
    public void Load() => UIDataManager.Instance.Init();

    /// <summary>
    /// The arguments are tech level, worn mods, owned mods and the expected advice for each slot.
    /// An id is the mod to put on, 0 leaves an open slot as it is, and - is a slot still closed. At
    /// level 60 with 101, 102, 3 and 13 the result is 101 3 13 0 0: 102 is passed over, as one
    /// super mod is the limit there.
    /// </summary>
    [TestCase(25, "", "3 13 33 43", "3 13 33 - -", TestName = "Tech level 25 has three slots")]
    [TestCase(40, "", "3", "3 0 0 0 0", TestName = "One copy fills one slot")]
    [TestCase(60, "", "101 102 3 13", "101 3 13 0 0", TestName = "One super mod below tech level 70")]
    [TestCase(70, "", "101 102 3 13", "101 3 102 13 0", TestName = "Two super mods from tech level 70")]
    [TestCase(60, "102", "101 3", "0 3 0 0 0", TestName = "An equipped super mod stays and counts")]
    [TestCase(9, "2", "3 43", "3 - - - -", TestName = "A rarer mod is better")]
    [TestCase(9, "", "1 78", "1 - - - -", TestName = "An attacker gets attack rather than a rarer mod for other heroes")]
    [TestCase(9, "1", "78", "0 - - - -", TestName = "Attack isn't replaced by a rarer mod for other heroes")]
    [TestCase(9, "", "2 13", "13 - - - -", TestName = "The rarer mod is recommended at once, because it would replace the other one next")]
    [TestCase(9, "3", "3 12", "0 - - - -", TestName = "An equal rank is no improvement")]
    [TestCase(9, "13", "3", "0 - - - -", TestName = "A legendary mod does not replace another")]
    [TestCase(19, "", "67 70 12", "12 0 - - -", TestName = "A mod for heroes of myth is not recommended to a historical one")]
    [TestCase(9, "67", "12", "12 - - - -", TestName = "A legendary mod without effect on the hero is replaced")]
    [TestCase(29, "3 2 12", "101", "0 0 101 - -", TestName = "A super mod replaces the one of the lowest rank")]
    [TestCase(19, "13", "3 102", "0 102 - - -", TestName = "A super mod is preferred if a legendary one would be replaced otherwise")]
    public void Best_mods_are_recommended(int tech, string worn, string owned, string better) => Check(tech, worn, owned, better, ModAdvice.Choose);

    /// <summary>
    /// Here the five ids handed to Compare are the wish list. 12 is worn and stays in the first
    /// slot, 2 goes into the second, and 43, 11 and 32 are left out because they aren't owned.
    /// </summary>
    [TestCase(40, "12", "2 12", "12 2 0 0 0", TestName = "A selected mod keeps its slot")]
    [TestCase(10, "3", "2 12", "0 12 - - -", TestName = "A rarer mod isn't replaced by one of the selection")]
    [TestCase(10, "", "2", "2 0 - - -", TestName = "Only owned mods are recommended")]
    public void Manual_selection_of_mods_is_compared(int tech, string worn, string owned, string better) =>
        Check(tech, worn, owned, better, (hero, mods) => ModAdvice.Compare(hero, mods, [2, 12, 43, 11, 32]));

    static void Check(int tech, string worn, string owned, string better, Func<HeroData, Dictionary<int, int>, ModAdvice> advise)
    {
        var hero = new HeroData(1, 38, tech);
        int[] wears = Ids(worn);
        // Worn mods fill the slots from the first on; there may be no more of them than ModID has
        // places.
        wears.CopyTo(hero.ModID, 0);
        // Each owned id counts as one copy. An id named twice would make ToDictionary throw.
        var rows = advise(hero, Ids(owned).ToDictionary(id => id, _ => 1)).Rows;
        Assert.That(string.Join(' ', rows.Select(row => row.IsOpen ? $"{row.Better?.ID ?? 0}" : "-")), Is.EqualTo(better));
        // The rows may come in any order of places, but each place must occur exactly once.
        Assert.That(rows.Select(row => row.Place), Is.EquivalentTo(Enumerable.Range(0, HeroData.MOD_MAX)));
    }

    static int[] Ids(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
}
