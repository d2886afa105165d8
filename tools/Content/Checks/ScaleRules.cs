using System.Globalization;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Reports numbers that are more than three times as large as all others of their kind, or less than a third of them: their decimal point may be at the
/// wrong place. A row in which such a number is right says why in its <c>note</c>. In figures, only numbers that are too large are reported, because a
/// part may be very near the middle.
/// </summary>
public sealed class ScaleRules(World world, Faults faults) : RuleBook(world, faults)
{
    const int FewestNumbers = 6; // Fewer numbers say nothing about what is usual.
    const float LargestStep = 3;
    const string Figures = "figures";

    /// <summary>Names of members that hold an ID or a choice instead of an amount.</summary>
    static readonly string[] ids = ["id", "units", "select", "stage", "direction_kind"];

    /// <summary>All numbers above 0, by file and names of the members in which they are.</summary>
    readonly Dictionary<string, List<Node>> _kinds = [];

    public override void Check()
    {
        foreach (string file in World.Names("world", "*.json")) Walk(World[file], file);
        foreach (string file in World.Names(Figures, "*.json")) Walk(World.Look($"{Figures}/{file}"), Figures);
        foreach (var (kind, numbers) in _kinds.Where(pair => pair.Value.Count >= FewestNumbers))
        {
            Node[] ordered = [.. numbers.OrderBy(number => number.Number)];
            Compare(ordered[^1], ordered[^1].Number / ordered[^2].Number, "larger");
            if (!kind.StartsWith(Figures, StringComparison.Ordinal)) Compare(ordered[0], ordered[1].Number / ordered[0].Number, "smaller");
        }
    }

    void Walk(Node at, string kind)
    {
        bool isInUnnamedList = at.Parent is { Kind: NodeKind.List, Parent.Kind: NodeKind.List }; // A row whose columns have no names.
        if (at.Kind == NodeKind.Number && at.Number > 0 && !isInUnnamedList && !ids.Contains(NameOf(at)))
        {
            if (!_kinds.TryGetValue(kind, out var numbers)) _kinds[kind] = numbers = [];
            numbers.Add(at);
        }
        // Only rows of one kind are compared: the value of a buff can be a percentage or a number of seconds.
        var own = at.Inside.FirstOrDefault(member => member is { Name: "kind", IsText: true });
        foreach (var one in at.Inside) Walk(one, $"{kind}.{own?.Value}.{one.Name}");
    }

    void Compare(Node number, float factor, string than) =>
        Need(factor <= LargestStep || HasNote(number), number, string.Create(CultureInfo.InvariantCulture,
            $"{number.Value} is {factor:0.#} times {than} than any other {NameOf(number)}: correct it, or write a note why"));

    /// <summary>Whether the number's row, or a group around it, has a note.</summary>
    static bool HasNote(Node? at) => at != null && (at.Inside.Any(member => member.Name == "note") || HasNote(at.Parent));

    /// <summary>Name of the member that holds the number, also if it is in a list.</summary>
    static string NameOf(Node? at) => at == null || at.Name != "" ? at?.Name ?? "" : NameOf(at.Parent);
}
