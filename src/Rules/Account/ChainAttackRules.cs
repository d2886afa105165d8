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
        var complete = from one in ready[1]
                       from two in ready[2]
                       from three in ready[3]
                       select new[] { one, two, three };
        var pairs = from one in ready[1] from two in ready[2] select new[] { one, two, 0 };
        var alone = from one in ready[1] select new[] { one, 0, 0 };
        return [.. complete, .. pairs, .. alone];
    }

    /// <summary>The chain attack that a lineup uses until the player chooses one.</summary>
    public static int[] First(IEnumerable<(int Id, int Rank, int Place)> heroes) =>
        Of(heroes).FirstOrDefault() ?? new int[Places];
}
