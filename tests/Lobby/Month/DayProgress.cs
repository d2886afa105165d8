using System.Globalization;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// The progress of a player after a day: the goal in <c>content/world/economy.md</c> for half an hour a day, or the
/// real one.
/// </summary>
/// <param name="Pages">Completed sub-stages, counted from the first stage.</param>
/// <param name="Again">Completed challenge levels.</param>
/// <param name="Rank">Average rank of the five heroes in the line-up. Craft is their average tech level.</param>
sealed partial record DayProgress(int Day, double Pages, double Again, double Rank, double Craft, double Heroes)
{
    /// <summary>
    /// The share by which real progress may be lower than the goal. A difference of one is always allowed.
    /// </summary>
    const double Share = 0.2;

    /// <summary>Averages such as 5.6 aren't exact, so a value that is just a fifth lower could seem lower.</summary>
    const double Inexact = 0.01;

    const int PagesOfTale = 3;

    double Tales => Pages / PagesOfTale + Again;

    public static IReadOnlyList<DayProgress> Goals { get; } =
    [
        .. from line in File.ReadLines(Path.Combine(FolderFiles.Find("content"), "world", "economy.md"))
           let row = Row().Match(line)
           where row.Success
           let n = row.Groups.Values.Skip(1).Select(cell => int.Parse(cell.Value, CultureInfo.InvariantCulture))
               .ToArray()
           select new DayProgress(n[0], (n[1] - 1) * PagesOfTale + n[2], n[3], n[4], n[5], n[6]),
    ];

    /// <summary>
    /// The values of the real progress that are too low. Higher ones are right: some players are lucky, and others
    /// control their battles. The day on which the last stage is completed depends on luck, so from then on stages and
    /// challenge levels count together.
    /// </summary>
    public IEnumerable<string> FindShortfalls(DayProgress life)
    {
        (string What, double Said, double Is)[] all = [("pages", Pages, life.Pages),
            ("tales, those told again too", Tales, Again > 0 ? life.Tales : Tales),
            ("rank", Rank, life.Rank), ("craft", Craft, life.Craft), ("heroes", Heroes, life.Heroes)];
        return from one in all
               where one.Said - one.Is > Math.Max(1, one.Said * Share) + Inexact
               select $"{one.What}: {one.Is:0.#} in place of {one.Said}";
    }

    [GeneratedRegex(@"^\| (\d+) \| (\d+)-(\d+) \| (\d+) \| (\d+) / (\d+) \| (\d+) \|")]
    private static partial Regex Row();
}
