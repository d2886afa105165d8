namespace Fablemarch.Game;

// Where a body is all of a sudden, and how large.
public partial class StageAnimationHandler
{
    const int Rings = 9; // Turns tried on each ring.

    readonly Steps<float> growing;
    Routine? coBodyChange;

    public void teleport(float dist)
    {
        var place = getTeleportPos(dist);
        Command.send(Object, Command.Type.commandSetLocalPosition, [place.X, place.Y, place.Z]);
    }

    /// <summary>A free place that far away, or nearer, or none: then its own.</summary>
    public Vector3 getTeleportPos(float dist)
    {
        var controller = Battle.Controller!;
        var turns = new List<float>();
        for (int ring = (int)dist; ring >= 1; ring--)
        {
            turns.Clear();
            for (int part = 1; part <= Rings; part++)
                for (int quarter = 0; quarter < 4; quarter++) turns.Add(90f / part + 90 * quarter);
            while (turns.Count > 0)
            {
                var place = Transform.Position + Turned(Take(turns, Rolls.Below(turns.Count - 1))) * ring;
                if (controller.IsEmptyPosition(place, colliderZSize)) return place;
            }
        }
        return Transform.LocalPosition;
    }

    public virtual void commandSetLocalPosition(Parameters parameters) => aihandler.Warp(parameters.Place(0));

    /// <summary>Grows or shrinks to the size that its buffs give it.</summary>
    public void bodyChange()
    {
        float factor = buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_BODY_CHANGE)
            ? MathF.Min(2.5f, MathF.Max(buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_BODY_CHANGE) + 1, 0.3f))
            : 1;
        float size = factor * script.GetSize();
        coBodyChange?.Stop();
        if (Object.ActiveInScene) coBodyChange = Start(growing.With(size));
        else Resize(size);
    }

    static float Take(List<float> turns, int index)
    {
        float turn = turns[index];
        turns.RemoveAt(index);
        return turn;
    }

    /// <summary>The direction so many degrees beside the one in which the unit looks.</summary>
    Vector3 Turned(float degrees) => Vector3.Transform(Vector3.Normalize(Transform.Forward), Angles.Yaw(degrees));

    IEnumerable<Wait> Grow(Given<float> size)
    {
        float start = Transform.LocalScale.X;
        for (float share = 0; share < 1;)
        {
            share += 2 * Clock.Delta;
            Resize(float.Lerp(start, size.Value, MathF.Min(share, 1)));
            yield return Wait.Frame;
        }
    }

    void Resize(float size)
    {
        Transform.LocalScale = new(size);
        setColliderSize();
        aihandler.ScalingNavMesh();
    }
}
