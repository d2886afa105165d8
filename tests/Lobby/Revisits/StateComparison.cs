using State = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<string, string>>;

namespace Fablemarch.Lobby.Tests;

/// <summary>Compares what <see cref="StateReader"/> has read at two times, or in two games.</summary>
static class StateComparison
{
    /// <summary>Parts of the places that may differ. Add a place only if the game keeps its value on purpose.</summary>
    static readonly string[] expected =
    [
        // Created or loaded when it is first needed.
        "UIPopupManager.Popups", "UIViewManager.ViewList", "UIViewManager.views", "MainUI/UI/Behind",
        "GameEnd.singletopnList", "Singletons.Unregister", "ChattingPopupManager.ChattingPopupPanel",
        "TutorialManager.tutorialScript", "TutorialManager.tutorialCanvas", "TutorialManager.paramList",
        "/TutorialCanvas", "Game.HeroUpgradeQueue",
        "ClanData.effects", "GameMaster.Series", "/Bip001 L Hand", "LeagueRankingPanel.",
        // Numbers of requests and visits, by which old replies are recognized.
        "LeagueView.wish", "BookAnalyticsView.load", "BookMyView.load", "BookHeroCommentPanel.load",
        "BookCommentRegisterPopup.load", "MailList.opened",
        "ClanGuestView.load", "QuestionListView.opened", "BallSeries.visit", "BallSeries.choice",
        "RecommendPanel.asked", "ChattingPopupManager.Version",
        // Connections, times of logins and this device.
        "Nets.gameChatting", "Nets.conquest", "Nets.clanChatting", "Nets.chatAddress", "Nets.conquestAddress",
        "ConquestPartyManager.connection",
        "HttpAgent.", "HttpTransport.", "Login.otp", "ReqKey.AuthKey", "SettingManager.settingData",
        "SettingManager.IsSettingData", "FileInOutput.Folder",
        "ClanInfoView.guests", "/LastLoginText", "UserData.LoginDate",
        // Effects, sounds and pictures, and texts that change by themselves.
        "CurrencyBar.", "ButtonEffector.", "SoundChannel.", "SoundManager.audios", "SoundManager.ending", "Portraits.",
        "/Afterimage", "FPSCounter.",
        "InterfaceLanguage.Texts", "Hero3DViewer.cheered", "AmbientAnimation.", "ClickSchoolView.praise",
        "/DazoTipText",
        "LobbyStreetScene.", "MainViews/Left/Bubble", "/EventBannerParent", "/relaystationItems", "/relaystationMods",
        "/relaystationHeros",
        "EventPopup/Back", "/BallOpenEffect", "/Caret", "IgnoreClicks", "/PopupAlarm", "RewardView/View/Speech",
        "Detail/Desc", "Shelf/Right/Desc",
        "TopBar/Right/Gold/Label", "TopBar/Right/Chips/Label", "/SearchTimeText", "/DrawTimeText",
        "/RewardTradeTimeText", "/JoeSpeechText",
        // Kept until the game is closed.
        "ClanResearchView.", "ClanView/ResearchView/Right", "ClanView/ResearchView/Left",
        "HeroList/HeroFaceView ScrollArea.",
        "BookView.beforeSelectFace", "LineupView/Left/HeroViewer", "LineupView.lineupSelectedMemberIndex",
        "LineupView.marked", "ClanView.stateWhenLeft",
        "FormationPanel.position", "/SelectBack", "/HeroBorderImage", "SprayView/Viewport/Content/Dye",
        "LineupView/Left/RecommendPanel", "/Border", "/HeroInfoPanels", "HeroListForPanel.sortLineupKind",
        "ModView.seen", "WeeklyRewardView.greeted", "QuestionView/Send/", "QuestionSendView.draft",
        "RevealQueue.unseen", "PopupAlarmManager.NowShowData", "PopupAlarmManager.hasShownDuringVisit",
        "Setting/Tabs/",
        "Setting/Division0/Quality/", "ChattingPopupManager.AlramOn", "ChattingPopupManager.Draft",
        "ChattingPopupPanel.nowDivision",
        "ChattingPopupPanel/Window/Tabs", "ChattingPopupPanel/Window/Board/Foot", "WarIslandView/Milestone/View",
        "ConquestPartyManager.SelectedRank",
        // Lines of the chat: the server sends others to a player who has just signed in.
        "ChattingPopupPanel/Window/Board/View", "ChattingPopupPanel.shown", "ChattingPopupPanel.isTurned",
        "ChattingPopupManager.AllChatDataList",
        "ChattingPopupManager.NormalChatDataList", "ChattingPopupManager.SystemChatDataList",
    ];

    /// <summary>Whether a part of the game may differ, see <see cref="expected"/>.</summary>
    public static bool MayDiffer(string path) => Array.Exists(expected, path.Contains);

    /// <summary>
    /// Describes each difference by the path of the object, its component and member, the first value and the second
    /// one.
    /// </summary>
    public static IEnumerable<string> Differences(State before, State after)
    {
        foreach (string path in before.Keys.Union(after.Keys))
        {
            string above = path.LastIndexOf('/') is > 0 and var end ? path[..end] : path;
            // Lists an object that has appeared or disappeared, but not its children.
            if (MayDiffer(path) || !before.ContainsKey(above) || !after.ContainsKey(above))
                continue;
            if (!before.TryGetValue(path, out var first)) yield return $"{path} appears";
            else if (!after.TryGetValue(path, out var second)) yield return $"{path} disappears";
            else
                foreach (string member in first.Keys.Union(second.Keys))
                {
                    string one = first.GetValueOrDefault(member, ""), other = second.GetValueOrDefault(member, "");
                    if (one == other || MayDiffer($"{path} {member}")) continue;
                    foreach (string change in TextDifferences.Find(one, other))
                        yield return $"{path} {member}: {change}";
                }
        }
    }
}
