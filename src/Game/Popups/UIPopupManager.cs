namespace Fablemarch.Game;

/// <summary>Manages the popups of the lobby, by kind. Each is created on first use.</summary>
public sealed class UIPopupManager : Component
{
    // Kinds from this number on are popups that exist from the start. The others are created on first use.
    const int STATIC_KIND = 100;

    /// <summary>Template names of the popups, by <see cref="POP_UP_KIND"/>.</summary>
    static readonly IReadOnlyList<string> popupNames =
    [
        "BallToolTip",
        "GoldChipToolTip",
        "HeroTypeInfoToolTip",
        "BookCommentDetailPopup",
        "BookCommentRegisterPopup",
        "ClanDonationPopup",
        "",
        "ToChipMixPopup",
        "ConquestPartySearchPopup",
        "DropPopup",
        "EventPopup",
        "LeagueBeforeRankPanel",
        "DazoRecommendPopup",
        "PackagePopup",
        "PopupDrSprakNote",
        "RankingPopup",
        "RewardReceivePopup",
        "Setting",
        "OneStoreEventPopup",
        "CurrentStatePopup",
        "LineupInfoPopup",
        "HeroChainAttackView",
        "PopupPanelTutorialSkip",
    ];

    static UIPopupManager? popupManager;

    readonly SceneObject?[] Popups = new SceneObject?[popupNames.Count];

    /// <summary>Raised with the popup for limited-time events when it is to be opened.</summary>
    public static event Action<SceneObject>? EventPopupOpened;

    /// <summary>
    /// Popups that are part of the lobby scene and not created from templates. They begin with <see
    /// cref="POP_UP_KIND.SMART_GOGGLE"/>.
    /// </summary>
    public List<SceneObject> staticPopups { get; set; } = [];

    /// <summary>Parent object of all popups; null outside the lobby.</summary>
    public static SceneObject? GET_TRANSFORM() => popupManager.OrNull()?.Object;

    /// <summary>
    /// Finds or creates the popup of a kind; null outside the lobby. A new popup is hidden, and the caller must show
    /// it.
    /// </summary>
    public static SceneObject? GET_POPUP(POP_UP_KIND kind) => popupManager.OrNull()?.PopupOf((int)kind);

    public static void ShowHeroTypeInfoToolTip() => GET_POPUP(POP_UP_KIND.HERO_TYPE_INFO)?.Active = true;

    [FixedName] public static void ShowEventPopup()
    {
        if (GET_POPUP(POP_UP_KIND.EVENT) is { } board) EventPopupOpened?.Invoke(board);
    }

    protected override void OnCreate() => popupManager = this;

    SceneObject? PopupOf(int kind)
    {
        var popup = kind >= STATIC_KIND ? staticPopups.ElementAtOrDefault(kind - STATIC_KIND) : Create(kind);
        popup.OrNull()?.Get<Popup>()?.FinishLeaving();
        return popup;
    }

    SceneObject? Create(int kind)
    {
        if (Popups[kind] == null) Popups[kind] = Resources.Load<SceneObject>(popupNames[kind])?.Copy(Object);
        return Popups[kind];
    }

    public enum POP_UP_KIND
    {
        BALL = 0,
        GOLD_CHIP = 1,
        HERO_TYPE_INFO = 2,
        BOOK_COMMENT_DETAIL = 3,
        BOOK_COMMENT_REGIST = 4,
        CLAN_DONATION = 5,
        COMBINATION_SPLIT = 7,
        CONQUEST_PARTY_SEARCH = 8,
        DROP = 9,
        EVENT = 10,
        LEAGUE_BEFORE_RANK = 11,
        DAZO_RECOMMEND = 12,
        PACKAGE = 13,
        DR_SPARK_NOTE = 14,
        RANKING = 15,
        WEEKLY_REWARD_RECEIVE = 16,
        SETTING = 17,
        ONE_STORE_EVENT = 18,
        CURRENT_STATE = 19,
        LINE_UP_INFO = 20,
        HERO_CHAIN_ATTACK = 21,
        TUTORIAL_SKIP = 22,
        SMART_GOGGLE = 100,
        IGNORE_CLICK = 101,
        ATTENDANCE = 102,
        TUTORIAL_HERO_IMAGE = 103,
    }

    internal static void ResetStatics()
    {
        popupManager = null;
        EventPopupOpened = null;
    }
}
