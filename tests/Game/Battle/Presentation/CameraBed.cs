namespace Fablemarch.Game.Tests;

/// <summary>Helpers for tests of the camera in a tale.</summary>
public abstract class CameraBed : BattleBed
{
    protected static CameraManager Rig => BattleContext.Camera;
    protected static Camera Eye => Rig.mainCameraObject!.Get<Camera>()!;
    protected static MapJsonManager.CameraData Preset => BattleContext.MapSettings.cameraData!;

    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    /// <summary>Places a unit that takes part in the fight, so that the camera shows it.</summary>
    protected SceneObject Stand(int id, float x, float z, bool isBlue = true)
    {
        var unit = Place(id, isBlue, x, z);
        unit.Get<StageAIHandler>()!.isPause = false;
        return unit;
    }
}
