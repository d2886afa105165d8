namespace Fablemarch.Battle;

/// <summary>Finds free positions around a unit, for its own jumps and for units that it summons.</summary>
sealed class FreeSpaceFinder(StageAnimationHandler unit)
{
    // Number of directions tried on each ring around the unit. For a jump: in each quarter of a ring.
    const int Directions = 9;
    // Radius in metres of the largest ring on which a summoned unit can appear. Rings are 1 m apart.
    const int SummonRings = 4;
    const float SummonRadius = 0.6f; // Radius in metres of the free space that a summoned unit needs at least.

    SceneObject Self => unit.Object;

    public void SendJump(float distance)
    {
        var place = FindJump(distance);
        Command.send(Self, Command.Type.commandSetLocalPosition, [place.X, place.Y, place.Z]);
    }

    /// <summary>
    /// Returns a free position at this distance from the unit, or a nearer one. If there is none, returns the unit's
    /// own position.
    /// </summary>
    public Vector3 FindJump(float distance)
    {
        var turns = new List<float>();
        for (int ring = (int)distance; ring >= 1; ring--)
        {
            turns.Clear();
            for (int part = 1; part <= Directions; part++)
                for (int quarter = 0; quarter < 4; quarter++) turns.Add(90f / part + 90 * quarter);
            while (turns.Count > 0)
            {
                var place = unit.Transform.Position + Turned(Take(turns, CommandDice.Below(turns.Count - 1))) * ring;
                if (IsFree(place)) return place;
            }
        }
        return unit.Transform.LocalPosition;
    }

    /// <summary>Summons units at free positions.</summary>
    /// <param name="giver">The summoned units join the side of this unit.</param>
    public List<SceneObject> Summon(int id, int count, Unit.BUFF_POSITION where, SceneObject? giver)
    {
        var placed = new List<SceneObject>();
        for (int i = 0; i < count; i++)
        {
            // The summoned unit pins this one until it leaves.
            if (where == Unit.BUFF_POSITION.TARGET) unit.CrowdControl.Pin();
            var place = FindPlace(where, giver, placed);
            if (BattleContext.Field.placementmanager.InitSummonObject(id, place, GetRotation(where, giver), Self,
                giver.OrNull() ?? Self) is { } summon)
            {
                placed.Add(summon);
            }
        }
        return placed;
    }

    public Vector3 FindPlace(Unit.BUFF_POSITION where, SceneObject? giver, List<SceneObject> placed)
    {
        var target = unit.aihandler.Targeting.Target;
        if (where == Unit.BUFF_POSITION.TARGET_RANDOM && target == null) where = Unit.BUFF_POSITION.ATTACKER_RANDOM;
        var place = where switch
        {
            Unit.BUFF_POSITION.TARGET_RANDOM => FindNear(target!.Transform.LocalPosition, placed),
            Unit.BUFF_POSITION.ATTACKER_RANDOM => FindNear((giver.OrNull() ?? Self).Transform.LocalPosition, placed),
            _ => unit.Transform.LocalPosition,
        };
        return place.OnGround().AtHeight(0);
    }

    /// <summary>
    /// Returns a free position near the centre, at least 1 m from the units placed before. If there is none, returns
    /// the centre.
    /// </summary>
    public Vector3 FindNear(Vector3 centre, List<SceneObject> placed)
    {
        // Where the unit at the centre stands, the new one would push it away at once.
        return FindByDice(centre, placed) ?? FindBeside(centre, placed) ?? centre;
    }

    /// <summary>Tries a few directions on one side of the centre, in random order.</summary>
    Vector3? FindByDice(Vector3 centre, List<SceneObject> placed)
    {
        var turns = new List<float>();
        for (int ring = 1; ring <= SummonRings; ring++)
        {
            turns.Clear();
            for (int part = 1; part <= Directions; part++) turns.Add(90 / part); // Whole degrees.
            while (turns.Count > 0)
            {
                var place = centre + Turned(Take(turns, Mathfx.Range(0, turns.Count - 1))) * ring;
                if (IsFree(place) && IsApart(place, placed)) return place;
            }
        }
        return null;
    }

    /// <summary>Returns the nearest position around the centre at which a summoned unit has room.</summary>
    Vector3? FindBeside(Vector3 centre, List<SceneObject> placed)
    {
        for (int ring = 1; ring <= SummonRings; ring++)
            for (int part = 0; part < 4 * Directions; part++)
            {
                var place = centre + Turned(90f / Directions * part) * ring;
                if (BattleContext.Controller!.IsEmptyPosition(place, SummonRadius) && IsApart(place, placed))
                    return place;
            }
        return null;
    }

    static bool IsApart(Vector3 place, List<SceneObject> placed) =>
        placed.TrueForAll(one => Vector3.DistanceSquared(one.Transform.LocalPosition, place) >= 1);

    public Quaternion GetRotation(Unit.BUFF_POSITION where, SceneObject? giver)
    {
        var from = (giver.OrNull() ?? Self).Transform;
        return where switch
        {
            Unit.BUFF_POSITION.TARGET_RANDOM when unit.aihandler.Targeting.Target is { } target =>
                Angles.Facing(target.Transform.Position - from.Position),
            Unit.BUFF_POSITION.TARGET_RANDOM or Unit.BUFF_POSITION.ATTACKER_RANDOM => from.Rotation,
            _ => Quaternion.Identity,
        };
    }

    /// <summary>Removes a direction from the list and returns it.</summary>
    static float Take(List<float> turns, int index)
    {
        float turn = turns[index];
        turns.RemoveAt(index);
        return turn;
    }

    bool IsFree(Vector3 place) => BattleContext.Controller!.IsEmptyPosition(place, unit.Size.Depth);

    /// <summary>Returns the unit's viewing direction, turned by the given angle.</summary>
    Vector3 Turned(float degrees) => Vector3.Transform(Vector3.Normalize(unit.Transform.Forward), Angles.Yaw(degrees));
}
