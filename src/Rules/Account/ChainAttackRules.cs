namespace Fablemarch.Rules;

/// <summary>
/// Rules for chain attacks, in which up to three heroes of a lineup attack one after the other: an opener, a second and
/// a finisher.
/// </summary>
public static class ChainAttackRules
{
    public const int Places = 3; // Number of heroes in a chain attack.

    /// <summary>Lowest rank that a hero needs to take part in a chain attack.</summary>
    public const int FromRank = 30;

    /// <summary>
    /// Lists all possible chain attacks as hero ids, complete ones first. 0 marks a part without a hero.
    /// </summary>
    /// <param name="heroes">The heroes in the order of the lineup, each with the place in which the hero attacks: 1 to
    /// 3, or 0 for none.</param>
    public static IEnumerable<int[]> Of(IEnumerable<(int Id, int Rank, int Place)> heroes)
    {
        var ready = heroes.Where(hero => hero.Id > 0 && hero.Rank >= FromRank)
            .ToLookup(hero => hero.Place, hero => hero.Id);
        var first = ready[1];
        var second = ready[2];
        var last = ready[3];
        return
        [
            .. first.SelectMany(one => second.SelectMany(two => last.Select(three => new[] { one, two, three }))),
            .. first.SelectMany(one => second.Select(two => new[] { one, two, 0 })),
            .. first.Select(one => new[] { one, 0, 0 }),
        ];
    }

    /// <summary>The chain attack that a lineup uses until the player chooses one.</summary>
    public static int[] First(IEnumerable<(int Id, int Rank, int Place)> heroes) =>
        Of(heroes).FirstOrDefault() ?? new int[Places];
}
