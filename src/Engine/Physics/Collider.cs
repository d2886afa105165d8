namespace Fablemarch.Engine;

/// <summary>What bodies, triggers and queries meet.</summary>
public sealed class Collider : Area
{
    /// <summary>A trigger holds nobody up; it is still touched and found.</summary>
    public bool Trigger { get; set; }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
