/*
 * Supplies the lobby's requests that the evening recordings don't contain, as name and step list,
 * to the tests that disturb single requests. FindRequests appends this list to the recorded
 * requests, and Play then acts out all steps but the last, arms the fault, and performs the last
 * one. So a list has to end exactly at the step that sends its request: DefenceStart ends at the
 * Yes of the dialog, while DefenceEnd goes one step further, to the end of the battle. A name that
 * is also recorded would yield its cases twice, and the test would take the recorded steps.
 */
namespace Fablemarch.Lobby.Tests;

public abstract partial class BadLineBed
{
    /// <summary>
    /// Beginnings that several requests share. SentRequest splits them at a semicolon followed by a
    /// space, so a missing space would fuse two steps into one, and a separator at the end would
    /// leave an empty last step. Longer beginnings are built from shorter ones, so a change to
    /// LineupReview also moves OwnReview and the requests that use either. The weeks add up in the
    /// same way: FoolsWeek repeats the two steps of Week five times, WordWeek six, RobotWeek seven
    /// and PresentWeek eight, which makes 16 steps.
    /// </summary>
    const string Defence = "WarislandButton; Entrances/Defence; BattleButton; Answers/Yes",
        Summon = "WarislandButton; Entrances/Summon; Wake/Button; LineupButton; HeroFace; HeroFace[2]; HeroFace[3]; "
            + "HeroFace[4]; HeroFace[5]; BattleStartButton",
        Tombstone = "World; wheel 20; TombstoneButton02; BattleButton",
        Friendly = "ClanButton; Friendly; HattieWren; BattleButton",
        Applicant = "clan applicant; ClanButton; Member; wheel -20 Content/Ada; HattieWren",
        LineupReview = "years pass; restart; World; LineupButton; ToUpgrade; Buttons/Cancel; RegisterCommentButton",
        OwnReview = $"{LineupReview}; Good/Text; Sheet/Yes; Yes",
        Week = "until Mon 00:01; home",
        FoolsWeek = $"{Week}; {Week}; {Week}; {Week}; {Week}",
        WordWeek = $"{FoolsWeek}; {Week}",
        RobotWeek = $"{WordWeek}; {Week}",
        PresentWeek = $"{RobotWeek}; {Week}";

    /// <summary>Requests that no recorded evening sends, with the steps that send them.</summary>
    static readonly SentRequest[] unrecorded =
    [
        new("DefenceStart", Defence),
        new("DefenceEnd", $"{Defence}; battle ends"),
        new("SummonStart", Summon),
        new("SummonEnd", $"{Summon}; battle ends"),
        new("TombstoneStart", Tombstone),
        new("TombstoneEnd", $"{Tombstone}; battle ends"),
        new("FriendlyStart", Friendly),
        new("FriendlyEnd", $"{Friendly}; battle ends"),
        new("ClanAccept", $"{Applicant}; Button2"),
        new("ClanReject", $"{Applicant}; Button1"),
        new("ClanMandate",
            "ClanButton; Member; HattieWren; HattieWren; Button2; Yes; Ok; HattieWren; Button2; Yes"),
        new("AnalyticsHeroLineUpTopRecommend", LineupReview),
        new("AnalyticsHeroLineUpReview", $"{LineupReview}; Good/Text; Sheet/Yes"),
        new("AnalyticsHeroLineUpReviewDelete", $"{OwnReview}; DeleteButton; Yes"),
        new("AnalyticsHeroLineUpReviewInfo", $"{OwnReview}; Content/Note; HeroScanButton; wait 3 s; Ok; ScanInfoButton"),
        new("HeroSetAllChainAttack",
            "account Heroes.0.r 29; account Heroes.1.r 29; account Heroes.2.r 29; account Heroes.3.r 29; "
                + "account Heroes.4.r 29; restart; Heroes; Change; HeroFace; Upgrade; RankUp; Apply; wait 2 s; "
                + "HeroFace[2]; RankUp; Apply"),
        new("BannerChange",
            "years pass; restart; Research; Tab4; ResearchButton; wait 3 s; home; Research; Tab4; wheel -20; EquipButton"),
        new("DazoMissionReward",
            "years pass; restart; Heroes; HeroFace; MissionButton; CompelteButton; wait 1 s; RewardButton"),
        new("EventFoolsDayDazo", $"{FoolsWeek}; account Events.FoolsDay.Battles.Played 9; restart; EventBannerParent; "
            + "Bill[2]; APRIL_FOOL/RewardButton; Yes"),
        new("EventFoolsDayBox", $"{FoolsWeek}; wait 1 s; AprilFoolButton"),
        new("EventPlayPointExchange",
            $"{WordWeek}; account Events.JpnWords.Points 9; restart; EventBannerParent; Bill[2]; PointReward0; Yes"),
        new("EventPlayPointCompletion",
            $"{WordWeek}; account Events.JpnWords.Parcels 9; restart; EventBannerParent; Bill[2]; Word0; Yes"),
        new("EventSurveillanceRobot", $"{RobotWeek}; EventBannerParent; Bill[3]"),
        new("EventSurveillanceRobotReward", $"{RobotWeek}; account Events.MonitoringRobot.Seconds 9999; restart; "
            + "EventBannerParent; Bill[3]; MONITORING_ROBOT/RewardButton"),
        new("EventDazoPresent", $"{PresentWeek}; account Events.DrumPresent.Played 9; restart; EventBannerParent; "
            + "Bill[2]; JPN_DAZO_PRESENT/RewardButton"),
        new("PushChange", "platform lu; Settings; notice/Switch"),
        new("GuestToGoogle", "platform lu; Settings; Tabs/2; LinkPanel/GOOGLE"),
        new("GuestToFacebook", "platform lu; Settings; Tabs/2; LinkPanel/FACEBOOK"),
        new("TutorialSkip", "guide; guide; guide; SkipButtion", IsFirstDay: true),
    ];
}
