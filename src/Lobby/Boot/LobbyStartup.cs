namespace Fablemarch.Lobby;

/// <summary>Prepares all projects before the first scene, at each start and restart of the game.</summary>
static class LobbyStartup
{
    /// <summary>Resets the static state of all projects, then registers their services and event handlers.</summary>
    public static void Begin()
    {
        GameStartup.Reset();
        BattleStartup.Reset();
        Reset();
        Register();
    }

    /// <summary>Resets all static fields of this project. A test fails if a static field is missing here.</summary>
    static void Reset()
    {
        BallSeries.ResetStatics();
        ClickSchoolListData.ResetStatics();
        ConquestPartyManager.ResetStatics();
        DailyPopupQueue.ResetStatics();
        EventPopupManager.ResetStatics();
        EventStage.ResetStatics();
        FirebasePush.ResetStatics();
        FormationModel.ResetStatics();
        GooglePlayManager.ResetStatics();
        HeroListForPanel.ResetStatics();
        JoeTreasureShip.ResetStatics();
        LanternScene.ResetStatics();
        LeadingAdvice.ResetStatics();
        LoadingScene.ResetStatics();
        MoreMenu.ResetStatics();
        NotificationBadges.ResetStatics();
        PackageTimeBox.ResetStatics();
        PlatformLoginHandler.ResetStatics();
        PopupAttendance.ResetStatics();
        PopupGuide.ResetStatics();
        PopupReward.ResetStatics();
        QuestionSendView.ResetStatics();
        ResearchPanel.ResetStatics();
        RevealQueue.ResetStatics();
        StartFlowManager.ResetStatics();
        ToChipMixPopup.ResetStatics();
        TopPanel.ResetStatics();
        TutorialManager.ResetStatics();
        TutorialPlay.ResetStatics();
        UIViewManager.ResetStatics();
        WorldStageInfo.ResetStatics();
        WorldView.ResetStatics();
    }

    /// <summary>
    /// Registers services and event handlers. Handlers of the same event are called in the order of this list.
    /// </summary>
    static void Register()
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
