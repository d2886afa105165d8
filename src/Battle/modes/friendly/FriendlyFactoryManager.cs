namespace Fablemarch.Game;

public sealed class FriendlyFactoryManager : DuelFactory<LeagueCameraManager, FriendlySettingManager>;
