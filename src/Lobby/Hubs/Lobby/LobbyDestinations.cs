using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Table of the targets of all buttons on the lobby's main screen, by the names of their scene objects.
/// </summary>
public static class LobbyDestinations
{
    public static IReadOnlyDictionary<string, LobbyDestination> All { get; } = new Dictionary<string, LobbyDestination>
    {
        ["AprilFoolButton"] = new(() => LobbyEvents.IsBoxThere, LobbyEvents.OpenBox),
        ["World"] = To(View.world),
        ["League"] = To(View.league),
        ["WarislandButton"] =
            To(View.WarIsland, null, SORT.FIRST_JOE3, SORT.GUIDE_FIRST_JOE2, TutorialTriggers.ThirdStage),
        ["Station"] = To(View.relayStation),
        ["School"] = To(View.click_school),
        ["Heroes"] = To(View.hero, static () => HeroBookView.HubInitData),
        ["Items"] = To(View.item),
        ["Mods"] = To(View.mod),
        ["Research"] = To(View.research),
        ["Missions"] = To(View.mission),
        ["Book"] = To(View.book),
        ["ClanButton"] = To(View.clan, static () => ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.NONE),
            SORT.WORLD_PLAY_2, SORT.GUIDE_WORLD_PLAY_3, TutorialTriggers.SecondStage),
        ["WeeklyReward"] = To(View.weekly_reward),
        ["Pass"] = To(View.relayStation, static () => RelayStationView.BuildInitData(true, false)),
        ["Package"] = To(UIPopupManager.POP_UP_KIND.PACKAGE),
        ["Message"] = To(View.message, static () => "message"),
        ["Notice"] = To(View.message, static () => "notice"),
        ["Question"] = To(View.question),
        ["State"] = To(UIPopupManager.POP_UP_KIND.CURRENT_STATE),
        ["SparkNote"] = To(UIPopupManager.POP_UP_KIND.DR_SPARK_NOTE),
    };

    /// <summary>Creates the target of a button that opens a view.</summary>
    /// <param name="data">Returns the parameter with which the view is opened.</param>
    static LobbyDestination To(View view, Func<string?>? data = null, SORT tutorial = SORT.NONE, SORT guide = SORT.NONE,
        int stage = 0) =>
        new(Always, () => UIViewManager.Instance.PushView(view, data?.Invoke()), tutorial, guide, stage);

    static LobbyDestination To(UIPopupManager.POP_UP_KIND popup) =>
        new(Always, () => UIPopupManager.GET_POPUP(popup)?.Active = true);

    /// <summary>Condition of places that are always unlocked.</summary>
    static bool Always() => true;
}
