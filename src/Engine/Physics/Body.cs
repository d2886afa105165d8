namespace Fablemarch.Engine;

/// <summary>Moves its object over the ground with a velocity. It slides along solid colliders.</summary>
public sealed class Body : Component
{
    Vector2 lastMove; // Movement in the last physics step, without pushes.
    PushGlide glide;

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
    public Vector3 Lag =>
        (lastMove * (Loop.Clock.StepShare - 1) - glide.FindRest(Loop.Clock.RealNow)).AtHeight(0);

    /// <summary>Remembers the movement of a physics step for <see cref="Lag"/>.</summary>
    /// <param name="length">Length of the movement for which the velocity is enough. Others have pushed the body over
    /// the rest.</param>
    internal void NoteMove(Vector2 way, float length)
    {
        float whole = way.Length();
        lastMove = whole > length ? way * (length / whole) : way;
        glide.Add(way - lastMove, Loop.Clock.RealNow);
    }

    protected override void OnShow() => Loop.Physics.Add(this);

    protected override void OnHide() => Loop.Physics.Remove(this);
}
