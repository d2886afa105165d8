using Fablemarch.Content.Languages;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Checks;

/// <summary>
/// Finds cells that were copied from another row and not adapted: a text, name or picture that two rows share, although
/// every other row of the table has its own. If it belongs to both, the <c>note</c> of the second names the first.
/// </summary>
public sealed class CopyRules(World world, Faults faults) : RuleBook(world, faults)
{
    // Up to one of 25 cells may be a mistake; if more are equal, cells of this column are not unique.
    const int FewestRows = 8, FewestTexts = 5, LeastShare = 25;
    const int ShortLatin = 12, ShortSigns = 5; // Short texts of the interface, such as "Read", may well be equal.

    /// <summary>Names of members whose numbers are compared like texts.</summary>
    static readonly string[] references = ["image_id", "default_item", "thing", "tutorial_sort", "hero", "info",
        "target"];

    /// <summary>Values of each column, by file, table and member.</summary>
    readonly Dictionary<string, List<(Node At, Node Row)>> _columns = [];

    public override void Check()
    {
        foreach (string file in World.Names("world", "*.json")) Walk(World[file], file);
        foreach (string file in World.Names("world/texts", "*.json"))
            foreach (var (key, text) in World[$"texts/{file}"].Members)
                ReadText(text, $"texts/{file}", ShortLatin, ShortSigns);
        var copies = new Dictionary<(Node Row, Node Other), List<string>>();
        foreach (var column in _columns.Values.Where(cells =>
            cells.Count >= (Texts.Languages.Contains(cells[0].At.Name) ? FewestTexts : FewestRows)))
        {
            var shared = column.GroupBy(cell => cell.At.Value).Where(cells => cells.Count() > 1).ToList();
            if (shared.Sum(cells => cells.Count() - 1) > Math.Max(1, column.Count / LeastShare)) continue;
            foreach (var cells in shared)
                foreach (var (at, row) in cells.Skip(1))
                {
                    if (!copies.TryGetValue((row, cells.First().Row), out var members))
                        copies[(row, cells.First().Row)] = members = [];
                    members.Add(at.Name);
                }
        }
        foreach (var ((row, other), members) in copies.Where(copy => !IsMeant(copy.Key.Row, NameOf(copy.Key.Other))))
            Need(false, row,
                $"{string.Join(", ", members)} as in line {other.Line}, but other rows have their own: correct one of them, or write the note \"as {NameOf(other)}\"");
    }

    /// <summary>ID of the row that holds a node, or the key of a text.</summary>
    static string NameOf(Node at) =>
        at["id"] is { Exists: true } id
            ? id.Value
            : at.Parent is { Parent: not null } parent ? NameOf(parent) : at.Name;

    /// <summary>Whether a note of the row, or of the text in it, names the other row.</summary>
    static bool IsMeant(Node? row, string other) =>
        row != null
        && (row["note"].Value.Split(' ', ',', ';', ':').Contains(other)
            || row.Parent?.Kind == NodeKind.Group && IsMeant(row.Parent, other));

    void Walk(Node at, string table)
    {
        if (at.Kind == NodeKind.List)
            foreach (var row in at.Items.Where(item => item.Kind == NodeKind.Group)) Read(row, table);
        foreach (var one in at.Inside) Walk(one, $"{table}.{one.Name}");
    }

    void Read(Node row, string table)
    {
        if (row["eng"].Exists) ReadText(row, table, 0, 0);
        foreach (var one in row.Inside.Where(one =>
            !Unread.Notes.Contains(one.Name) && !Texts.Languages.Contains(one.Name)))
            if (one.Kind == NodeKind.Group) Read(one, $"{table}.{one.Name}");
            else if (one.IsText || references.Contains(one.Name)) Add(one, $"{table}.{one.Name}", row);
    }

    void ReadText(Node text, string table, int shortLatin, int shortSigns)
    {
        foreach (string language in Texts.Languages)
            if (text[language] is { IsText: true } words
                && words.Value.Length >= (language is "eng" or "spa" ? shortLatin : shortSigns))
            {
                Add(words, $"{table}.{language}", text);
            }
    }

    void Add(Node at, string column, Node row)
    {
        if (at.Value is "" or "0") return;
        if (!_columns.TryGetValue(column, out var cells)) _columns[column] = cells = [];
        cells.Add((at, row));
    }
}
