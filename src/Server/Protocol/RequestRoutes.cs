/*
 * Maps the path of a request to the RequestRoute that answers it. The table of player routes is
 * copied once, when the class is initialized, developer routes are added to the copy, and the
 * result is frozen as All, where RequestDispatcher looks up the path of each request. A route
 * names one handler and, for some paths, further methods whose members are merged into the reply
 * in the order listed, so a later one wins if two give the same name. HasLog makes the dispatcher
 * read the battle log from the form field "result" before the handler runs, and IsCompressed makes
 * it pack the reply. Static initializers run from top to bottom, so the lists of parts must stay
 * above the table that uses them, and the table above All.
 */
using System.Collections.Frozen;
using Part = System.Func<Fablemarch.Server.RequestContext, object>;

namespace Fablemarch.Server;

/// <summary>All HTTP requests that a game can send: the path of each, and the method that handles it.</summary>
static partial class RequestRoutes
{
    /// <summary>Methods that add members to the reply of every kind of login.</summary>
    static readonly Part[] loginParts =
    [
        LeagueSeason.CreateReply, ClanResearchRequests.Effects, Clans.CreateReply, ConquestPartyMessages.SettleFinished,
        EventReplies.Events,
        TreasureShipRequests.Place, SocketAddressReply.Addresses, DazoMissionRequests.CreateReply,
        RelayStationRequests.CreateReply,
        TutorialRequests.CreateReply
    ];

    /// <summary>Methods that add members to the reply to a request about the time, which may begin a new day.</summary>
    static readonly Part[] newDayParts =
    [
        WorldMissionCounters.All, AttendanceProgress.GiveReward, EventReplies.Events, LeagueSeason.CreateReply,
        NoticeRequests.LetterCount // Last, because the parts before it can send letters.
    ];

    /// <summary>Requests of the game. Only developers send others, see <see cref="AddDeveloperRoutes"/>.</summary>
    static readonly Dictionary<string, RequestRoute> playerRoutes = new()
    {
        ["/Game/ClanIntroduce"] = new(ClanLeaderRequests.ClanIntroduce),
        ["/Game/ClanAccept"] = new(ClanLeaderRequests.ClanAccept),
        ["/Game/ClanReject"] = new(ClanLeaderRequests.ClanReject),
        ["/Game/ClanAppointment"] = new(ClanLeaderRequests.ClanAppointment),
        ["/Game/ClanDismissal"] = new(ClanLeaderRequests.ClanDismissal),
        ["/Game/ClanMandate"] = new(ClanLeaderRequests.ClanMandate),
        ["/Game/ClanExile"] = new(ClanLeaderRequests.ClanExile),
        ["/Game/ClanChangeType"] = new(ClanLeaderRequests.ClanChangeType),

        ["/Game/ClanInfo"] = new(ClanMainRequests.ClanInfo),
        ["/Game/ClanFriendlyBattleHistoryList"] = new(ClanMainRequests.ClanFriendlyBattleHistoryList),
        ["/Game/ClanAttendance"] = new(ClanMainRequests.ClanAttendance),
        ["/Game/ClanAttendanceReward"] = new(ClanMainRequests.ClanAttendanceReward),
        ["/Game/ClanMissionReward"] = new(ClanMainRequests.ClanMissionReward),
        ["/Game/ClanHistoryList"] = new(ClanMainRequests.ClanHistoryList),
        ["/Game/ClanChangeNotice"] = new(ClanMainRequests.ClanChangeNotice),

        ["/Game/ClanList"] = new(ClanMembershipRequests.ClanList),
        ["/Game/ClanCreate"] = new(ClanMembershipRequests.ClanCreate),
        ["/Game/ClanJoin"] = new(ClanMembershipRequests.ClanJoin),
        ["/Game/ClanJoinCancel"] = new(ClanMembershipRequests.ClanJoinCancel),
        ["/Game/ClanSecession"] = new(ClanMembershipRequests.ClanSecession),
        ["/Game/ClanDeconstruction"] = new(ClanMembershipRequests.ClanDeconstruction),
        ["/Game/ClanChangeMsg"] = new(ClanMembershipRequests.ClanChangeMsg),

        ["/Game/ClanResearchInfo"] = new(ClanResearchRequests.ClanResearchInfo),
        ["/Game/ClanResearchDonation"] = new(ClanResearchRequests.ClanResearchDonation),
        ["/Game/ClanResearchReward"] = new(ClanResearchRequests.ClanResearchReward),

        ["/Game/EventFoolsDayDazo"] = new(BattleEventRequests.EventFoolsDayDazo),
        ["/Game/EventFoolsDayBox"] = new(BattleEventRequests.EventFoolsDayBox),
        ["/Game/EventDazoPresent"] = new(BattleEventRequests.EventDazoPresent),
        ["/Game/EventWorldClearPresent"] = new(BattleEventRequests.EventWorldClearPresent),

        ["/Game/JoesDealMain"] = new(PointEventRequests.JoesDealMain),
        ["/Game/JoesDealReward"] = new(PointEventRequests.JoesDealReward),
        ["/Game/TreasureHuntMain"] = new(PointEventRequests.TreasureHuntMain),
        ["/Game/TreasureHuntReward"] = new(PointEventRequests.TreasureHuntReward),
        ["/Game/EventBingoMain"] = new(PointEventRequests.EventBingoMain),
        ["/Game/EventBingoReward"] = new(PointEventRequests.EventBingoReward),
        ["/Game/EventSurveillanceRobot"] = new(PointEventRequests.EventSurveillanceRobot),
        ["/Game/EventSurveillanceRobotReward"] = new(PointEventRequests.EventSurveillanceRobotReward),

        ["/Game/StageReward"] = new(StageRewardRequests.StageReward, WorldMissionCounters.All),

        ["/Game/TreasureShipMain"] = new(TreasureShipRequests.TreasureShipMain),
        ["/Game/TreasureShipDrawList"] = new(TreasureShipRequests.TreasureShipDrawList),
        ["/Game/TreasureShipDraw"] = new(TreasureShipRequests.TreasureShipDraw),
        ["/Game/TreasureShipTrade"] = new(TreasureShipRequests.TreasureShipTrade),

        ["/Game/EventWordExchange"] = new(WordEventRequests.EventWordExchange),
        ["/Game/EventPlayPointExchange"] = new(WordEventRequests.EventPlayPointExchange),
        ["/Game/EventWordCompletion"] = new(WordEventRequests.EventWordCompletion),
        ["/Game/EventPlayPointCompletion"] = new(WordEventRequests.EventPlayPointCompletion),

        ["/Game/GuestToGoogle"] = new(AccountLinkRequests.GuestToGoogle),
        ["/Game/GuestToFacebook"] = new(AccountLinkRequests.GuestToFacebook),
        ["/Game/GuestToMoveGoogle"] = new(AccountLinkRequests.GuestToMoveGoogle),
        ["/Game/GuestToMoveFacebook"] = new(AccountLinkRequests.GuestToMoveFacebook),
        ["/Game/InitAccount"] = new(AccountLinkRequests.InitAccount),

        ["/Auth/ReqKey"] = new(AuthRequests.ReqKey),
        ["/Auth/CheckAccount"] = new(AuthRequests.CheckAccount),
        ["/Auth/GuestLogin"] = new(AuthRequests.GuestLogin),
        ["/Auth/GuestRegister"] = new(AuthRequests.GuestRegister),
        ["/Auth/ServerList"] = new(AuthRequests.ServerList),
        ["/Auth/FcmRegister"] = new(AuthRequests.FcmRegister),

        ["/Game/BannerInfo"] = new(BannerRequests.BannerInfo),
        ["/Game/BannerIdInfo"] = new(BannerRequests.BannerIdInfo),
        ["/Game/BannerChange"] = new(BannerRequests.BannerChange),

        ["/Game/ClickSchoolReward"] = new(ClickSchoolRequests.ClickSchoolReward),

        ["/Game/DazoMissionReward"] = new(DazoMissionRequests.DazoMissionReward),

        ["/Game/DefenceStart"] = new(DefenceRequests.DefenceStart),
        ["/Game/DefenceEnd"] = new(DefenceRequests.DefenceEnd) { HasLog = true },
        ["/Game/DefenceMain"] = new(DefenceRequests.DefenceMain),

        ["/Game/ItemEquip"] = new(EquipmentRequests.ItemEquip),
        ["/Game/ModEquip"] = new(EquipmentRequests.ModEquip),

        ["/Game/HeroExplorationStart"] = new(ExplorationRequests.HeroExplorationStart),
        ["/Game/HeroExplorationEnd"] = new(ExplorationRequests.HeroExplorationEnd),

        ["/Game/FriendlyStart"] = new(FriendlyRequests.FriendlyStart),
        ["/Game/FriendlyEnd"] = new(FriendlyRequests.FriendlyEnd) { HasLog = true },

        ["/New"] = new(GreetingRequests.New),

        ["/Game/HeroRecord"] = new(HeroRecordRequests.HeroRecord),

        ["/Game/HeroUpgrade"] = new(HeroRequests.HeroUpgrade),
        ["/Game/HeroOverclock"] = new(HeroRequests.HeroOverclock),
        ["/Game/HeroChangeSkill"] = new(HeroRequests.HeroChangeSkill),
        ["/Game/HeroEquipSkin"] = new(HeroRequests.HeroEquipSkin),
        ["/Game/HeroEquipSpray"] = new(HeroRequests.HeroEquipSpray),

        ["/Game/LeagueStart"] = new(LeagueMatchRequests.LeagueStart),
        ["/Game/LeagueEnd"] = new(LeagueMatchRequests.LeagueEnd) { HasLog = true },

        ["/Game/LeagueMain"] = new(LeaguePageRequests.LeagueMain),
        ["/Game/LeagueRankList"] = new(LeaguePageRequests.LeagueRankList),
        ["/Game/LeagueLastWeekRankList"] = new(LeaguePageRequests.LeagueLastWeekRankList),
        ["/Game/LeagueLineup"] = new(LeaguePageRequests.LeagueLineup),
        ["/Game/LeagueLastWeekRankInfo"] = new(LeaguePageRequests.LeagueLastWeekRankInfo),
        ["/Game/LeagueLineupAnalysis"] = new(LeaguePageRequests.LeagueLineupAnalysis),
        ["/Game/LeagueBattleLogList"] = new(LeaguePageRequests.LeagueBattleLogList),
        ["/Game/LeagueReward"] = new(LeaguePageRequests.LeagueReward),

        ["/Game/HeroSetLineup"] = new(LineupRequests.HeroSetLineup),
        ["/Game/HeroSetLineupPos"] = new(LineupRequests.HeroSetLineupPos),
        ["/Game/HeroLineUpBuy"] = new(LineupRequests.HeroLineUpBuy),
        ["/Game/HeroSetAllChainAttack"] = new(LineupRequests.HeroSetAllChainAttack),

        ["/Game/MessageList"] = new(MailRequests.MessageList),
        ["/Game/MessageRecv"] = new(MailRequests.MessageRecv),
        ["/Game/MessageRecvAll"] = new(MailRequests.MessageRecvAll),

        ["/Game/MissionReward"] = new(MissionRequests.MissionReward),

        ["/Game/ModMix"] = new(MixRequests.ModMix),
        ["/Game/ItemMix"] = new(MixRequests.ItemMix),
        ["/Game/HeroMix"] = new(MixRequests.HeroMix),

        ["/Game/NoticeList"] = new(NoticeRequests.NoticeList),
        ["/Game/NoticeContent"] = new(NoticeRequests.NoticeContent),

        ["/Auth/GoogleLogin"] = new(PlatformAuthRequests.GoogleLogin),
        ["/Auth/FacebookLogin"] = new(PlatformAuthRequests.FacebookLogin),
        ["/Auth/GoogleRegister"] = new(PlatformAuthRequests.GoogleRegister),
        ["/Auth/FacebookRegister"] = new(PlatformAuthRequests.FacebookRegister),

        ["/Game/AnalyticsPopularHeroLineUp"] = new(PopularLineupRequests.AnalyticsPopularHeroLineUp),

        ["/Game/CustomerList"] = new(QuestionRequests.CustomerList),
        ["/Game/CustomerContent"] = new(QuestionRequests.CustomerContent),
        ["/Game/CustomerWrite"] = new(QuestionRequests.CustomerWrite),

        ["/Game/BallOpen"] = new(RelayStationRequests.BallOpen),
        ["/Game/TodayHeroPurchase"] = new(RelayStationRequests.TodayHeroPurchase),
        ["/Game/TimeBoxOpen"] = new(RelayStationRequests.TimeBoxOpen),

        ["/Game/ResearchReward"] = new(ResearchRequests.ResearchReward),

        ["/Game/Login"] = new(SessionRequests.Login, loginParts) { IsCompressed = true },
        ["/Game/SessionCheck"] = new(SessionRequests.SessionCheck),
        ["/Game/TimeUpdate"] = new(SessionRequests.TimeUpdate, newDayParts),
        ["/Game/PushChange"] = new(SessionRequests.PushChange),
        ["/Game/ClientLogWrite"] = new(SessionRequests.ClientLogWrite),

        ["/Game/StageUpgrade"] = new(StageRequests.StageUpgrade),
        ["/Game/StageDowngrade"] = new(StageRequests.StageDowngrade),
        ["/Game/StageChallengeRank"] = new(StageRequests.StageChallengeRank),
        ["/Game/StageWeeklyMissionReward"] = new(StageRequests.StageWeeklyMissionReward),

        ["/Game/SummonInit"] = new(SummonRequests.SummonInit),
        ["/Game/SummonStart"] = new(SummonRequests.SummonStart),
        ["/Game/SummonEnd"] = new(SummonRequests.SummonEnd) { HasLog = true },
        ["/Game/SummonMain"] = new(SummonRequests.SummonMain),

        ["/Game/SprayToChip"] = new(ToChipRequests.SprayToChip),
        ["/Game/ModToChip"] = new(ToChipRequests.ModToChip),
        ["/Game/ItemToChip"] = new(ToChipRequests.ItemToChip),

        ["/Game/TombstoneUserList"] = new(TombstoneRequests.TombstoneUserList),
        ["/Game/TombstoneStart"] = new(TombstoneRequests.TombstoneStart),
        ["/Game/TombstoneEnd"] = new(TombstoneRequests.TombstoneEnd) { HasLog = true },
        ["/Game/TombstoneDetoxMod"] = new(TombstoneRequests.TombstoneDetoxMod),

        ["/Game/TutorialPlay"] = new(TutorialRequests.TutorialPlay),
        ["/Game/TutorialSkip"] = new(TutorialRequests.TutorialSkip),

        ["/Game/ContentPlayCharge"] = new(WarIslandRequests.ContentPlayCharge),
        ["/Game/ContentSuperDiceUp"] = new(WarIslandRequests.ContentSuperDiceUp),
        ["/Game/FellowshipReward"] = new(WarIslandRequests.FellowshipReward),

        ["/Game/WeeklyRewardTopUser"] = new(WeeklyRewardRequests.WeeklyRewardTopUser),
        ["/Game/WeeklyRewardAwardList"] = new(WeeklyRewardRequests.WeeklyRewardAwardList),
        ["/Game/WeeklyRewardInfo"] = new(WeeklyRewardRequests.WeeklyRewardInfo),
        ["/Game/MonthlyRewardInfo"] = new(WeeklyRewardRequests.MonthlyRewardInfo),
        ["/Game/WeeklyRewardMyAward"] = new(WeeklyRewardRequests.WeeklyRewardMyAward),
        ["/Game/BannerWeeklyRewardInfo"] = new(WeeklyRewardRequests.BannerWeeklyRewardInfo),
        ["/Game/BannerMonthlyRewardInfo"] = new(WeeklyRewardRequests.BannerMonthlyRewardInfo),
        ["/Game/WeeklyRewardRecv"] = new(WeeklyRewardRequests.WeeklyRewardRecv),
        ["/Game/MonthlyRewardRecv"] = new(WeeklyRewardRequests.MonthlyRewardRecv),

        ["/Game/StageStart"] = new(WorldBattleRequests.StageStart),
        ["/Game/StageEnd"] = new(WorldBattleRequests.StageEnd, WorldMissionCounters.All) { HasLog = true },

        ["/Game/AnalyticsHeroRankList"] = new(AnalyticsRankRequests.AnalyticsHeroRankList),
        ["/Game/AnalyticsHeroLineUpRankList"] = new(AnalyticsRankRequests.AnalyticsHeroLineUpRankList),

        ["/Game/AnalyticsHeroReviewList"] = new(HeroReviewRequests.AnalyticsHeroReviewList),
        ["/Game/AnalyticsHeroTopRecommend"] = new(HeroReviewRequests.AnalyticsHeroTopRecommend),
        ["/Game/AnalyticsHeroReview"] = new(HeroReviewRequests.AnalyticsHeroReview),
        ["/Game/AnalyticsHeroReviewDelete"] = new(HeroReviewRequests.AnalyticsHeroReviewDelete),
        ["/Game/AnalyticsHeroReviewRecommend"] = new(HeroReviewRequests.AnalyticsHeroReviewRecommend),
        ["/Game/AnalyticsHeroReviewInfo"] = new(HeroReviewRequests.AnalyticsHeroReviewInfo),
        ["/Game/AnalyticsHeroReviewMyList"] = new(HeroReviewRequests.AnalyticsHeroReviewMyList),

        ["/Game/AnalyticsHeroLineUpReviewList"] = new(LineupReviewRequests.AnalyticsHeroLineUpReviewList),
        ["/Game/AnalyticsHeroLineUpTopRecommend"] = new(LineupReviewRequests.AnalyticsHeroLineUpTopRecommend),
        ["/Game/AnalyticsHeroLineUpReview"] = new(LineupReviewRequests.AnalyticsHeroLineUpReview),
        ["/Game/AnalyticsHeroLineUpReviewDelete"] = new(LineupReviewRequests.AnalyticsHeroLineUpReviewDelete),
        ["/Game/AnalyticsHeroLineUpReviewRecommend"] = new(LineupReviewRequests.AnalyticsHeroLineUpReviewRecommend),
        ["/Game/AnalyticsHeroLineUpReviewInfo"] = new(LineupReviewRequests.AnalyticsHeroLineUpReviewInfo),
        ["/Game/AnalyticsHeroLineUpReviewMyList"] = new(LineupReviewRequests.AnalyticsHeroLineUpReviewMyList)
    };

    /// <summary>Routes by the path of the request.</summary>
    public static FrozenDictionary<string, RequestRoute> All { get; } = CollectAll();

    /// <summary>
    /// Runs once, as the initializer of All, and needs playerRoutes to be filled by then. If All
    /// were declared above that table, the field would still be null here, and the copy would
    /// throw. An exception from here surfaces as a TypeInitializationException at the first use of
    /// the class and again at each later use, so no request would find its route until the process
    /// is restarted.
    /// </summary>
    static FrozenDictionary<string, RequestRoute> CollectAll()
    {
        // The copy keeps playerRoutes as it is, whatever is added or replaced afterwards. It is
        // shallow: both dictionaries refer to the same RequestRoute objects, whose flags can only
        // be set when they are created. Paths are compared exactly, including case, as no comparer
        // is given. For example, "/Game/Login" finds its route, but "/game/login" and
        // "/Game/Login/" don't; the dispatcher counts those two as unknown and replies with
        // ErrorCode.Unclear. A path that is listed twice in the table above raises no error,
        // because its entries are set by index: the last one counts.
        var routes = new Dictionary<string, RequestRoute>(playerRoutes);
        // Must come after the copy and before the freeze, because a frozen dictionary accepts no
        // new entries. The method receives the dictionary itself and changes it in place, so there
        // is no result to take over. It sees all player routes already present: setting one of
        // their paths by index replaces that route in All, whereas Add throws for a path that
        // exists, which would make the initialization of the whole class fail.
        AddDeveloperRoutes(routes);
        // Freezing takes longer than copying but makes lookups faster, which pays off here because
        // it happens once and the dispatcher then searches the result for each request it has
        // read. That search runs before the request enters the queue, so several threads can do it
        // at the same time; they need no lock, because the frozen dictionary can't change any
        // more. A route that is added to the ordinary dictionary after this line would not appear
        // in All.
        return routes.ToFrozenDictionary();
    }

    /// <summary>
    /// Adds the requests that only developers send. Releases leave out the file that implements this, and the call then
    /// does nothing.
    /// </summary>
    static partial void AddDeveloperRoutes(Dictionary<string, RequestRoute> routes);
}
