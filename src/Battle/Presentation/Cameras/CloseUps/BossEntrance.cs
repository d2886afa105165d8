namespace Fablemarch.Battle;

/// <summary>Shows the entrance of a boss in slow motion.</summary>
sealed class BossEntrance(CameraCloseUps closeUps, SceneObject boss) : CloseUp(closeUps)
{
    const float FlightSeconds = 0.9f; // Longest time in real seconds in which the camera moves to the boss.

    /// <summary>
    /// Real seconds in which the camera returns, and the part of them before the fight goes on. By then, the camera
    /// shows most of the fight, and the player has seen the boss for as long as possible.
    /// </summary>
    const float ReturnSeconds = 0.8f, ReturnBeforeFight = 0.5f;

    readonly GameTimeManager time = BattleContext.Clock;

    /// <summary>Coroutine that restores the speed of the battle even if the boss disappears.</summary>
    public IEnumerator<Wait> Play(CameraView view)
    {
        // Direction of the boss in degrees: towards the camera, and a little towards the heroes.
        const float TowardsSpectator = 205;
        Quaternion ahead = default, shown = Angles.Yaw(TowardsSpectator);
        using var hold = Rig.Hold();
        try
        {
            yield return Wait.Frame;
            if (boss == null || boss.Get<StageAnimationHandler>() is not { } actor) yield break;
            time.SetTimeType(GameTimeManager.TIME_TYPE.BOSS_TIME, true);
            float seconds = actor.Clips.Come?.Length ?? 2;
            ahead = boss.Transform.Rotation;
            actor.SetRotation(shown);
            actor.EntranceAnimations.Come(0);
            Perform(actor, actor.Clips.Come ?? actor.Clips.Idle);
            var (lower, turn) = Rig.ShowScenery(view, boss, highestFloor: 0.24f);
            float flight = MathF.Min(FlightSeconds, seconds);
            yield return Fly(flight, () => lower, turn);
            yield return Pass(seconds - flight);
            Perform(actor, actor.Clips.Idle);
            yield return Pass(1 - ReturnBeforeFight);
            CloseUps.Start(Return());
            yield return Pass(ReturnBeforeFight);
            if (actor != null && actor.Clips.Move is { } move) actor.Clips.Change(move, StopMode.All, 1);
        }
        finally
        {
            // A boss that has turned to an opponent meanwhile keeps that direction.
            if (boss != null && boss.Transform.LocalRotation == shown) boss.Transform.LocalRotation = ahead;
            time.SetTimeType(GameTimeManager.TIME_TYPE.BOSS_TIME, false);
        }
    }

    /// <summary>Moves the camera back to the fight, which already goes on at the end of this movement.</summary>
    IEnumerator<Wait> Return()
    {
        using var hold = Rig.Hold();
        hold.IsReturning = true;
        yield return Fly(ReturnSeconds, Rig.FindFight, Rig.defaultCameraRot);
    }

    /// <summary>
    /// Moves and turns the camera to a view that may change meanwhile. Stops if another close-up begins after the
    /// entrance.
    /// </summary>
    Wait Fly(float seconds, Func<CameraView> goal, Quaternion turn)
    {
        var start = (Rig.View, Rig.mainCamera.Transform.Rotation);
        return Pass(seconds, passed =>
        {
            if (time.isBossTime || !Rig.cameraNotUpdate) Rig.Fly(start, (goal(), turn), Ease.Soft.At(passed));
        });
    }

    /// <summary>Plays a clip at normal speed while the battle is slowed down.</summary>
    void Perform(StageAnimationHandler actor, ClipState? clip)
    {
        if (actor != null && clip != null)
            actor.Clips.PlayAnew(clip, 1 / MathF.Max(Clock.Scale, GameTimeManager.GetChaindTimeScale()));
    }
}
