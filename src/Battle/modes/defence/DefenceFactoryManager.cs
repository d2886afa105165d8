namespace Fablemarch.Game;

public sealed class DefenceFactoryManager : DefenceFactory<DefenceSettingManager>;
