namespace Fablemarch.Lobby.Tests;

/// <summary>Sensible things to do that take many steps. Without them, a random player would hardly ever come to their end.</summary>
static class PlayerPlans
{
    /// <summary>
    /// Each text is a part of the path of the next control to press, or an act with its details, see <see cref="PlayerStep"/>. All plans begin in the
    /// main view. The player leaves out what he doesn't find.
    /// </summary>
    public static readonly string[][] All =
    [
        // Tales, once and several times in a row.
        ["Middle/World", "WorldStages/", "BattlePlusButton", "BattlePlusButton", "BattleButton", "/Answers/Yes", "Watch", "Watch", "Watch",
            "Buttons/Occupy", "/Answers/", "Watch", "Buttons/Repeat", "/Answers/Yes", "Watch", "Buttons/"],
        ["Middle/World", "WorldStages/", "BattleButton", "/Answers/Yes", "Watch", "Buttons/Start", "Watch", "Buttons/Home"],
        ["Middle/World", "EventStages/", "WorldClear/Badge", "EventStages/", "PresentRight", "EventStages/", "WorldClear/Badge"],

        // Explorations.
        ["Middle/World", "ExplorationEffect/", "HeroListForExploration/", "DownPanels/0/", "DownPanels/1/Yes", "DownPanels/2/Stop", "DownPanels/3/Yes",
            "HeroListForExploration/", "DownPanels/0/", "DownPanels/1/Yes"],

        // Tombstones. The player chooses another one while the server begins the battle.
        ["Middle/World", "Tombstone/", "UserDatas/", "LevelRight", "BattlePlusButton", "BattleButton", "/Answers/Yes", "UserDatas/", "UserDatas/", "Watch", "Watch",
            "Buttons/"],

        // Defences. The player leaves one of a series.
        ["Right/WarislandButton", "Entrances/Defence", "BattlePlusButton", "BattlePlusButton", "BattleButton", "/Answers/Yes", "Wait 20", "Menu/Pause",
            "SettingPanel/EndButton", "/Answers/Yes", "Wait 10", "Buttons/Occupy", "/Answers/"],
        ["Right/WarislandButton", "Entrances/Defence", "BattlePlusButton", "BattlePlusButton", "BattlePlusButton", "BattleButton", "/Answers/Yes", "Watch", "Watch",
            "Watch", "Watch", "Buttons/Occupy", "/Answers/Yes", "Watch", "Buttons/Repeat"],
        ["Right/WarislandButton", "Entrances/Summon", "Class/RankUp", "Name/RankUp", "Wake/Button", "BattlePlusButton", "BattleButton", "/Answers/Yes", "Watch", "Watch", "Buttons/Occupy",
            "/Answers/Yes", "Watch", "Buttons/"],
        ["Right/League", "BattlePlusButton", "BattlePlusButton", "BattleButton", "/Answers/Yes", "Watch", "Watch", "Watch", "Buttons/Occupy", "/Answers/No",
            "Buttons/Repeat", "/Answers/"],

        // Heroes: overclocks of two heroes, lineups, reviews.
        ["Row/Heroes", "HeroFaceView/", "MenusPanel/Upgrade", "Overclock", "Overclock", "Buttons/Apply", "Wait 2", "Escape", "Wait 4", "HeroFaceView/",
            "MenusPanel/Upgrade", "Overclock", "Buttons/Apply", "Wait 3", "Buttons/Apply"],
        ["Middle/World", "WorldStages/", "LineupButton", "FormationSlotList/", "FormationSlotList/4", "/Answers/Yes", "FormationSlotUse"],
        ["Row/Heroes", "RegisterCommentButton", "Sheet/Yes", "/Answers/", "Sheet/Good/Text", "Sheet/Yes"],

        // Events, research, letters, clans, and what changes with the day.
        ["EventBannerParent/", "BannerParent/", "Wares/", "RewardQuestionPanel/Box/Plus", "RewardQuestionPanel/Box/Yes", "Wares/", "RewardQuestionPanel/Box/Yes"],
        ["Row/Research", "BottomButtons/Tab", "Study/ResearchButton", "Study/ResearchButton", "Again/Ok", "BottomButtons/Tab", "Study/ResearchButton"],
        ["Row/ETC", "Rows/Message", "Letter/GetButton", "Letters/ReceiveAll", "Letter/GetButton", "Again/Ok", "Letters/ReceiveAll"],
        ["Row/ClanButton", "Content/", "/Info", "JoinButton", "/Answers/", "MainView/Answer", "MainView/Answer"],
        ["Row/ClanButton", "Found/inputClanName", "Type TeaSpoons", "Found/ClanCreateButton", "/Answers/", "MainView/Answer"],
        ["Right/Station", "Sleep 50", "Wait 10", "Reopen", "SnackBox/Box", "Wait 40", "Till/OpenButton", "Again/Ok"],
        ["Left/Package", "RewardNormalButton", "Again/Ok", "Left/Pass", "Right/Calendar", "Days/"],
        ["Row/Missions", "RewardButton", "Again/Ok", "RewardButton", "Again/Ok", "ShortCutButton"],
        ["Sleep 20", "Wait 30", "Reopen", "Row/Missions", "RewardButton"],
    ];
}
