/*
 * Checks that the requirements read from a table row cover its condition columns and that no two
 * of them count the same thing. The test builds a row with a different number in nearly every
 * column, lets Requirements turn it into conditions, and asks each for its count. CountingPlayer
 * answers from number ranges that are kept apart, so two conditions with an equal count point to a
 * mix-up.
 */
using System.Runtime.CompilerServices;

namespace Fablemarch.Rules.Tests;

public sealed class RequirementsTests
{
    /// <param name="first">First column with a condition.</param>
    [TestCase("click_school", "clear_world", "exp")]
    [TestCase("research", "sync", "item_count3")]
    public void Each_condition_in_a_row_is_checked_and_counts_something_else(string table, string first, string last)
    {
        // The path starts at the folder of this source file, so the working directory of the test
        // run doesn't matter.
        string columns = File.ReadAllText(Path.Combine(Folder(), "../../content/built/tables/columns.csv"));
        // The comma after the name keeps a table apart from others whose names begin alike. Single
        // fails if the table has no line or several.
        string[] names =
            columns.Split('\n').Single(line => line.StartsWith($"{table},", StringComparison.Ordinal)).Split(',')[1..];
        // The first column gets 101, the next 102 and so on. Conditions that ask for the same kind
        // of thing thus ask for different ids and get different counts.
        var row = new TableReader(table,
            string.Join(',',
                names.Select((name, i) =>
                    name is "clear_league" or "clear_summon" or "clear_conquest" ? "B" : $"{101 + i}")), columns);
        Assert.That(row.Read());
        var all = (table == "research" ? Requirements.OfResearch(row) : Requirements.OfClickSchool(row)).All;
        string[] conditions = names[Array.IndexOf(names, first)..(Array.IndexOf(names, last) + 1)];
        // The order doesn't matter here, but a column without a condition fails as well as a
        // condition without a column.
        Assert.That(all.Select(one => one.Column), Is.EquivalentTo(conditions.Where(name => !IsPart(name))));
        var player = new CountingPlayer();
        // Counts of 0 and 1 are left out, because several conditions may share them.
        Assert.That(all.Select(one => one.Count(player, player)).Where(count => count > 1), Is.Unique);
    }

    /// <summary>Whether a column belongs to the condition beside it.</summary>
    static bool IsPart(string column) =>
        column == "clear_summon_id" || column.EndsWith("_grade", StringComparison.Ordinal)
        || column.Contains("_count", StringComparison.Ordinal);

    /// <summary>
    /// The compiler fills in the path of this file when the argument is omitted, so callers must
    /// not pass one.
    /// </summary>
    static string Folder([CallerFilePath] string here = "") => Path.GetDirectoryName(here)!;

    /// <summary>A player with a different number of each thing.</summary>
    sealed class CountingPlayer : IPlayerInventory, IPlayerRecords
    {
        /// <summary>
        /// Records count from 1000 and the school from 5000 in steps of 7, which keeps both apart
        /// from each other and from the ranges below.
        /// </summary>
        public RecordInfo Records { get; } = Fill(new RecordInfo(), 1000);
        public SchoolInfo School { get; } = Fill(new SchoolInfo(), 5000);
        public int Gold => 10;
        public int Chip => 11;
        public int BallSuper => 12;
        public int Exp => 13;

        public bool HasHero(int id) => true;
        public bool HasHeroForSkin(int skin) => true;
        public bool HasCleared(int stage) => true;
        public bool HasClearedChallenge(int level) => true;
        public int CountMod(int id) => 10_000 + id;
        public int CountItem(int id) => 20_000 + id;
        public int CountSpray(int id) => 30_000 + id;
        public int GetModRankCount(int rank) => 40_000 + rank;
        public int GetSprayRankCount(int rank) => 50_000 + rank;
        public int GetSkinRankCount(int rank) => 60_000 + rank;
        /// <summary>
        /// Rank and grade both enter the number, so a condition that mixes them up gets another
        /// count: rank 103 and grade 104 give 173,104.
        /// </summary>
        public int GetItemRankGradeCount(int rank, int grade) => 70_000 + 1000 * rank + grade;
        public bool IsAllClickSchoolSortClear(int sort) => true;

        /// <summary>
        /// T must be a class, because SetValue would change only a boxed copy of a struct.
        /// </summary>
        static T Fill<T>(T counts, int first) where T : class
        {
            foreach (var (i, count) in typeof(T).GetProperties().Index())
                if (count.PropertyType == typeof(int) && count.CanWrite) count.SetValue(counts, first + 7 * i);
            return counts;
        }
    }
}
