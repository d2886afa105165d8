/*
 * Checks which weapons MixRules.Items offers for four given ones. Each case names the four by id,
 * looks them up in a small made-up stock and compares the outcomes as one string, so their order
 * counts and an empty string means that nothing comes of it.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.MixRules;

namespace Fablemarch.Game.Tests;

public sealed class MixTests
{
    const int Legendary = 2, Super = 3;

    /// <summary>
    /// Static fields are set in the order of the text, so these two must stand above All, which
    /// reads them.
    /// </summary>
    static readonly DropSources InTales = Found("3"), Nowhere = Found("0");

    /// <summary>By rank, grade and place: two kinds of legendary and of fabled weapons in nine grades, one that ends at the third, and one
    /// that comes in each third. The fourth digit tells whether it is found in tales.</summary>
    static readonly Weapon[] All =
    [
        .. from grade in Enumerable.Range(1, 9)
           from one in (Weapon[])[new(2100 + grade, 21, Legendary, grade, InTales), new(2200 + grade, 22, Legendary, grade, Nowhere),
               new(3100 + grade, 31, Super, grade, InTales), new(3200 + grade, 32, Super, grade, Nowhere)]
           select one,
        .. from grade in Enumerable.Range(1, 3) select new Weapon(2300 + grade, 23, Legendary, grade, InTales),
        .. from grade in (int[])[3, 6, 9] select new Weapon(2400 + grade, 24, Legendary, grade, Nowhere),
    ];

    [TestCase("2109,2109,2209,2209", "3105,3205", TestName = "The finest legendary ones are worth fabled ones")]
    [TestCase("2108,2109,2209,2209", "3104,3204,2109", TestName = "A little less, and legendary ones are among them")]
    [TestCase("2106,2106,2206,2206", "3102,3202,2107", TestName = "Fabled ones first")]
    [TestCase("2104,2104,2204,2204", "2105", TestName = "Lower ones stay legendary")]
    [TestCase("2103,2103,2103,2103", "2104", TestName = "Four of a kind become the next of that kind")]
    [TestCase("2303,2303,2303,2303", "", TestName = "A kind that ends there has no next")]
    [TestCase("2403,2403,2403,2403", "2406", TestName = "A grade that a kind lacks is stepped over")]
    [TestCase("3109,3109,3109,3109", "", TestName = "Four of the finest of a kind stay what they are")]
    [TestCase("3109,3109,3209,3209", "3109,3209", TestName = "Above the finest fabled ones there is nothing")]
    [TestCase("3109,3109,3109,2109", "3105,3205", TestName = "A legendary one among fabled ones pulls them down")]
    public void Of_four_weapons_comes(string four, string outcomes) =>
        Assert.That(string.Join(',', Items(All, [.. four.Split(',').Select(id => All.Single(one => one.Id == int.Parse(id)))])), Is.EqualTo(outcomes));

    static DropSources Found(string stages) => new(0, stages, 0, 0, "0", "0", 0);
}
