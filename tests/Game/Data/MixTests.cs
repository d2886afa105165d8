using Fablemarch.Rules;
using static Fablemarch.Rules.MixRules;

namespace Fablemarch.Game.Tests;

public sealed class MixTests
{
    const int Legendary = 2, Super = 3;

    static readonly DropSources InTales = Found("3"), Nowhere = Found("0");

    /// <summary>
    /// Two kinds each of legendary and super items with nine grades, one kind with only three grades, and one with
    /// every third grade. The first digit of an id is the rank, the second the kind, the last the grade. Only odd kinds
    /// are found in stages.
    /// </summary>
    static readonly Weapon[] All =
    [
        .. from grade in Enumerable.Range(1, 9)
           from weapon in (Weapon[])[new(2100 + grade, 21, Legendary, grade, InTales),
               new(2200 + grade, 22, Legendary, grade, Nowhere),
               new(3100 + grade, 31, Super, grade, InTales), new(3200 + grade, 32, Super, grade, Nowhere)]
           select weapon,
        .. from grade in Enumerable.Range(1, 3) select new Weapon(2300 + grade, 23, Legendary, grade, InTales),
        .. from grade in (int[])[3, 6, 9] select new Weapon(2400 + grade, 24, Legendary, grade, Nowhere),
    ];

    [TestCase("2109,2109,2209,2209", "3105,3205", TestName = "Highest legendary grades give super items")]
    [TestCase("2108,2109,2209,2209", "3104,3204,2109", TestName = "One grade less also gives legendary items")]
    [TestCase("2106,2106,2206,2206", "3102,3202,2107", TestName = "Middle grades give the lowest super items first")]
    [TestCase("2104,2104,2204,2204", "2105", TestName = "Lower grades give legendary items")]
    [TestCase("2103,2103,2103,2103", "2104", TestName = "Four equal items give the next grade of their kind")]
    [TestCase("2303,2303,2303,2303", "", TestName = "Highest grade of a kind gives nothing")]
    [TestCase("2403,2403,2403,2403", "2406", TestName = "Missing grade of a kind is skipped")]
    [TestCase("3109,3109,3109,3109", "", TestName = "Four equal super items of the highest grade give nothing")]
    [TestCase("3109,3109,3209,3209", "3109,3209", TestName = "Super items of the highest grade stay super items of that grade")]
    [TestCase("3109,3109,3109,2109", "3105,3205", TestName = "One legendary item lowers the result of super items")]
    public void Mixing_four_items_gives(string four, string outcomes) =>
        Assert.That(
            string.Join(',',
                Items(All, [.. four.Split(',').Select(id => All.Single(weapon => weapon.Id == int.Parse(id)))])),
                Is.EqualTo(outcomes));

    static DropSources Found(string stages) => new(0, stages, 0, 0, "0", "0", 0);
}
