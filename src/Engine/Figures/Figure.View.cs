namespace Fablemarch.Engine;

// Computes how far the figure is drawn turned towards the viewer, see ShowsFace.
public sealed partial class Figure
{
    float? view; // Angle at which the figure is drawn while it turns, see Turn. Null for that of its real direction.
    float turning; // Speed of this angle in radians per second.

    /// <summary>
    /// For a clip that turns the figure on the spot: share of its turn that is drawn (Body), and how far chest and head
    /// change their turn towards the viewer meanwhile, as a share of the drawn turn (Face). Null for other clips.
    /// </summary>
    (float Body, float Face)? turnOfClip;

    /// <summary>
    /// Lets the drawn figure follow its real direction softly. Must be called in each frame from then on.
    /// </summary>
    public void Turn(float seconds)
    {
        const float Quickness = 24; // Per second. The figure needs about 0.2 seconds for a turn.
        float goal = FindView();
        if (view is { } now && (now != goal || turning != 0))
        {
            float next = Spring.Follow(now, goal, ref turning, Quickness, seconds);
            if (MathF.Abs(next - goal) + MathF.Abs(turning) < 1e-3f) turning = 0;
            else goal = next;
            (posedAt, solvedAt) = (default, Never);
        }
        view = goal;
    }

    /// <summary>Draws the figure in its real direction at once, as after a cut.</summary>
    public void EndTurn() => (view, turning) = (null, 0);

    /// <summary>
    /// Lets a clip that turns the figure on the spot end in the direction in which the figure is drawn afterwards, see
    /// <see cref="TakeOverTurn"/>.
    /// </summary>
    /// <param name="rotation">Rotation of the object after the clip.</param>
    /// <param name="degrees">Angle by which the clip turns the figure to its left.</param>
    public void BeginTurn(Quaternion rotation, float degrees)
    {
        if (!ShowsFace) return;
        float change = FindView(Vector3.Transform(Vector3.UnitZ, rotation)) - (view ?? FindView());
        change *= 180 / MathF.PI;
        // The clip may turn the figure by the same angle in the other direction.
        float drawn = degrees + MathF.IEEERemainder(change - degrees, 360);
        turnOfClip = (drawn / degrees, drawn == 0 ? 0 : change / drawn);
    }

    /// <summary>
    /// Turns the object at the end of a clip that has already turned the figure. The figure stays as it is drawn, and
    /// passes from there to its next clip.
    /// </summary>
    public void TakeOverTurn(Quaternion rotation)
    {
        float before = FindDrawnTurn();
        Transform.Rotation = rotation;
        turnOfClip = null;
        if (posed == null) return;
        float turned = (FindDrawnTurn() - before) * (180 / MathF.PI);
        pose.Turn[0].Y = MathF.IEEERemainder(pose.Turn[0].Y + turned, 360);
    }

    /// <summary>Angle in radians at which the figure is drawn in the world, without its clips.</summary>
    public float FindDrawnTurn() =>
        MathF.Atan2(Transform.Forward.X, Transform.Forward.Z) + (ShowsFace ? TurnToSpectator() : 0);

    /// <summary>Angle in radians by which the figure is drawn turned from its real direction.</summary>
    float TurnToSpectator() => MathF.PI - (view ?? FindView()) - MathF.Atan2(Transform.Forward.X, Transform.Forward.Z);

    /// <summary>
    /// Angle in radians between the direction in which the figure should be drawn and that to the viewer: 0 if it faces
    /// the viewer, above 0 if it looks to the right. If it looks away from the viewer, it is turned back, so that its
    /// face stays visible.
    /// </summary>
    float FindView() => FindView(Heading ?? Transform.Forward);

    /// <inheritdoc cref="FindView()"/>
    /// <param name="ahead">Real direction of the figure.</param>
    float FindView(Vector3 ahead)
    {
        const float Open = 1; // Angle in radians up to which the figure is drawn in its real direction.
        const float Farthest = 1.85f; // Angle in radians that the result approaches for large angles.
        // Largest angle in radians of a figure that gives the viewer its full attention.
        const float WhileSpeaking = 0.54f;
        float real = MathF.Atan2(ahead.X, -ahead.Z), angle = MathF.Abs(real);
        if (angle > Open) angle = Farthest - (Farthest - Open) * MathF.Exp((Open - angle) / (Farthest - Open));
        angle = float.Lerp(angle, MathF.Min(angle, WhileSpeaking), Attention);
        float side = real < 0 ? -1 : 1;
        return angle * float.Lerp(side, Side ?? side, Math.Clamp(ahead.Z, 0, 1));
    }
}
