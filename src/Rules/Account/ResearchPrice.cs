namespace Fablemarch.Rules;

/// <summary>Price of a research: the gold, chips and equipment that the player loses by it.</summary>
public sealed record ResearchPrice(int Gold, int Chip, IReadOnlyList<(int Id, int Count)> Sprays,
    IReadOnlyList<(int Id, int Count)> Mods, IReadOnlyList<(int Id, int Count)> Items)
{
    const int Ingredients = 3; // Number of different mods, and of different items, that a research can need.

    public static ResearchPrice Of(TableReader row)
    {
        return new(row.Int("gold"), row.Int("chip"), WithoutEmpty([(row.Int("spray_id"), row.Int("spray_count"))]),
            Several("mod"), Several("item"));

        IReadOnlyList<(int, int)> Several(string kind) =>
            WithoutEmpty(
                Enumerable.Range(1, Ingredients).Select(i => (row.Int($"{kind}{i}"), row.Int($"{kind}_count{i}"))));
    }

    /// <summary>Removes empty places from a list.</summary>
    static List<(int, int)> WithoutEmpty(IEnumerable<(int Id, int Count)> things) =>
        [.. things.Where(one => one.Id > 0)];
}
