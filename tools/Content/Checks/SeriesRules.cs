using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Finds a number that is out of order in a list which rises or falls from end to end without it, such as prices and
/// rewards by level. If the order is broken on purpose, the row says why in its <c>note</c>.
/// </summary>
public sealed class SeriesRules(World world, Faults faults) : RuleBook(world, faults)
{
    const int Shortest = 4, FewestDifferent = 5, FewestRows = 8;
    const float LargestStep = 3;

    public override void Check()
    {
        foreach (string file in World.Names("world", "*.json")) Walk(World[file]);
        // The first value is for the pages, the others for the levels of the tale told again.
        foreach (var stage in Rows.Stages.Values)
            for (int n = 0; n < 2; n++)
                InOrder([.. stage["challenge_value"].Items.Skip(1)],
                    value => int.TryParse(value.Value.Split(';').ElementAtOrDefault(n), out int asked) ? asked : 0);
    }

    void Walk(Node at)
    {
        foreach (var one in at.Inside) Walk(one);
        List<Node> inside = [.. at.Inside.Where(one => one.Name != "note")];
        // A list, or a group such as {"E": 1, "D": 1.3}.
        bool isByGrade = inside.TrueForAll(one => one.Name.Length <= 1);
        if (isByGrade && !PeerRules.IsChoice(at.Name) && inside.TrueForAll(one => one.Kind == NodeKind.Number))
            InOrder(inside, one => one.Number);
        if (at.Kind == NodeKind.List && inside.TrueForAll(row => row.Kind == NodeKind.Group)) Columns(inside);
        if (at.Kind == NodeKind.List && inside.Count >= FewestRows)
            for (int n = 0; inside.TrueForAll(row => n < row.Items.Count && row.Items[n].Kind == NodeKind.Number); n++)
            {
                var column = inside.ConvertAll(row => row.Items[n]);
                InOrder(column, one => one.Number);
                Smooth(column);
            }
    }

    /// <summary>Checks the columns of a table that rise or fall with its rows.</summary>
    void Columns(List<Node> rows)
    {
        foreach (string name in rows.SelectMany(row => row.Inside.Select(cell => cell.Name)).Distinct()
            .Where(name => !PeerRules.IsChoice(name)))
            if (rows.ConvertAll(row =>
                row.Inside.FirstOrDefault(cell => cell.Name == name && cell.Kind == NodeKind.Number)).OfType<Node>()
                .ToList() is { Count: >= FewestRows } column)
            {
                InOrder(column, one => one.Number);
            }
    }

    /// <summary>
    /// Finds a number that is several times larger or smaller than the two beside it, in columns that begin anew
    /// somewhere.
    /// </summary>
    void Smooth(List<Node> column)
    {
        for (int i = 1; i < column.Count - 1; i++)
        {
            float before = column[i].Number / column[i - 1].Number, after = column[i].Number / column[i + 1].Number;
            Need(
                !(before > LargestStep && after > LargestStep || before < 1 / LargestStep && after < 1 / LargestStep)
                    || IsExplained(column[i]), column[i],
                    $"{column[i].Value} stands between {column[i - 1].Value} and {column[i + 1].Value}: correct it, or write a note that says why it is {column[i].Value}");
        }
    }

    void InOrder(List<Node> cells, Func<Node, float> read)
    {
        var numbers = cells.ConvertAll(cell => read(cell));
        if (numbers.Count < Shortest || numbers.Distinct().Count() < Math.Min(numbers.Count, FewestDifferent)) return;
        foreach (int direction in (int[])[1, -1])
        {
            var breaks = Enumerable.Range(1, numbers.Count - 1)
                .Where(i => (numbers[i] - numbers[i - 1]) * direction < 0)
                .ToList();
            if (breaks.Count != 1) continue;
            // One step goes back: either the number before it or the one after it is wrong.
            bool FitsWithout(int i) =>
                i == 0 || i == numbers.Count - 1 || (numbers[i + 1] - numbers[i - 1]) * direction >= 0;
            int wrong = FitsWithout(breaks[0] - 1) ? breaks[0] - 1 : breaks[0];
            Need(!FitsWithout(wrong) || IsExplained(cells[wrong]), cells[wrong],
                $"{numbers[wrong]} is out of order in {string.Join(", ", numbers)}: correct it, or write a note that says why it is {cells[wrong].Value}");
        }
    }
}
