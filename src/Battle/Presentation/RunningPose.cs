namespace Fablemarch.Battle;

/// <summary>Lets a running unit lean into its run, and its feet stay where they land.</summary>
/// <param name="pose">Pose of the unit's figure. It tells where the figure is drawn.</param>
sealed class RunningPose(ReactionPose pose)
{
    /// <summary>
    /// RunLean: angle in radians by which a running unit leans forward at speed 1. StartLean: additional angle when it
    /// starts, and by which it leans back when it stops. RunChange: seconds in which it gets used to a new speed.
    /// LeanDelay: seconds by which its body follows.
    /// </summary>
    const float RunLean = 0.07f, StartLean = 0.2f, RunChange = 0.13f, LeanDelay = 0.06f;

    Vector2 run, lean;
    Vector2 drawnMovement; // Metres per second along the ground, as the player sees them.
    Vector2? drawnAt; // Place of the figure in the last frame.
    Vector2 wayAhead; // Way along the ground by which a running unit is drawn ahead, see GameTimeManager.Ahead.

    SceneObject Unit => pose.Object;

    Clock Clock => pose.Clock;

    /// <summary>Forgets how the unit has moved, because it may be shown again elsewhere.</summary>
    public void Reset()
    {
        run = lean = drawnMovement = wayAhead = Vector2.Zero;
        drawnAt = null;
    }

    /// <summary>
    /// Returns the lean of a running unit: forward while it runs, most of all when it starts, and back when it stops.
    /// </summary>
    public Vector2 LeanIntoRun()
    {
        var now = Vector2.Zero;
        if (Unit.Get<StageAnimationHandler>() is { NowActorState: ActorState.MOVE, Clips.Move: { On: true } steps })
            now = Unit.Transform.Forward.OnGround() * steps.Speed;
        var change = now - run;
        run += change * (1 - MathF.Exp(-Clock.Delta / RunChange));
        lean += (run * RunLean + change * StartLean - lean) * (1 - MathF.Exp(-Clock.Delta / LeanDelay));
        if (now == Vector2.Zero && run.Length() < 0.01f && lean.Length() < 0.001f) run = lean = Vector2.Zero;
        return lean + RockInRobe();
    }

    /// <summary>
    /// Returns the lean with which a running unit in a long robe rocks to and fro with each stride. It would seem to
    /// slide otherwise, because its legs are hidden.
    /// </summary>
    Vector2 RockInRobe()
    {
        const float Angle = 0.12f; // Radians.
        if (Unit.Get<Figure>() is not { Model.HasRobe: true } || run == Vector2.Zero) return Vector2.Zero;
        if (Unit.Get<StageAnimationHandler>()?.Clips.Move is not { On: true } steps) return Vector2.Zero;
        return run * (Angle * MathF.Sin(2 * MathF.PI * steps.Time / steps.Length));
    }

    /// <summary>
    /// Returns the direction and length of the steps with which the feet of a running unit stay where they land, see
    /// <see cref="PoseOffset.Steps"/>. The figure may be drawn moving in another direction and at another speed than
    /// the unit in the fight.
    /// </summary>
    public Vector2 UpdateSteps()
    {
        const float Delay = 0.1f; // Seconds by which the steps follow a change of the movement.
        const float Longest = 1.5f; // Largest factor for the length of a step.
        var place = (Unit.Transform.Position + pose.Offset + pose.Lag).OnGround();
        var way = place - (drawnAt ?? place);
        drawnAt = place;
        if (Unit.Get<StageAnimationHandler>() is not
            { NowActorState: ActorState.MOVE, Clips.Move: { On: true, Speed: > 0 } clip } unit)
        {
            drawnMovement = Vector2.Zero;
            return Vector2.Zero;
        }
        if (Clock.Delta > 0)
        {
            var speed = way / Clock.Delta;
            float share = drawnMovement == Vector2.Zero ? 1 : 1 - MathF.Exp(-Clock.Delta / Delay);
            drawnMovement = Vector2.Lerp(drawnMovement, speed, share);
        }
        var steps = drawnMovement / unit.getMovingDistance(clip.Speed);
        return steps / MathF.Max(1, steps.Length() / Longest);
    }

    /// <summary>
    /// Returns the way by which the figure is drawn ahead of the unit, because it runs on after a knockout.
    /// </summary>
    public Vector3 UpdateWayAhead()
    {
        if (!BattleContext.IsOpen) return default;
        var (ahead, change) = (BattleContext.Clock.Ahead, BattleContext.Clock.AheadChange);
        if (ahead <= 0) wayAhead = Vector2.Zero;
        else if (change > 0) wayAhead += drawnMovement * change;
        else wayAhead *= ahead / (ahead - change);
        return wayAhead.AtHeight(0);
    }
}
