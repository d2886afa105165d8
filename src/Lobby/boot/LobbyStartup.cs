namespace Fablemarch.Lobby;

/// <summary>
/// Everything that must be set or subscribed before the first scene, at every start and restart of the game. Where several parts subscribe to
/// one event, they are called in the order of this list.
/// </summary>
static class LobbyStartup
{
    public static void Register()
    {
        GameStartup.Register(new BattleState(), new TutorialService());
        BattleStartup.Register(new LobbyService());

        GooglePlayManager.Register();
        PlatformLoginHandler.Register();
        EventPopupManager.Register();
        EventRecord.Register();
        RevealQueue.Register();
        ConquestPartyManager.Register();
        NotificationBadges.Register();
        ChattingPopupManager.Register();
        ClanChatting.Register();
        ClanView.Register();
        TutorialManager.Register();
        TutorialTriggers.Register();
        PopupAlarmManager.Register();
    }
}
