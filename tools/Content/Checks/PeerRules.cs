using System.Globalization;
using System.Runtime.CompilerServices;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Compares each row with the rows of its table that are most like it. Reports a number that is over three times as
/// large as theirs or less than a third, and a member that all of them have and the row lacks. A row in which such a
/// number is right says why in its <c>note</c>; a member that a row is meant to lack is 0 there.
/// </summary>
public sealed class PeerRules(World world, Faults faults) : RuleBook(world, faults)
{
    const int FewestRows = 5, Reach = 200, Peers = 8, PeersOfNumbers = 5, FewestPeers = 3, LongestList = 10,
        KindWeight = 4;
    const float LargestStep = 1.0986f; // Logarithm of 3.

    /// <summary>
    /// Names of members that hold IDs, choices or places in an order. They tell which rows are alike, but have no size.
    /// </summary>
    static readonly HashSet<string> choices =
    [
        "id", "kind", "type", "race", "sex", "feature", "stage", "target", "sort", "rank", "position", "division",
        "pattern_id", "image_id",
        "hit_kind", "buff1", "buff2", "own_buff", "buffs", "resistance", "mods", "items", "hero_dec_group", "hero",
        "hero_id", "unit",
        "units", "actors", "skill_index", "list_id", "i", "p", "round", "place", "event", "spray", "reward",
        "reward_kind", "clear_world",
        "select", "background", "direction_kind", "parent_id", "left_hero", "right_hero", "x", "z", "friendly", "world",
        "league", "defence",
        "summon", "conquest", "competition", "plug", "lineup", "formation", "chain", "research", "linked_heroes",
        "map_face", "left",
        "right", "b_p_id", "b_p_c_id", "tutorial_sort", "next", "week",
    ];

    /// <summary>
    /// Names of numbers whose unit depends on another member: the value of a buff can be a percentage or a number of
    /// hits.
    /// </summary>
    static readonly HashSet<string> measures = ["value", "value1", "value2", "count", "reward_value"];
    /// <summary>Names of the members that decide on the unit. The first counts that a table has.</summary>
    static readonly string[] units = ["reward_kind", "reward", "kind", "type"];

    /// <summary>Effects of skills. Many skills have none.</summary>
    static readonly HashSet<string> optional = ["buff1", "buff2", "own_buff"];

    /// <summary>A member of a row. Equal values have the same code; a row without the member has code 0.</summary>
    readonly record struct Cell(Node At, int Code, float Amount, float Logarithm)
    {
        public bool Exists => Code > 0;
        public bool IsAmount => Amount != 0;
    }

    readonly Dictionary<string, List<(Node At, Dictionary<string, Cell> Cells)>> _tables = [];
    readonly Dictionary<string, int> _codes = [];

    /// <summary>Whether the numbers of a member are IDs, choices or places in an order instead of amounts.</summary>
    public static bool IsChoice(string member) => choices.Contains(member);

    public override void Check()
    {
        foreach (string file in World.Names("world", "*.json").Where(file => file is not ("talk" or "reviews")))
            Walk(World[file], file);
        foreach (var table in _tables.Values.Where(rows => rows.Count >= FewestRows)) Compare(table);
    }

    /// <summary>Collects all groups that are in lists, those in lists of the same name as one table.</summary>
    void Walk(Node at, string table)
    {
        if (at.Kind == NodeKind.List)
            foreach (var row in at.Items.Where(item => item.Kind == NodeKind.Group))
            {
                if (!_tables.TryGetValue(table, out var rows)) _tables[table] = rows = [];
                var cells = new Dictionary<string, Cell>();
                Read(row, "", cells);
                rows.Add((row, cells));
            }
        foreach (var one in at.Inside) Walk(one, $"{table}.{one.Name}");
    }

    void Read(Node group, string path, Dictionary<string, Cell> cells)
    {
        int index = 0;
        foreach (var one in group.Inside.Where(one => !Unread.Notes.Contains(one.Name)))
        {
            string name = path + (one.Name != "" ? one.Name : index++.ToString(CultureInfo.InvariantCulture));
            bool isChoice = choices.Contains(one.Name), isText = one["eng"].Exists;
            bool isPair = one.Kind == NodeKind.List && one.Items.Count is > 0 and <= LongestList
                && one.Items.All(item => item.Kind == NodeKind.Number);
            if (one.Kind == NodeKind.Number && !isChoice) cells[name] = AmountOf(one);
            else if (one.Items.Count > 0 && one.Items.All(IsThings))
                for (int i = 0; i < one.Items.Count; i++) cells[$"{name}.{i}.count"] = AmountOf(one.Items[i].Items[1]);
            else if (!isChoice && (isPair || one.Kind == NodeKind.Group && !isText)) Read(one, name + ".", cells);
            else cells[name] = new(one, CodeOf(group["eng"].Exists ? "" : one.Value), 0, 0);
        }
    }

    /// <summary>Whether a value is a pair of an ID and how many of this thing.</summary>
    static bool IsThings(Node value) =>
        value is { Kind: NodeKind.List, Items: [{ Kind: NodeKind.Number }, { Kind: NodeKind.Number }] };

    Cell AmountOf(Node number) => new(number, CodeOf(number.Value), number.Number, MathF.Log(MathF.Abs(number.Number)));

    /// <summary>
    /// Lists and translated texts have no value, so all have the same code: what matters is whether a row has them.
    /// </summary>
    int CodeOf(string value)
    {
        if (!_codes.TryGetValue(value, out int code)) _codes[value] = code = _codes.Count + 1;
        return code;
    }

    void Compare(List<(Node At, Dictionary<string, Cell> Cells)> rows)
    {
        string[] names = [.. rows.SelectMany(row => row.Cells.Keys).Distinct()];
        Cell[][] cells = [.. rows.Select(row => names.Select(name => row.Cells.GetValueOrDefault(name)).ToArray())];
        int unit = Array.IndexOf(names, units.FirstOrDefault(names.Contains));
        float[] weights = [.. names.Select(name => name is "kind" or "type" ? KindWeight : 1f)];
        // Numbers that may be negative have no size: one can be near 0.
        bool[] hasSize = [.. names.Select((name, n) =>
            measures.Contains(name) || cells.Count(row => row[n].Amount < 0) < 2)];
        var apart = new float[rows.Count];
        for (int i = 0; i < rows.Count; i++)
        {
            var row = cells[i];
            if (i > 0 && row.Zip(cells[i - 1]).All(pair => pair.First.Code == pair.Second.Code)) continue;
            int first = Math.Max(0, i - Reach), last = Math.Min(rows.Count - 1, i + Reach);
            Measure(cells, i, first, last, weights, apart);
            for (int n = 0; n < names.Length; n++)
            {
                var cell = row[n];
                string name = names[n].Split('.')[^1];
                if (!cell.Exists && !optional.Contains(name))
                {
                    if (!HavePeers(cells, n, first, last, weights[n], apart)) continue;
                    var peers = Nearest(cells, i, n, first, last, weights[n], apart, Peers, static _ => true);
                    Need(false, rows[i].At, $"{names[n]} is missing, but {Say(peers)} have it: add it, or write 0");
                }
                else if (cell.IsAmount && hasSize[n])
                {
                    bool isMeasure = unit >= 0 && measures.Contains(name);
                    bool IsPeer(int j) => cells[j][n].IsAmount && (!isMeasure || cells[j][unit].Code == row[unit].Code);
                    var peers = Nearest(cells, i, n, first, last, weights[n], apart, PeersOfNumbers, IsPeer);
                    if (peers.Count < FewestPeers
                        || peers.Exists(j => IsNear(cell, cells[j][n]) && !IsExplained(cells[j][n].At)))
                    {
                        continue;
                    }
                    bool isOrdinary = Enumerable.Range(0, rows.Count)
                        .Count(j => cells[j][n].Code == cell.Code && IsPeer(j)) > FewestPeers;
                    string theirs = string.Join(", ", peers.Select(j => cells[j][n].At.Value));
                    Need(isOrdinary || IsExplained(cell.At), cell.At,
                        $"{names[n]} is {cell.At.Value}, but {theirs} in {Say(peers)}, "
                            + $"which are most like this row: correct it, or write a note that says why it is {cell.At.Value}");
                }
            }
        }

        string Say(List<int> peers) =>
            string.Join(", ",
                peers.Select(j => rows[j].At["id"] is { Exists: true } id ? id.Value : $"line {rows[j].At.Line}"));
    }

    // PERF: without this attribute, the three loops over all pairs of rows take half a second of the build, because
    // they run only once.
    const MethodImplOptions AtOnce = MethodImplOptions.AggressiveOptimization;

    /// <summary>Measures how far a row is from each of the others.</summary>
    [MethodImpl(AtOnce)]
    static void Measure(Cell[][] cells, int row, int first, int last, float[] weights, float[] apart)
    {
        for (int j = first; j <= last; j++)
        {
            // Of rows that are equally alike, the nearest counts.
            apart[j] = j == row ? float.PositiveInfinity : Math.Abs(row - j) * 1e-5f;
            for (int n = 0; n < weights.Length; n++) apart[j] += Distance(cells[row][n], cells[j][n], weights[n]);
        }
    }

    /// <summary>Whether the rows that are most like one without a member all have it.</summary>
    [MethodImpl(AtOnce)]
    static bool HavePeers(Cell[][] cells, int member, int first, int last, float weight, float[] apart)
    {
        float nearestWithout = float.PositiveInfinity;
        for (int j = first; j <= last; j++)
            if (!cells[j][member].Exists) nearestWithout = MathF.Min(nearestWithout, apart[j]);
        int nearer = 0;
        for (int j = first; j <= last; j++)
            if (cells[j][member].Exists && apart[j] - weight < nearestWithout) nearer++;
        return nearer >= Peers;
    }

    /// <summary>Finds the rows that are most like one, nearest first, if a member doesn't count.</summary>
    [MethodImpl(AtOnce)]
    static List<int> Nearest(Cell[][] cells, int row, int member, int first, int last, float weight, float[] apart,
        int count, Func<int, bool> isPeer)
    {
        List<int> found = [];
        List<float> distances = [];
        for (int j = first; j <= last; j++)
        {
            float distance = apart[j] - Distance(cells[row][member], cells[j][member], weight);
            if (j == row || found.Count == count && distance >= distances[^1] || !isPeer(j)) continue;
            int at = found.Count;
            while (at > 0 && distances[at - 1] > distance) at--;
            found.Insert(at, j);
            distances.Insert(at, distance);
            if (found.Count <= count) continue;
            found.RemoveAt(count);
            distances.RemoveAt(count);
        }
        return found;
    }

    /// <summary>From 0 for equal cells to the weight for cells that have nothing in common.</summary>
    static float Distance(in Cell one, in Cell other, float weight) =>
        one.Code == other.Code ? 0
        : one.IsAmount && other.IsAmount ? MathF.Min(weight, MathF.Abs(one.Logarithm - other.Logarithm))
        : weight;

    static bool IsNear(in Cell one, in Cell other) =>
        one.Amount * other.Amount > 0 && MathF.Abs(one.Logarithm - other.Logarithm) <= LargestStep;
}
