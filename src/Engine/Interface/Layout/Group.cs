namespace Fablemarch.Engine;

/// <summary>Sets the opacity of its object and all below it, or lets touches pass through them.</summary>
public sealed class Group : Widget
{
    public float Alpha { get; set { field = value; Redraw(); } } = 1;

    /// <summary>
    /// Whether the group fades as one picture, so that elements behind others don't shine through. This needs an extra
    /// picture in memory while it fades.
    /// </summary>
    public bool Whole { get; set { field = value; Redraw(); } }

    public bool Touchable { get; set { field = value; Redraw(); } } = true;

    protected override void OnShow() => Node.Group = this;

    protected override void OnHide() => Node.Group = null;
}
