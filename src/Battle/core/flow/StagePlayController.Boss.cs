/*
 * Scrolls the camera on to the next section and then introduces the boss who is there.
 * PlayCameraScroll moves the camera by waveLength, waits until isWaveStart is set, and only then
 * calls StartBossAI, which sets off the close-up, the boss's display and his AI together. Both
 * zoom methods are virtual, so a derived class can frame him differently.
 */
namespace Fablemarch.Game;

// What the camera shows on the way to the next section, and whom it finds there.
public partial class StagePlayController
{
    /// <summary>Sections a second.</summary>
    const float ScrollSpeed = 0.375f;

    bool isCameraScroll;

    public bool isPlayingBossDirection { get; set; }

    public Vector3 defenceBossCameraPos { get; set; } = new(0, 0, -11);

    public float defenceBossCameraFov { get; set; } = 16;

    public void StartBossAI()
    {
        var teams = Battle.Units;
        // The zoom methods take a boss for granted, so this check must come before them.
        if (teams.getBossCount() == 0 || teams.boss is not { Destroyed: false } boss) return;
        isPlayingBossDirection = true;
        var camera = Battle.Camera;
        camera.Start(camera.StartBossAppearCameraAnimation(boss, GetBossZoomInPos(), GetBossZoomInFOV()));
        Battle.Field.Start(Battle.Field.PlayBossAppearUI(boss.Get<StageUnitStatus>()!.getUnit()));
        var mind = boss.Get<StageAIHandler>()!;
        mind.startMobMove();
        mind.isPause = false;
    }

    public virtual Vector3 GetBossZoomInPos() => Battle.Camera.CloseUpOf(Battle.Units.boss!).Position;

    public virtual float GetBossZoomInFOV() => Battle.Camera.CloseUpOf(Battle.Units.boss!).FieldOfView;

    IEnumerator<Wait> PlayCameraScroll()
    {
        var camera = Battle.Camera.Transform;
        var wall = Battle.Field.worldWall.Transform;
        var (start, wallPlace) = (camera.Position, wall.LocalPosition);
        var end = start + new Vector3(waveLength, 0, 0);
        isCameraScroll = true;
        // A full scroll takes about 2.7 seconds of Clock time (1 / 0.375). Clearing isCameraScroll
        // ends it early, and the camera then jumps to the end.
        for (float t = 0; t < 1 && isCameraScroll;)
        {
            yield return Wait.FrameEnd;
            t += Clock.Delta * ScrollSpeed;
            camera.Position = Vector3.Lerp(start, end, MathF.Min(t, 1));
            wall.Position = wallPlace + end; // Where it will be afterwards.
        }
        isCameraScroll = false;
        camera.Position = end;
        wall.LocalPosition = wallPlace;
        while (!isWaveStart) yield return Wait.Frame;
        StartBossAI();
    }
}
