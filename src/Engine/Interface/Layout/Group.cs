namespace Fablemarch.Engine;

/// <summary>Makes everything on it and below it fade as one, or lets touches pass through.</summary>
public sealed class Group : Widget
{
    public float Alpha { get; set { field = value; Redraw(); } } = 1;

    /// <summary>Fades as one picture, so that nothing shines through what lies on it. It costs a picture of its own while it fades.</summary>
    public bool Whole { get; set { field = value; Redraw(); } }

    public bool Touchable { get; set { field = value; Redraw(); } } = true;

    protected override void OnShow() => Node.Group = this;

    protected override void OnHide() => Node.Group = null;
}
