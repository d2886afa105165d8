/*
 * Turns the words a user asks for into names of stages. A name is a mode or number, then details,
 * joined by hyphens; Worker splits it again to choose and set up the battle.
 */
using System.Globalization;

namespace Fablemarch.Balance;

static class Stages
{
    public const string Bridge = "bridge", Colossal = "colossal", March = "march", Green = "green", Evening = "evening",
        Decisions = "decisions", Months = "months", Odds = "odds", People = "people", Stones = "stones", Rankings = "rankings",
        Records = "records", Garden = "garden", Limits = "limits";

    /// <summary>
    /// The order counts: Worker takes a letter's index as the class, 0 for E and 5 for S.
    /// </summary>
    public const string Classes = "EDCBAS";

    /// <summary>
    /// Levels can't exceed 9 as long as Worker reads a challenge's level from a single digit.
    /// </summary>
    const int All = 15, Pages = 3, Levels = 9, Places = 6;

    /// <summary>
    /// Keys into the server's SuperMonsters; with six ranks they make 30 stages.
    /// </summary>
    static readonly int[] SummonRows = [9400, 9410, 9420, 9430, 9440];

    static IEnumerable<int> Tales => Enumerable.Range(1, All);

    /// <summary>
    /// Words are tried first, then anything with a hyphen passes unchecked, then a bare number
    /// gives its pages: "3" becomes 3-1, 3-2 and 3-3. Anything else throws, even a word with a
    /// space before it. Duplicates stay.
    /// </summary>
    public static string[] Named(string wanted) => [.. wanted.Split(',').SelectMany(one => one switch
    {
        "pages" => Tales.SelectMany(PagesOf),
        "challenges" => Tales.SelectMany(ChallengesOf),
        "all" => Tales.SelectMany(PagesOf).Concat(Tales.SelectMany(ChallengesOf)),
        "bridge" => [$"{Bridge}-1"],
        March => from place in Enumerable.Range(1, Places) from letter in Classes select $"{March}-{place}-{letter}",
        "colossals" =>
            from rank in Enumerable.Range(1, Classes.Length) from row in SummonRows select $"{Colossal}-{row}-{rank}",
        "green" => Season.Days.Select(day => $"{Green}-{day}"),
        People => Balance.People.Names.Select(name => $"{People}-{name}"),
        Rankings => Balance.People.Names.Select(name => $"{Rankings}-{name}"),
        Records => [Records],
        Limits => [Limits],
        Months => [$"{Months}-30"],
        Evening => Classes.Select(letter => $"{Evening}-{letter}"),
        Decisions => Tales.SelectMany(PagesOf).Select(page => $"{Decisions}-{page}"),
        Odds => Tales.Skip(1).SelectMany(PagesOf).Select(page => $"{Odds}-{page}"),
        _ when one.Contains('-') => [one],
        _ when int.TryParse(one, NumberStyles.None, CultureInfo.InvariantCulture, out int stage) => PagesOf(stage),
        _ => throw new FormatException($"{one}: there is no such stage"),
    })];

    static IEnumerable<string> PagesOf(int stage) => Enumerable.Range(1, Pages).Select(page => $"{stage}-{page}");

    /// <summary>
    /// The c tells a challenge from a page: "3-c2" is level 2 of stage 3.
    /// </summary>
    static IEnumerable<string> ChallengesOf(int stage) =>
        Enumerable.Range(1, Levels).Select(level => $"{stage}-c{level}");
}
