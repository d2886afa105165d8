namespace Fablemarch.Rules;

/// <summary>Who of a lineup can strike together. Three at most: one opens, one goes on, one ends it.</summary>
public static class ChainAttackRules
{
    public const int Places = 3;

    /// <summary>From this rank on a hero takes part.</summary>
    public const int FromRank = 30;

    /// <summary>The ids of all chains that these heroes can make, those that are whole first; 0 for a place that stays empty.</summary>
    /// <param name="heroes">In the order of the lineup, with the place in which each strikes: 1 to 3, or 0 for none.</param>
    public static IEnumerable<int[]> Of(IEnumerable<(int Id, int Rank, int Place)> heroes)
    {
        var ready = heroes.Where(hero => hero.Id > 0 && hero.Rank >= FromRank).ToLookup(hero => hero.Place, hero => hero.Id);
        var (first, second, last) = (ready[1], ready[2], ready[3]);
        return
        [
            .. first.SelectMany(one => second.SelectMany(two => last.Select(three => new[] { one, two, three }))),
            .. first.SelectMany(one => second.Select(two => new[] { one, two, 0 })),
            .. first.Select(one => new[] { one, 0, 0 }),
        ];
    }

    /// <summary>What a lineup does for which nobody has chosen yet.</summary>
    public static int[] First(IEnumerable<(int Id, int Rank, int Place)> heroes) => Of(heroes).FirstOrDefault() ?? new int[Places];
}
