namespace Fablemarch.Engine;

/// <summary>Moves its object over the ground at a velocity, up to what is solid; there it slides along.</summary>
public sealed class Body : Component
{
    /// <summary>Metres a second. Height is left alone: whatever flies or falls is moved by its own code.</summary>
    public Vector3 Velocity { get; set; }

    /// <summary>A kinematic body stays where it is put: it neither follows its velocity nor gives way.</summary>
    public bool Kinematic { get; set; }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
