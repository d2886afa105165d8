namespace Fablemarch.Engine;

/// <summary>An area that bodies, triggers and queries can hit.</summary>
public sealed class Collider : Area
{
    /// <summary>Whether bodies can pass through it. It is still touched and found by queries.</summary>
    public bool Trigger { get; set; }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
