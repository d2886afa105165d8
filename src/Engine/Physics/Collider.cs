namespace Fablemarch.Engine;

/// <summary>Area on the ground that stops bodies and that triggers and queries find.</summary>
public sealed class Collider : Area
{
    /// <summary>Whether bodies pass through the area. Overlaps are still reported, and queries still find it.</summary>
    public bool Trigger { get; set; }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
