/*
 * Keeps a table from the names of the square's buttons to the doors behind them. Attach fills it
 * through the Lead overloads, which wrap a view or a popup in a Door; readers look a button up in
 * All. Nothing is opened while the table is filled: views, popups and handed data are fetched when
 * a door's Open runs.
 */
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Where the buttons of the square lead, by their names. Whoever owns one may enter it himself:
/// <code>[Attaches] static void Attach() => Doors.Lead("Book", View.book);</code>
/// </summary>
public static class Doors
{
    static Dictionary<string, Door> all = [];

    /// <summary>
    /// Reads the field anew each time. Since Forget puts a new table in its place, a reference kept
    /// from before would go on showing the old doors.
    /// </summary>
    public static IReadOnlyDictionary<string, Door> All => all;

    /// <summary>
    /// A second door under the same name replaces the first, so the last caller wins.
    /// </summary>
    public static void Lead(string button, Door door) => all[button] = door;

    /// <summary>To a view, and what it is handed.</summary>
    public static void Lead(string button, View view, Func<string?>? data = null, SORT lesson = SORT.NONE, SORT guide = SORT.NONE, int tale = 0) =>
        Lead(button, new Door(Always, () => UIViewManager.Instance.PushView(view, data?.Invoke()), lesson, guide, tale));

    /// <summary>
    /// A popup that cannot be found is passed over without a word.
    /// </summary>
    static void Lead(string button, UIPopupManager.POP_UP_KIND popup) =>
        Lead(button, new Door(Always, () => UIPopupManager.GET_POPUP(popup)?.Active = true));

    static bool Always() => true;

    [Resets(nameof(all))]
    static void Forget() => all = [];

    [Attaches]
    static void Attach()
    {
        Lead("World", View.world);
        Lead("League", View.league);
        // DrumrockCard asks for this door by its exact name, and the lookup throws if it is
        // missing.
        Lead("WarislandButton", View.WarIsland, null, SORT.FIRST_JOE3, SORT.GUIDE_FIRST_JOE2, LessonOccasions.ThirdTale);
        Lead("Station", View.relayStation);
        Lead("School", View.click_school);
        Lead("Heroes", View.hero, () => GameMaster.Instance.HandOff(nameof(View.hero), "", 0));
        Lead("Items", View.item);
        Lead("Mods", View.mod);
        Lead("Research", View.research);
        Lead("Missions", View.mission);
        Lead("Book", View.book);
        Lead("ClanButton", View.clan, () => GameMaster.Instance.HandOff(nameof(View.clan), "", -1), SORT.WORLD_PLAY_2, SORT.GUIDE_WORLD_PLAY_3,
            LessonOccasions.SecondTale);
        Lead("WeeklyReward", View.weekly_reward);
        Lead("Pass", View.relayStation, () => GameMaster.Instance.HandOff(nameof(View.relayStation), "shop", 0));
        Lead("Package", UIPopupManager.POP_UP_KIND.PACKAGE);
        Lead("Message", View.message, () => "message");
        Lead("Notice", View.message, () => "notice");
        Lead("Question", View.question);
        Lead("State", UIPopupManager.POP_UP_KIND.CURRENT_STATE);
        Lead("SparkNote", UIPopupManager.POP_UP_KIND.DR_SPARK_NOTE);
    }
}
