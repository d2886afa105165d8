namespace Fablemarch.Game;

public sealed class LeagueFactoryManager : DuelFactory<LeagueCameraManager, LeagueSettingManager>;
