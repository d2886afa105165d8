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

    /// <summary>
    /// Distance from the object's position to the place where it should be drawn. Bodies move in steps, which are far
    /// apart in slow motion: what is drawn glides from one step to the next.
    /// </summary>
    public Vector3 Lag => LastMove.AtHeight(0) * (Loop.Clock.StepShare - 1);

    /// <summary>Movement in the last physics step.</summary>
    internal Vector2 LastMove { get; set; }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
