/*
 * Builds battles as the league factory does, but with a DynamicCameraManager and the tombstone
 * stage setup.
 */
namespace Fablemarch.Battle;

public sealed class TombstoneFactoryManager : LeagueFactoryManager
{
    protected override CameraManager AddCamera(SceneObject cameras) => cameras.Add<DynamicCameraManager>();

    protected override ISettingManager CreateStageSetup() => new TombstoneSettingManager();
}
