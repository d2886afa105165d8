namespace Fablemarch.Lobby.Tests;

/// <summary>What Rubadub would pin, out of what the player owns. Super ones are 101 and 102, legendary 3, 13, 33 and 43, rare 2 and 12.</summary>
public sealed class ModAdviceTests : GameBed
{
    [SetUp]
    public void Load() => UIDataManager.Instance.Init();

    [TestCase(25, "", "3 13 33 43", "3 13 33 - -", TestName = "Craft 25 has three places")]
    [TestCase(40, "", "3", "3 0 0 0 0", TestName = "One copy goes to one place")]
    [TestCase(60, "", "101 102 3 13", "101 3 13 0 0", TestName = "One super below 70")]
    [TestCase(70, "", "101 102 3 13", "101 3 102 13 0", TestName = "Two supers from 70")]
    [TestCase(60, "102", "101 3", "0 3 0 0 0", TestName = "A worn super stays and counts")]
    [TestCase(9, "2", "3 43", "3 - - - -", TestName = "Rarer is better")]
    [TestCase(9, "3", "3 12", "0 - - - -", TestName = "The same is no better")]
    [TestCase(9, "13", "3", "0 - - - -", TestName = "A legendary one is not spent for another")]
    [TestCase(19, "", "67 70 12", "12 0 - - -", TestName = "What helps heroes of myth alone is not for one of history")]
    [TestCase(9, "67", "12", "12 - - - -", TestName = "A legendary one that does nothing for him gives way")]
    [TestCase(29, "3 2 12", "101", "0 0 101 - -", TestName = "A super one takes the poorest one's place")]
    [TestCase(19, "13", "3 102", "0 102 - - -", TestName = "A super one goes before a legendary one where else something legendary would be spent")]
    public void Rubadub_chooses(int tech, string worn, string owned, string better) => Check(tech, worn, owned, better, ModAdvice.Choose);

    [TestCase(40, "12", "2 12", "12 2 0 0 0", TestName = "What suits stays where it is")]
    [TestCase(10, "", "2", "2 0 - - -", TestName = "Only what is at hand")]
    public void A_set_by_hand_is_compared(int tech, string worn, string owned, string better) =>
        Check(tech, worn, owned, better, (hero, mods) => ModAdvice.Compare(hero, mods, [2, 12, 43, 11, 32]));

    static void Check(int tech, string worn, string owned, string better, Func<HeroData, Dictionary<int, int>, ModAdvice> advise)
    {
        var hero = new HeroData(1, 38, tech);
        int[] wears = Ids(worn);
        wears.CopyTo(hero.ModID, 0);
        var rows = advise(hero, Ids(owned).ToDictionary(id => id, _ => 1)).Rows;
        Assert.That(string.Join(' ', rows.Select(row => row.IsOpen ? $"{row.Better?.ID ?? 0}" : "-")), Is.EqualTo(better));
        Assert.That(rows.Select(row => row.Place), Is.EquivalentTo(Enumerable.Range(0, HeroData.MOD_MAX)));
    }

    static int[] Ids(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
}
