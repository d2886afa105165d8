namespace Fablemarch.Engine;

/// <summary>Moves its object over the ground with a velocity. It slides along solid colliders.</summary>
public sealed class Body : Component
{
    /// <summary>
    /// Metres a second along the ground; the vertical part is ignored. Whatever flies or falls is moved by its own
    /// code.
    /// </summary>
    public Vector3 Velocity { get; set; }

    /// <summary>
    /// Whether other code moves the object. The body then ignores its velocity and isn't pushed by others.
    /// </summary>
    public bool Kinematic { get; set; }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
