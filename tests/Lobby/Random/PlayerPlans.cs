namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Sensible things to do that take many steps. Without them, a random player would hardly ever come to their end.
/// </summary>
static class PlayerPlans
{
    /// <summary>
    /// Stands behind a control that isn't always there. The player soon leaves it out. Without any other control, he
    /// gives up the plan.
    /// </summary>
    public const char Optional = '?';

    /// <summary>Lets the server reply late from this point of a plan on.</summary>
    public const string SlowServer = "Slow";

    /// <summary>
    /// Each text is a part of the path of the next control to press, or an act with its details, see
    /// <see cref="PlayerStep"/>. All plans begin in the main view.
    /// </summary>
    public static readonly string[][] All =
    [
        // Tales, once and several times in a row.
        ["Middle/World", "WorldStages/?", "BattlePlusButton?", "BattlePlusButton?", "BattleButton", "/Answers/Yes?",
            "Watch", "Watch", "Watch",
            "Buttons/ToUnitButton?", "Buttons/Occupy?", "/Answers/?", "Watch", "Buttons/Repeat?", "/Answers/Yes?",
            "Watch", "Buttons/"],
        ["Middle/World", "WorldStages/?", "BattleButton", "/Answers/Yes?", "Watch", "Buttons/Start?", "Watch",
            "Buttons/ToUnitButton?", "Buttons/Home"],
        ["Middle/World", "EventStages/?", "Again/Ok?", "WorldClear/Badge?", "Again/Ok?", "Road/Present",
            "EventStages/?", "Again/Ok?", "WorldClear/Badge?"],

        // Explorations.
        ["Middle/World", "ExplorationEffect/", "HeroListForExploration/", "DownPanels/0/", "DownPanels/1/Yes",
            "DownPanels/2/Stop", "DownPanels/3/Yes",
            "HeroListForExploration/", "DownPanels/0/", "DownPanels/1/Yes"],

        // Tombstones. The player chooses another one while the server begins the battle.
        ["Middle/World", "Tombstone/", "UserDatas/", "LevelRight?", SlowServer, "BattleButton", "Wait 2", "UserDatas/?",
            "/Answers/Yes?", "Wait 2", "UserDatas/?",
            "Watch", "Buttons/"],

        // Defences. The player leaves one of a series.
        ["Right/WarislandButton", "Entrances/Defence", "BattlePlusButton", "BattlePlusButton", "BattleButton",
            "/Answers/Yes?", "Wait 20", "Menu/Setup",
            "SettingPanel/EndButton", "/Answers/Yes", "Wait 15", "Buttons/Occupy?", "/Answers/?"],
        ["Right/WarislandButton", "Entrances/Defence", "BattlePlusButton", "BattlePlusButton", "BattlePlusButton",
            "BattleButton", "/Answers/Yes?", "Watch", "Watch",
            "Watch", "Watch", "Buttons/Occupy?", "/Answers/Yes?", "Watch", "Buttons/Repeat?"],

        // Series of other modes.
        ["Right/WarislandButton", "Entrances/Summon", "Class/RankUp?", "Name/RankUp?", "Wake/Button?",
            "BattlePlusButton", "BattlePlusButton", "BattleButton",
            "/Answers/Yes?", "Watch", "Watch", "Watch", "Buttons/Occupy?", "/Answers/Yes?", "Watch", "Buttons/"],
        ["Right/League", "Box/Close?", "BattlePlusButton", "BattlePlusButton", "BattleButton", "/Answers/Yes?", "Watch",
            "Watch", "Watch", "Buttons/Occupy?",
            "/Answers/No?", "Buttons/Repeat?", "/Answers/?"],

        // Heroes: overclocks of two heroes, lineups, reviews.
        ["Row/Heroes", "MenusPanel/Upgrade", "/RankOverclock?", "/RankOverclock?", "Buttons/Apply", "Wait 1", "Escape",
            "HeroFaceView/", "MenusPanel/Upgrade?",
            "/RankOverclock?", "Buttons/Apply?", "Wait 5", "Buttons/Apply?"],
        ["Middle/World", "LineupButton", "Signs/Formation?", "FormationPanel/FormationSlotList/3",
            "FormationPanel/FormationSlotList/4?",
            "/Answers/Yes?", "FormationSlotUse?"],
        ["Row/Heroes", "RegisterCommentButton", "Sheet/Yes", "/Answers/?", "Sheet/Good/Text", "Sheet/Yes"],

        // Events, research, letters, clans, and what changes with the day.
        ["EventBannerParent", "BannerParent/Bill", "Wares/?", "QuestionPanel/Box/Yes?", "BannerParent/Bill", "Wares/?",
            "QuestionPanel/Box/Yes?", "Again/Ok?",
            "BannerParent/Bill", "Wares/?", "QuestionPanel/Box/Plus?", "QuestionPanel/Box/Yes?", "Again/Ok?", "Wares/?",
            "QuestionPanel/Box/Yes?"],
        ["Row/Research", "BottomButtons/Tab", "Study/ResearchButton", "Study/ResearchButton?", "Again/Ok?",
            "BottomButtons/Tab", "Study/ResearchButton"],
        ["Row/ETC", "Rows/Message", "Letter/GetButton", "Letters/ReceiveAll", "Letter/GetButton?", "Again/Ok?",
            "Letters/ReceiveAll?"],
        ["Row/ClanButton", "/Info", "JoinButton", "/Answers/?", "MainView/Answer", "MainView/Answer"],
        ["Row/ClanButton", "Found/inputClanName", "Type TeaSpoons", "Found/ClanCreateButton", "/Answers/?",
            "MainView/Answer?"],
        ["Right/Station", "Sleep 50", "Wait 15", "Reopen", "SnackBox/Box", "Wait 40", "Till/OpenButton", "Again/Ok?"],
        ["Left/Package", "RewardNormalButton", "Again/Ok?", "Left/Pass", "Close?", "Right/Calendar", "Days/"],
        ["Row/Missions", "RewardButton", "Again/Ok?", "RewardButton?", "Again/Ok?", "ShortCutButton"],
        ["Sleep 20", "Wait 30", "Close?", "Close?", "Reopen", "Row/Missions", "RewardButton"],
    ];

    /// <summary>What a player does who has friends.</summary>
    public static readonly string[][] WithFriends =
    [
        // Conquests: his own party, somebody else's, and invitations.
        ["Right/WarislandButton", "Scenes/ConquestPlace?", "View/Create", "Answers/Yes", "Wait 4", "Divisions/Macro?",
            "MacroPanel/Macro?", "Wait 15", "Wait 15", "stagePanel/Stage1?", "BattlePanel/BattleButton?", "Watch",
            "ResultUI/", "TopBar/BackButton", "Answers/Yes"],
        ["Right/WarislandButton", "Scenes/ConquestPlace?", "View/Search", "Answers/Yes", "Wait 20", "View/Members/",
            "Wait 20", "stagePanel/Stage1?", "BattlePanel/BattleButton?", "Watch", "ResultUI/", "Wait 600", "Wait 600",
            "Answers/Ok?"],
        ["Wait 3", "PopupAlarm/Okbutton", "Answers/Yes", "Wait 5", "View/Members/", "View/Members/?", "Wait 20",
            "TopBar/BackButton", "Answers/"],
        ["Right/WarislandButton", "Scenes/ConquestPlace?", "View/Create", "Answers/Yes", "Wait 2", "Divisions/",
            "RightPanel/", "Answers/Yes?", "Wait 5", "View/Members/", "MemberInfoPanel/", "Answers/Yes?"],

        // Chats.
        ["Right/Chat", "Foot/ChattingInput", "Type Hello", "Foot/Send", "Tabs/Clan", "Foot/ChattingInput", "Type Tea?",
            "Foot/Send", "Foot/Macro", "Phrase", "Escape"],
        ["Row/ClanButton", "/Info?", "JoinButton?", "/Answers/?", "MainView/Answer?", "Wait 5", "Tabs/Row/", "Wait 5"],
    ];
}
