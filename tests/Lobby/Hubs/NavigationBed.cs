/*
 * Holds the tables that navigation tests walk through and the wait they need between two steps.
 * The popup kinds are derived from the enum, while the views are a written list that pairs each
 * opening with the taps to make there and the number of back presses that lead to the main view. A
 * test opens an entry, lets the lobby come to rest with Settle, and can then tap or go back. Both
 * sequences are built anew when they are read, so tests share no state through them.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests that open all views of the lobby in each possible way, and all popups.</summary>
public abstract class NavigationBed : OnlineBed
{
    /// <summary>
    /// Asks for the singleton at each use and keeps no copy, so code that runs after a restart gets
    /// the instance that is current then.
    /// </summary>
    protected static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>All popups except those that nothing opens.</summary>
    protected internal static IEnumerable<UIPopupManager.POP_UP_KIND> Popups =>
        Enum.GetValues<UIPopupManager.POP_UP_KIND>()
            .Where(kind => kind is <= UIPopupManager.POP_UP_KIND.SMART_GOGGLE
            and not (UIPopupManager.POP_UP_KIND.RANKING or UIPopupManager.POP_UP_KIND.ONE_STORE_EVENT
                or UIPopupManager.POP_UP_KIND.LINE_UP_INFO
                or UIPopupManager.POP_UP_KIND.HERO_CHAIN_ATTACK));

    /// <param name="Data">The data with which the view is opened.</param>
    /// <param name="Taps">The buttons to press there, in this order.</param>
    /// <param name="Steps">How often the back key has to be pressed to return to the main view.</param>
    protected internal sealed record ViewPath(View View, string? Data, string Taps, int Steps)
    {
        /// <summary>
        /// Replaces the text that a record generates. Steps is left out, and null data becomes an
        /// empty string, so the third entry below reads "book", two spaces, "Ribbons/World".
        /// </summary>
        public override string ToString() => $"{View} {Data} {Taps}";
    }

    /// <summary>The ways from the main view first, then those from links, the chat and other views.</summary>
    protected internal static IEnumerable<ViewPath> ViewPaths =>
    [
        new(View.book, null, "", 1),
        new(View.book, null, "Ribbons/World", 1),
        new(View.book, null, "History/View/Content/joan", 2),
        new(View.book, BookView.BuildInitData(18, showCommentView: false, 0), "", 1),
        new(View.book, BookView.BuildInitData((int)BookAnalyticsView.Kind.Heroes + 1, 0, 1, 1), "", 1),
        new(View.league, null, "", 1),
        new(View.message, null, "Row/Record", 1),
        new(View.message, "message", "Row/Notice", 1),
        new(View.world, null, "", 1),
        new(View.world, null, "WorldStages/14", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.exploration, 1), "", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.challengeInfo, -1), "", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.weekMission, -1), "", 2),
        new(View.world, WorldView.BuildInitData(WorldView.View.tombsone, -1), "", 2),
        new(View.hero, null, "", 1),
        new(View.hero, null, "MenusPanel/Upgrade", 2),
        new(View.hero, null, "MenusPanel/Skin", 2),
        new(View.hero, null, "MenusPanel/Spray", 2),
        new(View.item, null, "Tabs/Tab2", 1),
        new(View.item, "18", "", 1),
        new(View.mod, null, "Tabs/Tab3", 1),
        new(View.mod, "18,0", "", 1),
        new(View.relayStation, null, "SuperBall/Basket", 1),
        new(View.relayStation, RelayStationView.BuildInitData(true, false), "", 2),
        new(View.research, "ITEM", "BottomButtons/Tab2", 1),
        new(View.mission, null, "", 1),
        new(View.WarIsland, "defence", "", 2),
        new(View.WarIsland, "summon", "", 2),
        new(View.WarIsland, "conquest", "", 2),
        new(View.lineup, LineupView.BuildInitData(LineupManager.KIND.DEFENCE), "", 1),
        new(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD), "Signs/Formation", 2),
        new(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD), "Signs/RecommendInfo", 2),
        new(View.question, null, "Buttons/SkillTip", 2),
        new(View.weekly_reward, null, "Sorts/Monthly", 1),
        new(View.weekly_reward,
            WeeklyRewardView.BuildInitData((int)WeeklyRewardView.REWARD_SORT.MONTHLY,
                (int)WeeklyRewardScript.CONTENT_KIND.LEAGUE, 0), "Sorts/Weekly Kinds/Next", 1),
        new(View.clan, null, "Tabs/Row/Friendly", 1),
        new(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.FRIENDLY), "Tabs/Row/Member", 1),
        new(View.clan, ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.FRIENDLY), "Content/MossyKettle", 2),
        new(View.click_school, null, "Tabs/Sort3", 1),
    ];

    /// <summary>
    /// Gives the lobby at least 8 × 0.15 = 1.2 seconds of its own time before it checks anything. A
    /// single wait wouldn't do, because a reply can cause another request or an animation that
    /// begins only in a later frame.
    /// </summary>
    protected void Settle()
    {
        for (int i = 0; i < 8; i++)
        {
            // Replies come first in each round, so that the frames after them can already work
            // with the new data.
            WaitForReplies();
            Seconds(0.15f);
        }
        // Both conditions are needed: a finished change of view doesn't help a test as long as
        // clicks are still ignored.
        Until(() => !Lobby.IsChangingView() && !IgnoreClicks.isOn, "the view is open", step: 0.1f);
    }
}
