using System.Globalization;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>How far somebody is after a day: as <c>content/world/economy.md</c> promises it to whoever plays half an hour, or as he is.</summary>
/// <param name="Pages">All that he has told, from the first tale on.</param>
/// <param name="Again">Tales that he has told again.</param>
/// <param name="Rank">Of his five, on average, as their craft.</param>
sealed partial record Promise(int Day, double Pages, double Again, double Rank, double Craft, double Heroes)
{
    /// <summary>So far a life may differ, and by one where a fifth is less.</summary>
    const double Share = 0.2;

    const int PagesOfTale = 3;

    double Tales => Pages / PagesOfTale + Again;

    public static IReadOnlyList<Promise> All { get; } =
    [
        .. from line in File.ReadLines(Path.Combine(FolderFiles.Find("content"), "world", "economy.md"))
           let row = Row().Match(line)
           where row.Success
           let n = row.Groups.Values.Skip(1).Select(cell => int.Parse(cell.Value, CultureInfo.InvariantCulture)).ToArray()
           select new Promise(n[0], (n[1] - 1) * PagesOfTale + n[2], n[3], n[4], n[5], n[6]),
    ];

    /// <summary>Of a real life: what is too little or too much. The day on which the last tale ends is
    /// luck, so those told again count once some are promised.</summary>
    public IEnumerable<string> Misses(Promise life)
    {
        (string What, double Said, double Is)[] all = [("pages", Pages, life.Pages), ("tales, those told again too", Tales, Again > 0 ? life.Tales : Tales),
            ("rank", Rank, life.Rank), ("craft", Craft, life.Craft), ("heroes", Heroes, life.Heroes)];
        return from one in all
               where Math.Abs(one.Is - one.Said) > Math.Max(1, one.Said * Share)
               select $"{one.What}: {one.Is:0.#} in place of {one.Said}";
    }

    [GeneratedRegex(@"^\| (\d+) \| (\d+)-(\d+) \| (\d+) \| (\d+) / (\d+) \| (\d+) \|")]
    private static partial Regex Row();
}
