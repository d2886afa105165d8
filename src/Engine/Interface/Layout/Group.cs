namespace Fablemarch.Engine;

/// <summary>Makes everything on and below its object fade together, or lets touches pass through it.</summary>
public sealed class Group : Widget
{
    public float Alpha { get; set { field = value; Redraw(); } } = 1;

    /// <summary>Whether it fades as one picture, so that nothing shines through what lies on it. This takes an extra picture while it fades.</summary>
    public bool Whole { get; set { field = value; Redraw(); } }

    public bool Touchable { get; set { field = value; Redraw(); } } = true;

    protected override void OnShow() => Node.Group = this;

    protected override void OnHide() => Node.Group = null;
}
