namespace Fablemarch.Engine;

/// <summary>Cuts off what lies outside its rectangle, for the eye and for the finger.</summary>
public sealed class Mask : Widget
{
    /// <summary>Lets so much over the edge, for shadows and marks.</summary>
    public float Margin { get; set { field = value; Redraw(); } }

    protected override void OnShow() => Node.Mask = this;

    protected override void OnHide() => Node.Mask = null;
}
