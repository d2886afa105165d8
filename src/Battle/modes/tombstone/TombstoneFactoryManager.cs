namespace Fablemarch.Game;

public sealed class TombstoneFactoryManager : DuelFactory<DynamicCameraManager, TombstoneSettingManager>;
