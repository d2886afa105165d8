using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Rules;

/// <summary>Four things become one. What may come of them is shown by the game, and the server draws from the same list.</summary>
public static class MixRules
{
    public const int Places = 4;

    public enum Kind { Mod, Item, Hero }

    const int FinestGrade = 9;

    /// <summary>A legendary weapon so much finer is worth a fabled one of the first grade.</summary>
    const int GradesToSuper = 5;

    /// <summary>In gold.</summary>
    public static int Price(Kind kind) => kind switch { Kind.Mod => 20_000, Kind.Item => 10_000, _ => 50_000 };

    public static bool Takes(Kind kind, int rank) => rank == Super || kind == Kind.Item && rank == Legendary;

    /// <summary>Whichever four are given.</summary>
    public static List<int> Mods(IEnumerable<DropCandidate> all) => [.. all.Where(mod => mod.Rank == Super && mod.Drop.IsInBattles).Select(mod => mod.Id)];

    /// <returns>Nothing where four of a kind are as fine as that kind gets.</returns>
    public static List<int> Items(IReadOnlyCollection<Weapon> all, IReadOnlyList<Weapon> four)
    {
        bool isLegendary = four.Any(one => one.Rank == Legendary);
        int grade = four.Sum(one => one.Grade) / Places + 1, finest = Math.Min(grade, FinestGrade);
        if (isLegendary && grade > FinestGrade) return Ids(one => one.Rank == Super && one.Grade == GradesToSuper);
        if (four.All(one => one.Image == four[0].Image)) // Not every weapon comes in each grade.
            return [.. all.Where(one => one.Image == four[0].Image && one.Grade >= grade).OrderBy(one => one.Grade).Take(1).Select(one => one.Id)];
        if (!isLegendary) return Ids(one => one.Rank == Super && one.Grade == finest);
        return [.. Ids(one => one.Rank == Super && grade > GradesToSuper && one.Grade == grade - GradesToSuper),
            .. Ids(one => one.Rank == Legendary && one.Grade == grade && one.Drop.IsInWorld)];

        List<int> Ids(Func<Weapon, bool> fits) => [.. all.Where(fits).Select(one => one.Id)];
    }

    /// <summary>Whoever is not here yet, or one of the four comes back.</summary>
    /// <param name="all">Without those whom only an event brings.</param>
    public static List<int> Heroes(IEnumerable<int> all, Func<int, bool> isHere, IReadOnlyCollection<int> four) =>
        [.. all.Where(id => !isHere(id) || four.Contains(id))];

    /// <param name="Image">The grades of a weapon share one.</param>
    public sealed record Weapon(int Id, int Image, int Rank, int Grade, DropSources Drop);
}
