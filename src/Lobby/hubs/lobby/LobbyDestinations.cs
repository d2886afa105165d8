/*
 * Keeps a table from button name to LobbyDestination, filled at start and read through All, by
 * MoreMenu among others. The private and the view overloads of Register wrap a popup or a view in
 * an Open action and hand it to the one that writes the table. A name registered twice keeps the
 * later destination.
 */
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Where the buttons of the square lead, by their names. Whoever owns one may enter it himself:
/// <code>[RunsAtStart] static void Attach() => LobbyDestinations.Register("Book", View.book);</code>
/// </summary>
public static class LobbyDestinations
{
    /// <summary>
    /// Forget puts a new dictionary here instead of emptying the old one, so whoever holds on to an
    /// earlier All goes on seeing the old entries.
    /// </summary>
    static Dictionary<string, LobbyDestination> all = [];

    public static IReadOnlyDictionary<string, LobbyDestination> All => all;

    public static void Register(string button, LobbyDestination destination) => all[button] = destination;

    /// <summary>To a view, and what it is handed.</summary>
    public static void Register(string button, View view, Func<string?>? data = null, SORT lesson = SORT.NONE, SORT guide = SORT.NONE, int stage = 0) =>
        Register(button, new LobbyDestination(Always, () => UIViewManager.Instance.PushView(view, data?.Invoke()), lesson, guide, stage));

    /// <summary>
    /// Gives no lesson, so such a button is never locked. If GET_POPUP answers null, the tap does
    /// nothing.
    /// </summary>
    static void Register(string button, UIPopupManager.POP_UP_KIND popup) =>
        Register(button, new LobbyDestination(Always, () => UIPopupManager.GET_POPUP(popup)?.Active = true));

    static bool Always() => true;

    [Resets(nameof(all))]
    static void Forget() => all = [];

    [RunsAtStart]
    static void Attach()
    {
        Register("World", View.world);
        Register("League", View.league);
        // Locked until FIRST_JOE3 is complete, the same lesson from which LobbyBadges may mark
        // this button.
        Register("WarislandButton", View.WarIsland, null, SORT.FIRST_JOE3, SORT.GUIDE_FIRST_JOE2, TutorialTriggers.ThirdStage);
        Register("Station", View.relayStation);
        Register("School", View.click_school);
        Register("Heroes", View.hero, () => GameMaster.Instance.ViewParameter(View.hero, "", 0));
        Register("Items", View.item);
        Register("Mods", View.mod);
        Register("Research", View.research);
        Register("Missions", View.mission);
        Register("Book", View.book);
        // The parameter is fetched when the button is used, not here at start, so it fits the
        // moment of opening.
        Register("ClanButton", View.clan, () => GameMaster.Instance.ViewParameter(View.clan, "", -1), SORT.WORLD_PLAY_2, SORT.GUIDE_WORLD_PLAY_3,
            TutorialTriggers.SecondStage);
        Register("WeeklyReward", View.weekly_reward);
        Register("Pass", View.relayStation, () => GameMaster.Instance.ViewParameter(View.relayStation, "shop", 0));
        Register("Package", UIPopupManager.POP_UP_KIND.PACKAGE);
        // Shares its view with Notice; only the string handed over tells them apart.
        Register("Message", View.message, () => "message");
        Register("Notice", View.message, () => "notice");
        Register("Question", View.question);
        Register("State", UIPopupManager.POP_UP_KIND.CURRENT_STATE);
        Register("SparkNote", UIPopupManager.POP_UP_KIND.DR_SPARK_NOTE);
    }
}
