namespace Fablemarch.Battle;

public sealed class LeagueFactoryManager : DuelFactory<LeagueCameraManager, LeagueSettingManager>;
