using Fablemarch.Content.Sources;
using Fablemarch.Content.Tables;
using Fablemarch.Rules;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Checks that everything is counted that goals require. Game and server judge a row by the requirements that they read
/// in it; a requirement that they don't read would never be met.
/// </summary>
public sealed class CountRules(Builder built) : RuleBook(built.World, built.Faults)
{
    /// <summary>
    /// Beginnings of the names of requirements in research rows that are counted. All others are things to hand in.
    /// </summary>
    static readonly string[] deeds = ["total_", "clear_"];

    public override void Check()
    {
        Judge(GoalTables.Lesson, Requirements.OfClickSchool, lesson => lesson["goal"].Inside);
        Judge(GoalTables.Research, Requirements.OfResearch,
            research =>
                research.Inside.Where(one => deeds.Any(deed => one.Name.StartsWith(deed, StringComparison.Ordinal))));
        foreach (var entry in World["events"]["schedule"].Items)
            Need((EVENT_KIND)entry["event"].Whole is > EVENT_KIND.PUSH and var kind && Enum.IsDefined(kind), entry,
                $"the server doesn't count the condition of event {entry["event"].Value}");
    }

    /// <summary>Checks that something is counted for each requirement in a table's rows.</summary>
    /// <param name="asked">Returns the requirements of a source row. One requirement may read two names, such as a
    /// grade and whose it is.</param>
    void Judge(Table table, Func<Rules.TableReader, Requirements> read, Func<Node, IEnumerable<Node>> asked)
    {
        if (!built.Loaded.TryGetValue(table.Name, out var rows)) return;
        var row = new Rules.TableReader(table.Name, built.Output.Files[table.FileName],
            built.Output.Files["tables/columns.csv"]);
        foreach (var source in rows.Select(one => one.Source))
        {
            row.Read();
            var requirements = read(row).All;
            foreach (var one in asked(source).Where(one => one.Value is not ("0" or "")))
                Need(
                    requirements.Any(requirement =>
                        requirement.Column == "sort"
                        || one.Name.StartsWith(requirement.Column, StringComparison.Ordinal)), one,
                        $"the server doesn't count {one.Name}, so the goal {one.Value} can't be reached");
        }
    }
}
