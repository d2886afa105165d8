namespace Fablemarch.Engine;

/// <summary>Clips its children: what lies outside its rectangle is neither drawn nor touchable.</summary>
public sealed class Mask : Widget
{
    /// <summary>
    /// Width of a border outside the rectangle in which children are still drawn, for shadows and marks.
    /// </summary>
    public float Margin { get; set { field = value; Redraw(); } }

    protected override void OnShow() => Node.Mask = this;

    protected override void OnHide() => Node.Mask = null;
}
