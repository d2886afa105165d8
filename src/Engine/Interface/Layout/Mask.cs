namespace Fablemarch.Engine;

/// <summary>Cuts off what lies outside its rectangle: it is neither drawn nor touched.</summary>
public sealed class Mask : Widget
{
    /// <summary>Units beyond the edge that are still shown, for shadows and marks.</summary>
    public float Margin { get; set { field = value; Redraw(); } }

    protected override void OnShow() => Node.Mask = this;

    protected override void OnHide() => Node.Mask = null;
}
