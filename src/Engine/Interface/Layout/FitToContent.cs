namespace Fablemarch.Engine;

/// <summary>Sets the width, the height or both of a rectangle to the size of its content.</summary>
public sealed class FitToContent : Widget
{
    public bool Width { get; set; }

    public bool Height { get; set; } = true;

    public Vector2 Least { get; set; }

    public Vector2 Most { get; set; } = new(float.MaxValue);

    protected override void OnShow() => Node.FitToContent = this;

    protected override void OnHide() => Node.FitToContent = null;

    internal void Apply()
    {
        if ((Node.Layout.OrNull() ?? Object.Get<IMeasurable>()) is not { } content) return;
        var size = Rect.Size;
        var wanted = Vector2.Clamp(content.Measure(Width ? Most.X : size.X), Least, Most);
        wanted = new(Width ? wanted.X : size.X, Height ? wanted.Y : size.Y);
        if (wanted != size) Rect.Size = wanted;
    }
}
