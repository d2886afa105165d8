/*
 * Holds the tables of the tutorial against the running interface: its actions find and press their
 * controls, its backgrounds open the right screens, and its dialogue fits the space in five
 * languages. The actions follow the roads, where each one starts from what the previous one left
 * open, and Go returns to a known view before the next road. Before a step, the tests wait until
 * the screen is reached and clicks are accepted. Missed actions and texts that don't fit are
 * gathered in a list that must be empty, so one run names them all.
 */
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby.Tests;

/// <summary>All texts of the tutorial, and all actions that a lesson may ask for.</summary>
public sealed class TutorialActionTests : OnlineBed
{
    /// <summary>The space for text and name in the dialogue.</summary>
    const float LineWidth = 870, SheetHeight = 80, SlipWidth = 226;

    /// <summary>Actions that need a battle, the first ball or a lesson. Other tests of tutorials use them.</summary>
    static readonly SELECT[] elsewhere =
    [
        SELECT.NO_EVENT, SELECT.MESSAGE, SELECT.VR_CLASS, SELECT.TUTORIAL_SKIP_POPUP, SELECT.WORLD_NORMAL_BATTLE,
        SELECT.BATTLE_RESULT_MAIN,
        SELECT.BATTLE_RESULT_EXIT,
        SELECT.LEAGUE_BATTLE_START, SELECT.LEAGUE_BATTLE_START_GOLD_OK, SELECT.LINEUP_BATTLE_START,
        SELECT.RELAY_STATION_BALL_SUPER, SELECT.RELAY_STATION_OPEN,
        SELECT.CLICK_SCHOOL_EXERCISE,
    ];

    /// <summary>Actions to test, in their order, with the view in which they start.</summary>
    static readonly (View From, SELECT[] Deeds)[] roads =
    [
        (View.main,
            [SELECT.HERO, SELECT.HERO_ABILITY, SELECT.HERO_SKILL, SELECT.HERO_WORK, SELECT.HERO_CONTENTS_PANEL,
                SELECT.HERO_SPRAY, SELECT.HERO_SPRAY_CANCLE,
                SELECT.HERO_SKIN, SELECT.BACK]),
        (View.main,
            [SELECT.HERO, SELECT.HERO_UPGRADE, SELECT.UPGRADE_SELECT_RANK, SELECT.UPGRADE_SELECT_TECH,
                SELECT.UPGRADE_SELECT_UPGRADE]),
        (View.main, [SELECT.HERO, SELECT.FIRST_MOD_SELECT]),
        (View.main, [SELECT.HERO, SELECT.HERO_WEAPON]),
        (View.main, [SELECT.HERO, SELECT.HERO_SEAL]),
        (View.main, [SELECT.BOOK, SELECT.BOOK_MYTH_FIRST_HERO, SELECT.BOOK_MYTH_FIRST_HERO_COMMENT_INFO]),
        (View.main, [SELECT.MOD, SELECT.SPLIT_COMBINE_OPEN, SELECT.COMBINE, SELECT.SPLIT_COMBINE_CLOSE]),
        (View.main, [SELECT.MISSION]),
        (View.main, [SELECT.ITEM, SELECT.ITEM_FIRST, SELECT.ITEM_ROUTE, SELECT.ITEM_HERO]),
        (View.main, [SELECT.LEAGUE]),
        (View.main,
            [SELECT.WORLD, SELECT.WORLD_MAIN_STAGE, SELECT.WORLD_MAIN_LINEUP_WORLD_1_DROP_ITEM_POPUP_OPEN,
                SELECT.DROP_ITEM_POPUP_CLOSE,
                SELECT.WORLD_MAIN_LINEUP_WORLD_1_DOWNGRADE, SELECT.WORLD_MAIN_LINEUP_WORLD_1_UPGRADE,
            SELECT.WORLD_CLOSE_STAGE_INFO, SELECT.WORLD_JOE_HIDE]),
        (View.world, [SELECT.WORLD_MAIN_EXPLORATION_HISTORY]),
        (View.world, [SELECT.WORLD_MAIN_LINEUP, SELECT.WORLD_MAIN_LINEUP_FORMATION]),
        (View.lineup, [SELECT.WORLD_MAIN_LINEUP_CHAIN_ATTACK]),
        (View.world,
            [SELECT.WORLD_SUPER_BALL_1_CLICK, SELECT.WORLD_SUPER_BALL_1_CLOSE,
                SELECT.WORLD_MAIN_LINEUP_DR_SPARK_WEEKLY_MISSION]),
        (View.world, [SELECT.WORLD_TOMBSTONE_CREATE, SELECT.WORLD_TOMBSTONE]),
        (View.main, [SELECT.CLAN_GUEST]),
        (View.main, [SELECT.WARISLAND, SELECT.WARISLAND_DEFENCE]),
        (View.WarIsland, [SELECT.WARISLAND_SUMMON]),
        (View.WarIsland, [SELECT.WARISLAND_CONQUEST]),
        (View.main, [SELECT.RELAY_STATION, SELECT.RELAY_STATION_DROP_POPUP]),
        (View.main,
            [SELECT.RESEARCH, SELECT.RESEARCH_TAB, SELECT.RESEARCH_BANNER, SELECT.RESEARCH_START, SELECT.RESEARCH_HERO,
                SELECT.RESEARCH_INFO]),
        (View.main,
            [SELECT.GOALS, SELECT.CLICK_SCHOOL_DIVISION_2, SELECT.CLICK_SCHOOL_SET_BUTTON_END,
                SELECT.CLICK_SCHOOL_START, SELECT.CLICK_SCHOOL_END,
                SELECT.CLICK_SCHOOL_DIVISION_3, SELECT.CLICK_SCHOOL_DIVISION_4, SELECT.CLICK_SCHOOL_DIVISION_1]),
        (View.main, [SELECT.CLICK_SCHOOL_MAIN]),
        (View.main,
            [SELECT.SMART_GOGGLE, SELECT.SMART_GOGGLE_CLOSE, SELECT.HERO_IMAGE_OPEN, SELECT.HERO_IMAGE_CLOSE,
                SELECT.STAMP_SUPERPASS_EFFECT,
                SELECT.SUPERPASS_POPUP_CLOSE]),
    ];

    /// <summary>
    /// Runs all roads and notes the actions that could not be done. A missed action doesn't stop
    /// its road, so the ones after it may be reported too, as they lack the screen that it should
    /// have opened.
    /// </summary>
    [Test]
    public void Every_tutorial_action_presses_its_button()
    {
        SignInAs("LunaTorcida");
        EnterView(View.main);
        var missed = new List<string>();
        foreach (var (from, deeds) in roads)
        {
            // Each road starts anew, whatever the last one left open.
            Go(from);
            foreach (var select in deeds)
            {
                Until(() => TutorialScreens.IsReached() && !IgnoreClicks.isOn, $"{select} can be started", step: 0.1f);
                // Closing needs an open reward. If the click before it has shown none, the test
                // opens one.
                if (select == SELECT.WORLD_SUPER_BALL_1_CLOSE && !PopupReward.IsOn()) Open();
                // This element only appears during an explanation.
                if (select == SELECT.STAMP_SUPERPASS_EFFECT)
                    TutorialManager.Instance.goGuideTutorialSort(SORT.GUIDE_FIRST_QUESTION);
                // An action is missed if it has no entry, if its control can't be found, or if Do
                // returns false. An entry without a Control function is done without looking for
                // one. Do isn't called when the control is absent.
                var deed = TutorialActions.All.GetValueOrDefault(select);
                if (deed == null || (deed.Control != null && deed.Control() == null) || !deed.Do())
                    missed.Add($"{select} in {UIViewManager.Instance.NowView()}");
                // The condition counts its own calls and holds at the sixth, which at steps of 0.2
                // seconds gives the interface about a second.
                int looks = 0;
                Until(() => ++looks > 5, "responses and animations", step: 0.2f);
            }
        }
        Assert.That(string.Join("\n", missed), Is.Empty);
        // A new action fails here until it is added to a road or to the list of those tested
        // elsewhere.
        Assert.That(Enum.GetValues<SELECT>().Except(elsewhere).Except(roads.SelectMany(road => road.Deeds)), Is.Empty,
            "actions without a test");
    }

    /// <summary>
    /// Opens the screen of each background from wherever the previous one led, without returning to
    /// the main view in between.
    /// </summary>
    [Test]
    public void Every_place_of_a_tutorial_step_is_reached()
    {
        SignInAs("LunaTorcida");
        EnterView(View.main);
        var reached = new Dictionary<BACKGROUND, View>();
        // The values come in their numeric order, and the expected views below are listed in the
        // same order. A new background needs its view at the matching place there.
        foreach (var place in Enum.GetValues<BACKGROUND>())
        {
            TutorialScreens.OpenScreenOf(
                new TutorialScript(Cells.Blank) { tutorial_Id = 1010, background_Number = place, left_hero = 7,
                    right_hero = 57 });
            Until(() => TutorialScreens.IsReached() && !IgnoreClicks.isOn, $"{place}", step: 0.1f);
            // The scene must be on for the two black backgrounds and off again for each other one.
            Assert.That(LanternScene.IsOn, Is.EqualTo(place is BACKGROUND.BLACK or BACKGROUND.BLACK_VR), $"{place}");
            reached[place] = UIViewManager.Instance.NowView();
        }
        Assert.That(string.Join(' ', reached.Values), Is.EqualTo(
            "main main mission relayStation hero book main main tutorialHeroSelect world league WarIsland WarIsland WarIsland clan research item WarIsland click_school lineup click_school lineup"));
    }

    /// <summary>
    /// Measures with the text controls of a copy of the dialogue, so their own settings apply.
    /// </summary>
    [Test]
    public void Name_and_text_of_every_tutorial_step_fit_in_every_language()
    {
        UIDataManager.Instance.Init();
        var said = TutorialScript.GET_LIST().Where(row => row.position == POSITION.STAGE_BOTTOM)
            .Select(row => row.tutorial_Id).ToList();
        // If the table were empty or the filter matched nothing, the loops below would find no
        // fault.
        Assert.That(said, Has.Count.GreaterThan(100));
        var voice = Resources.Load<SceneObject>("TutorialCanvas")!.Copy().Get<TutorialCanvas>()!.Voice;
        var (words, name) = (voice.ChatTxt!, voice.leftNameTxt!);
        var tight = new List<string>();
        foreach (string language in (ReadOnlySpan<string>)["ko", "en", "es", "zh", "ja"])
        {
            // The language has to be set before the texts are read. Japanese is measured smaller
            // and with closer lines. If the height of a line is size times spacing, two lines take
            // 57.2 in Japanese and 69.6 in the others, and a third exceeds the 80 of the sheet in
            // both.
            InterfaceLanguage.Get(Loop).SetLanguage(language);
            (words.Size, words.Spacing) = language == "ja" ? (22, 1.3f) : (24, 1.45f);
            foreach (int row in said)
            {
                string line = Lang.SCRIPT_MSG("tutorial", "desc", row),
                    who = Lang.SCRIPT_MSG("tutorial", "character_left_name", row);
                (words.Text, name.Text) = (line, who);
                // The text wraps at the width of the sheet, so its height decides. The name is
                // measured without wrapping, so its width decides. An empty text or name is
                // reported as well, which reveals a missing translation.
                if (line == "" || who == "" || words.Measure(LineWidth).Y > SheetHeight || name.Measure().X > SlipWidth)
                    tight.Add($"{language} {row} {who}: {line}");
            }
        }
        Assert.That(string.Join("\n", tight), Is.Empty);
    }

    /// <summary>The account has no rewards left, so the test shows one.</summary>
    void Open()
    {
        PopupReward.OPEN(null, PopupReward.OpenKind.world_event_ball, PopupReward.OpenType.NormalOpen, "",
            [PopupRewardItem.GET_REWARD(PopupReward.ResourceType.gold, 1, 1)], null, null);
        // Gives the window time to open before the action that closes it.
        Seconds(5);
    }

    /// <summary>Returns to the main view with the back key and opens a view from there.</summary>
    void Go(View view)
    {
        // A lesson or a reward left over from the last road is closed first, so the steps back
        // below meet only views and popups.
        TutorialManager.Instance.close(immediately: true);
        PopupReward.ClosePopup();
        // ClosePopup acts within the condition, but only once the main view is reached. The loop
        // ends when the view is the main one and ClosePopup finds nothing more to close.
        for (; !UIViewManager.Instance.IsMain() || PopupManager.Instance.ClosePopup(); Seconds(0.3f))
        {
            Until(() => TutorialScreens.IsReached() && !IgnoreClicks.isOn, "clicks are possible again", step: 0.1f);
            GameMaster.Instance.GoBack();
        }
        // The main view is already open at this point. The lineup needs to be told which lineup it
        // shows, while the other views open without data.
        if (view != View.main)
            UIViewManager.Instance.GoView(view,
                view == View.lineup ? LineupView.BuildInitData(LineupManager.KIND.WORLD) : null);
        Until(() => TutorialScreens.IsReached() && !IgnoreClicks.isOn, $"{view}", step: 0.1f);
    }
}
