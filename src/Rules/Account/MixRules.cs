using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>
/// Rules for mixing four mods, items or heroes into one. The game shows the possible results, and the server draws one
/// of them.
/// </summary>
public static class MixRules
{
    public const int ThingsPerMix = 4; // Number of things that are mixed.

    public enum Kind { Mod, Item, Hero }

    const int HighestGrade = 9; // Highest grade of items.

    /// <summary>
    /// Difference in grade between a legendary and an equal super item: legendary grade 6 equals super grade 1.
    /// </summary>
    const int GradesToSuper = 5;

    /// <summary>Price in gold for mixing four things of this kind.</summary>
    public static int Price(Kind kind) => kind switch { Kind.Mod => 20_000, Kind.Item => 10_000, _ => 50_000 };

    public static bool Takes(Kind kind, int rank) => rank == Super || kind == Kind.Item && rank == Legendary;

    /// <summary>Lists the ids of the mods that mixing can give. They don't depend on which four are mixed.</summary>
    public static List<int> Mods(IEnumerable<DropCandidate> all) =>
        [.. all.Where(mod => mod.Rank == Super && mod.Drop.IsInBattles).Select(mod => mod.Id)];

    /// <summary>Finds the items that four others can become.</summary>
    /// <returns>Possible results for items. Empty if all four are the same item in its highest grade.</returns>
    public static List<int> Items(IReadOnlyCollection<Weapon> all, IReadOnlyList<Weapon> four)
    {
        bool isLegendary = four.Any(weapon => weapon.Rank == Legendary);
        int grade = four.Sum(weapon => weapon.Grade) / ThingsPerMix + 1, finest = Math.Min(grade, HighestGrade);
        if (isLegendary && grade > HighestGrade)
            return Ids(weapon => weapon.Rank == Super && weapon.Grade == GradesToSuper);
        if (four.All(weapon => weapon.Image == four[0].Image)) // Some items don't exist in every grade.
        {
            var higher = all.Where(weapon => weapon.Image == four[0].Image && weapon.Grade >= grade);
            return higher.MinBy(weapon => weapon.Grade) is { } next ? [next.Id] : [];
        }
        if (!isLegendary) return Ids(weapon => weapon.Rank == Super && weapon.Grade == finest);
        int superGrade = grade - GradesToSuper;
        var superItems = Ids(weapon => weapon.Rank == Super && superGrade > 0 && weapon.Grade == superGrade);
        var legendaryItems = Ids(weapon =>
            weapon.Rank == Legendary && weapon.Grade == grade && weapon.Drop.IsInWorld);
        return [.. superItems, .. legendaryItems];

        List<int> Ids(Func<Weapon, bool> fits) => [.. all.Where(fits).Select(weapon => weapon.Id)];
    }

    /// <summary>
    /// Lists the ids of the heroes that mixing can give: those that the player doesn't have, and the four mixed ones.
    /// </summary>
    /// <param name="all">Ids of heroes, without those that only events give.</param>
    public static List<int> Heroes(IEnumerable<int> all, Func<int, bool> isHere, IReadOnlyCollection<int> four) =>
        [.. all.Where(id => !isHere(id) || four.Contains(id))];

    /// <summary>An item, as far as mixing needs it.</summary>
    /// <param name="Image">The same for all grades of an item.</param>
    public sealed record Weapon(int Id, int Image, int Rank, int Grade, DropSources Drop);
}
