namespace Fablemarch.Engine;

/// <summary>Moves its object over the ground with a velocity. It slides along solid colliders.</summary>
public sealed class Body : Component
{
    /// <summary>Metres a second. The height is ignored: whatever flies or falls is moved by its own code.</summary>
    public Vector3 Velocity { get; set; }

    /// <summary>Whether other code moves it. Then it neither follows its velocity nor gives way.</summary>
    public bool Kinematic { get; set; }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
