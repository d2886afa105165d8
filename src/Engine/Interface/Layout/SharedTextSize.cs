namespace Fablemarch.Engine;

/// <summary>Shows one label of each visible child in the same font size: the largest one in which all of them fit.</summary>
public sealed class SharedTextSize : Widget
{
    /// <summary>Path from each child to its label.</summary>
    public string Part { get; set; } = "Name";

    protected override void OnLate()
    {
        float shared = float.MaxValue;
        foreach (var child in Object.Children)
            if (child.Active && child.Get<Label>(Part) is { } label) shared = MathF.Min(shared, label.OwnFit);
        foreach (var child in Object.Children)
            if (child.Get<Label>(Part) is { } label) label.Limit = shared;
    }
}
