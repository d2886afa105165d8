namespace Fablemarch.Engine;

/// <summary>
/// Shows one label of each visible child in the same font size: the largest one in which all of them fit.
/// </summary>
public sealed class SharedTextSize : Widget
{
    readonly List<Label> labels = [];

    /// <summary>Path from each child to its label, or from each row of its <see cref="Rows"/>.</summary>
    public string Part { get; set; } = "Name";

    /// <summary>Path from each child to the list in which its labels are, if it has several.</summary>
    public string Rows { get; set; } = "";

    protected override void OnLate()
    {
        labels.Clear();
        foreach (var child in Object.Children)
            if (Rows.Length == 0) Add(child);
            else if (child.Active && child.Find(Rows) is { } rows)
                foreach (var row in rows.Children) Add(row);
        float shared = float.MaxValue;
        foreach (var label in labels) shared = MathF.Min(shared, label.OwnFit);
        foreach (var label in labels) label.Limit = shared;
    }

    void Add(SceneObject row)
    {
        if (row.Active && row.Get<Label>(Part) is { } label) labels.Add(label);
    }
}
