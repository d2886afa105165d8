namespace Fablemarch.Rules;

/// <summary>Table row of a clan research: an upgrade for which the members of a clan pay together.</summary>
/// <param name="Before">Ids of the researches that must be completed first.</param>
/// <param name="Grade">0 for a permanent effect.</param>
/// <param name="Needs">Three mods, then two items. The id is 0 where fewer are needed.</param>
/// <param name="Reward">Kind of the effect, see <see cref="ClanResearchEffects"/>, and its amount.</param>
public sealed record ClanResearch(int Id, int[] Before, int Grade, ClanResearch.Ingredient[] Needs,
    (int Kind, int Value) Reward, TimeSpan Lasts)
{
    public const int ModPlaces = 3, ItemPlaces = 2; // Number of different mods and items that a research can need.

    public static ClanResearch Of(TableReader row)
    {
        int[] before = [.. row.Ints("before").Where(id => id != 0)];
        int grade = row.Int("grade");
        Ingredient[] needs = [.. ReadIngredients("mod", ModPlaces, row), .. ReadIngredients("item", ItemPlaces, row)];
        var reward = (row.Int("reward_kind"), row.Int("reward_value"));
        return new(row.Id, before, grade, needs, reward, TimeSpan.FromSeconds(row.Int("reward_timer")));
    }

    public bool IsOpen(ICollection<int> done) => Before.All(done.Contains);

    /// <summary>Returns how many pieces of an ingredient are still missing.</summary>
    /// <param name="given">Numbers of items that the members have donated, in the order of <see cref="Needs"/>.</param>
    public int CountMissing(int place, int[] given) =>
        Needs[place].Id == 0 ? 0 : Math.Max(0, Needs[place].Count - given[place]);

    public bool IsPaid(int[] given) => !Needs.Index().Any(need => CountMissing(need.Index, given) > 0);

    public ClanResearchEffects.ActiveResearch Effect(DateTime until) => new(Reward.Kind, Reward.Value, until);

    static IEnumerable<Ingredient> ReadIngredients(string kind, int count, TableReader row) =>
        Enumerable.Range(1, count)
            .Select(i => new Ingredient(Math.Max(0, row.Int($"{kind}{i}")), row.Int($"{kind}_count{i}")));

    public readonly record struct Ingredient(int Id, int Count);
}
