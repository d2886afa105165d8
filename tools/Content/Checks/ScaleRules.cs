using System.Globalization;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Reports numbers that are more than three times as large as all others of their kind, or less than a third of them:
/// their decimal point may be at the wrong place; and the only number of its kind below 0. A row in which such a number
/// is right says why in its <c>note</c>. In figures and scenery, only numbers that are too large are reported, because
/// a part may be very near the middle.
/// </summary>
public sealed class ScaleRules(World world, Faults faults) : RuleBook(world, faults)
{
    const int FewestNumbers = 6, FewestOfPay = 4; // Fewer numbers say nothing about what is usual.
    const float LargestStep = 3;
    const string Looks = "looks", Economy = "economy", Pay = "pay: ";

    /// <summary>Names of members that hold an ID or a choice instead of an amount.</summary>
    static readonly string[] ids = ["id", "units", "select", "stage", "direction_kind"];

    /// <summary>Files with numbers that may be below 0: changes of a value, and positions.</summary>
    static readonly string[] signed = ["buffs", "monsters", "stages", Looks];

    /// <summary>Names of members of figures that lead up or down.</summary>
    static readonly string[] directions = ["raise", "grip"];

    /// <summary>All numbers above 0, by file and names of the members in which they are.</summary>
    readonly Dictionary<string, List<Node>> _kinds = [];

    /// <summary>All numbers below 0, by file and names of the members in which they are.</summary>
    readonly Dictionary<string, List<Node>> _negative = [];

    public override void Check()
    {
        foreach (string file in World.Names("world", "*.json")) Walk(World[file], file);
        foreach (string file in World.Names("figures", "*.json")) Walk(World.Look($"figures/{file}"), Looks);
        foreach (string file in World.Names("stages", "stage_*.json")) Walk(World.Look($"stages/{file}"), Looks);
        foreach (var (kind, numbers) in _negative)
        {
            bool isUsual = signed.Contains(kind.Split('.')[0])
                && (numbers.Count > 1 || _kinds.GetValueOrDefault(kind, []).Count < FewestNumbers);
            Need(isUsual, numbers[0], $"{NameOf(numbers[0])} is {numbers[0].Value}, but no other is below 0");
        }
        foreach (var (kind, numbers) in _kinds.Where(pair =>
            pair.Value.Count >= (pair.Key.StartsWith(Pay, StringComparison.Ordinal) ? FewestOfPay : FewestNumbers)))
        {
            Node[] ordered = [.. numbers.OrderBy(number => number.Number)];
            Compare(ordered[^1], ordered[^1].Number / ordered[^2].Number, "larger");
            if (!kind.StartsWith(Looks, StringComparison.Ordinal))
                Compare(ordered[0], ordered[1].Number / ordered[0].Number, "smaller");
        }
    }

    void Walk(Node at, string kind)
    {
        if (at.Kind == NodeKind.Number && at.Number < 0
            && (!kind.StartsWith(Looks, StringComparison.Ordinal) || at.Name != "" && !directions.Contains(at.Name)))
        {
            Add(_negative, kind, at);
        }
        // A row whose columns have no names.
        bool isInUnnamedList = at.Parent is { Kind: NodeKind.List, Parent.Kind: NodeKind.List };
        if (at.Kind == NodeKind.Number && at.Number > 0 && !isInUnnamedList && !ids.Contains(NameOf(at)))
        {
            Add(_kinds, kind, at);
            // All modes pay much the same.
            if (kind.StartsWith(Economy, StringComparison.Ordinal)) Add(_kinds, Pay + NameOf(at), at);
        }
        // Only rows of one kind are compared: the value of a buff can be a percentage or a number of seconds.
        var own = at.Inside.FirstOrDefault(member => member is { Name: "kind", IsText: true });
        string inner = $"{kind}.{own?.Value}.";
        // Members of lists have no names, and all things of a scenery are of one kind.
        foreach (var one in at.Inside) Walk(one, one.Name == "" || at.Name == "things" ? inner : inner + one.Name);
    }

    static void Add(Dictionary<string, List<Node>> kinds, string kind, Node number)
    {
        if (!kinds.TryGetValue(kind, out var numbers)) kinds[kind] = numbers = [];
        numbers.Add(number);
    }

    void Compare(Node number, float factor, string than) =>
        Need(factor <= LargestStep || IsExplained(number), number, string.Create(CultureInfo.InvariantCulture,
            $"{number.Value} is {factor:0.#} times {than} than any other {NameOf(number)}: correct it, or write a note that says why it is {number.Value}"));

    /// <summary>Name of the member that holds the number, also if it is in a list.</summary>
    static string NameOf(Node? at) => at == null || at.Name != "" ? at?.Name ?? "" : NameOf(at.Parent);
}
