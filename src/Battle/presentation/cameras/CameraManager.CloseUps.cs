namespace Fablemarch.Game;

// Moments in which the main camera leaves the fight to show somebody.
public partial class CameraManager
{
    /// <summary>So a boss stands who shows himself: still half turned to the heroes.</summary>
    const float TowardsSpectator = 205;

    /// <summary>From so far away the story looks at who speaks.</summary>
    protected float zoomInDistance { get; set; } = 25.8f;

    protected float zoomInCameraFov { get; set; } = 16;

    /// <summary>Goes to somebody who speaks, and stays there until <see cref="updateMainCameraZoomOut"/>.</summary>
    public IEnumerator<Wait> updateMainCameraZoomIn(SceneObject unit)
    {
        cameraNotUpdate = true;
        RememberPose();
        for (float time = 0; time < 1 && unit != null; time += Clock.Delta)
        {
            Approach(unit.Transform.Position - Transform.Position - mainCamera.Transform.Forward * zoomInDistance, zoomInCameraFov, time);
            yield return Wait.Frame;
        }
    }

    public IEnumerator<Wait> updateMainCameraZoomOut()
    {
        for (float time = 0; time < 1; time += Clock.Delta)
        {
            Approach(ZoomStartPos, ZoomStartFieldOfView, time);
            yield return Wait.Frame;
        }
        cameraNotUpdate = false;
    }

    /// <summary>From where, at the default height, somebody fills the picture between the title and his banner, however tall he is.</summary>
    public (Vector3 Position, float FieldOfView) CloseUpOf(SceneObject unit)
    {
        const float Middle = 0.44f, Fills = 0.5f;
        float height = MathF.Max(2, Stature.Of(unit).Height);
        var ahead = Vector3.Transform(Vector3.UnitZ, defaultCameraRot);
        float distance = (defaultCameraPos.Y - height * Middle) / -ahead.Y;
        return (unit.Transform.Position - Transform.Position - ahead * distance, MathF.Atan(height / Fills / 2 / distance) * (360 / MathF.PI));
    }

    /// <summary>Shows a boss who enters, while the battle all but stands still. Whatever happens to him, the battle goes on afterwards.</summary>
    /// <param name="position">From the rig; its height is that of the default place.</param>
    public IEnumerator<Wait> StartBossAppearCameraAnimation(SceneObject boss, Vector3 position, float fieldOfView)
    {
        var time = Battle.Clock;
        Quaternion ahead = default, shown = Angles.Yaw(TowardsSpectator);
        cameraNotUpdate = true;
        try
        {
            yield return Wait.Frame;
            if (boss == null || boss.Get<StageAnimationHandler>() is not { } actor) yield break;
            time.SetTimeType(GameTimeManager.TIME_TYPE.BOSS_TIME, true);
            float left = actor.aniCome?.Length ?? 2;
            ahead = boss.Transform.Rotation;
            actor.SetRotation(shown);
            actor.playCome(0);
            Perform(actor, actor.aniCome ?? actor.aniIdle);

            var (start, view) = (mainCamera.Transform.LocalPosition, mainCamera.FieldOfView);
            var goal = position with { Y = defaultCameraPos.Y };
            for (float t = 0; t < 1;)
            {
                t += 3 * Clock.RealDelta;
                left -= Clock.RealDelta;
                Stand(Vector3.Lerp(start, goal, MathF.Min(1, t)), float.Lerp(view, fieldOfView, MathF.Min(1, t)));
                yield return Wait.Frame;
            }
            yield return Wait.RealSeconds(MathF.Max(0, left));
            Perform(actor, actor.aniIdle);
            yield return Wait.RealSeconds(1);
            if (actor != null && actor.aniMove is { } move) actor.ChangeAnimation(move, GiveWay.All, 1);
        }
        finally
        {
            if (boss != null && boss.Transform.LocalRotation == shown) boss.Transform.LocalRotation = ahead; // Else he has turned to somebody since.
            time.SetTimeType(GameTimeManager.TIME_TYPE.BOSS_TIME, false);
            cameraNotUpdate = false;
        }
    }

    /// <summary>Shows where a giant has lost a part; after the last one the camera rests there.</summary>
    public void StartPartsDieCameraAnimation(SceneObject core) => Start(PlayPartsDieCameraAnimation(core));

    /// <summary>Draws back a little while everybody leaves.</summary>
    public IEnumerator<Wait> playExitCamera()
    {
        cameraMode = CAMERA_MODE.CAMERA_MODE_NONE;
        while (mainCamera.FieldOfView < 19)
        {
            mainCamera.FieldOfView += 0.07f;
            yield return Wait.Step;
        }
    }

    IEnumerator<Wait> PlayPartsDieCameraAnimation(SceneObject core)
    {
        cameraNotUpdate = true;
        var (start, view) = (mainCamera.Transform.LocalPosition, mainCamera.FieldOfView);
        var place = core.Transform.Position - Transform.Position;
        float x = Math.Clamp(place.X, minHeroCameraX, maxHeroCameraX), z = Math.Clamp(place.Z, minHeroCameraZ, maxHeroCameraZ);
        var goal = Aim(x, x, z, z, out _);
        for (float t = 0; t < 1;)
        {
            t += Clock.RealDelta * 10 * MathF.Max(MathF.Sin(t * MathF.PI / 2), 0.1f);
            Stand(Vector3.Lerp(start, goal, MathF.Min(1, t)), float.Lerp(view, minHeroCameraFov / 2, MathF.Min(1, t)));
            yield return Wait.Frame;
        }
        yield return Wait.RealSeconds(0.2f);
        cameraNotUpdate = false;
        if (!Battle.IsOver) yield break;
        yield return Wait.RealSeconds(0.1f);
        cameraNotUpdate = true;
    }

    void Stand(Vector3 place, float fieldOfView) => (mainCamera.Transform.LocalPosition, mainCamera.FieldOfView) = (place, fieldOfView);

    protected void Approach(Vector3 place, float fieldOfView, float share) =>
        Stand(Vector3.Lerp(mainCamera.Transform.LocalPosition, place, share), float.Lerp(mainCamera.FieldOfView, fieldOfView, share));

    /// <summary>At its own pace, however slow the battle is.</summary>
    void Perform(StageAnimationHandler actor, ClipState? clip)
    {
        if (actor != null && clip != null) actor.Clips.PlayAnew(clip, 1 / MathF.Max(Clock.Scale, GameTimeManager.GetChaindTimeScale()));
    }
}
