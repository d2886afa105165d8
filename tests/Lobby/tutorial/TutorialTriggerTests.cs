/*
 * Checks when lessons after the first day start, wait or stay silent. Come prepares an account on
 * the server with some stages told and nothing explained, and enters the square. A test then
 * clicks its way to a place, and Listen clicks through whatever is said and returns the rows. What
 * is reported to the server gathers in told, which shows that lessons are reported and helps are
 * not. The last test works on the manager alone, without server or account.
 */
using Fablemarch.Server;
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby.Tests;

/// <summary>What is explained after the first day: each place once, and each help as often as one asks.</summary>
public sealed class TutorialTriggerTests : TutorialBed
{
    /// <summary>
    /// Ids from the TutorialPlay replies, in the order of their arrival; the handler added in Come
    /// fills it.
    /// </summary>
    readonly List<string> told = [];

    /// <summary>He has his day behind him and has told so many tales, but nobody has explained anything else.</summary>
    async Task Come(int stages)
    {
        await ServeFrom(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        // Changes the account on the server while the game still holds the old one, hence the new
        // sign-in below.
        Change(account =>
        {
            account.Explained = [];
            // One past the last sub-stage means told to the end: with 5 sub-stages it is 6. Stages
            // count from 0 in the account but from 1 in GET.
            for (int i = 0; i < stages; i++) account.Stages[i].stage_now = StageDataScript.GET(i + 1)!.SubStageCount + 1;
        });
        SignInAnew();
        // Added after the sign-in and before the square is entered, so a lesson that starts there
        // is noted too.
        Game.Net.Http.HttpHandler.Applied += reply => { if (reply is TutorialPlay) told.Add(reply.Sent["play_id"]); };
        EnterView(View.main);
    }

    /// <summary>Listens to all that is explained now.</summary>
    List<int> Listen()
    {
        var heard = new List<int>();
        // Gives a lesson time to begin. If none does, the list comes back empty, which tests use
        // to show that nobody speaks.
        Seconds(1);
        while (Guide.isPlayTutorial())
        {
            // A row is noted only when it changes, as one row can take several touches. While
            // nothing can be touched, time has to be moved on, or the loop would not end.
            if (heard.Count == 0 || heard[^1] != Row) heard.Add(Row);
            if (CanTouch) Touch();
            else Seconds(0.2f);
        }
        return heard;
    }

    [Test]
    public async Task A_place_is_explained_on_the_first_visit_the_lowest_first_and_opens_what_lies_behind_it()
    {
        await Come(stages: 3);
        Ui.Click("WarislandButton");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.GUIDE_FIRST_JOE2 }), "whoever rattles at a lock hears why");
        Ui.Click("World");
        Assert.That(Listen(), Is.EqualTo(new[] { 2, 3, 5 }));
        GameMaster.Instance.GoBack();
        Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the square", step: 0.1f);
        // The same button as at the start, where it only gave the reason for the lock. The lessons
        // of the map have come in between.
        Ui.Click("WarislandButton");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.FIRST_WARISLAND }));
        // Three rows from the map and one from here make 4; the help about the lock is not among
        // them.
        Until(() => told.Count == 4, "the server has heard of all");
        Assert.That((string.Join(' ', told), string.Join(' ', Known().Explained!)), Is.EqualTo(("2 3 5 4", "2 3 5 4")), "helps are nobody's business");

        // A new sign-in takes what is explained from the server, so the silence below does not
        // rest on the memory of the running game.
        SignInAnew();
        EnterView(View.main);
        Ui.Click("World");
        Assert.That(Listen(), Is.Empty);
    }

    [Test]
    public async Task After_the_first_tale_somebody_new_is_fetched_from_the_desk_and_marches()
    {
        await Come(stages: 1);
        var research = ResearchScript.GET_LIST(ResearchScript.KIND.HERO)[0];
        // The spray is there but the gold is not, so the lesson stays silent on the map until the
        // present brings at least research.Gold.
        Change(account => (account.Gold, account.Sprays[research.SprayID]) = (0, 1));
        SignInAnew();
        EnterView(View.main);
        Ui.Click("World");
        Assert.That(Listen(), Is.Empty, "all went into ranks");
        Ui.Click("WorldStages/1/WorldClear/Badge");
        Until(() => UserData.Instance.Gold >= research.Gold, "the present of the tale");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.FIRST_RESEARCH_HERO, 2401, 2402, 2403 }));
        Until(() => Ui.Reaches("Again/Along"), "she steps into the light", step: 0.1f);
        Assert.That(Loop.Scenes.Find("Again/Along")!.Get<Image>()!.Sprite, Is.EqualTo(Resources.Load<Sprite>("button/primary")),
            "whoever reads nothing takes her along");
        Ui.Click("Again/Along");
        Until(() => LineupManager.Instance.GetLineupIndex(LineupManager.KIND.WORLD, research.Reward) >= 0, "she marches");
        Ui.Click("Again/Ok");
        Until(() => Known().Explained!.Contains((int)SORT.FIRST_RESEARCH_HERO), "it is explained only once");
    }

    [Test]
    public async Task Whoever_has_just_been_given_something_looks_at_it_before_he_is_led_to_the_desk()
    {
        await Come(stages: 1);
        Ui.Click("World");
        Assert.That(Listen(), Is.Empty);
        Ui.Click("EventStages/0");
        Until(() => Ui.Reaches("Again/Ok"), "three books are open", step: 0.1f);
        Guide.Want(SORT.FIRST_RESEARCH_HERO); // As soon as there was enough gold among it.
        // Long enough for the lesson to start if nothing held it back. It must be put off and not
        // dropped, since it has to begin once the reward is closed.
        Seconds(2);
        Assert.That(Guide.isPlayTutorial(), Is.False);
        Ui.Click("Again/Ok");
        Until(() => Guide.isPlayTutorial(), "somebody leads there");
    }

    [Test]
    public async Task What_a_seal_means_is_told_once_there_are_bookmarks_that_ask_for_it()
    {
        await Come(stages: 0);
        Ui.Click("Heroes");
        Assert.That(Listen(), Is.Empty);
        GameMaster.Instance.GoBack();
        Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the square", step: 0.1f);
        // The only change between two equal visits, so the lesson of the second comes from it. The
        // silent first visit must not have used the lesson up.
        UserData.Instance.IncMod(4, 1);
        Ui.Click("Heroes");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.FIRST_SEAL }));
        Assert.That(Loop.Scenes.Find("HeroTypeInfoToolTip") != null, "his touch has opened the sheet");
    }

    [TestCase(false)]
    [TestCase(true)]
    public async Task Nobody_talks_over_the_map_that_colours_itself_in(bool isFromBattle)
    {
        await Come(stages: 0);
        Ui.Click("World");
        // Clears away the lessons of the first visit, so that they cannot be taken for the one
        // that is awaited at the end.
        Listen();
        if (!isFromBattle)
        {
            GameMaster.Instance.GoBack();
            Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the square", step: 0.1f);
        }
        for (int stage = 1; stage <= TutorialTriggers.SecondStage; stage++) UserData.Instance.SetStageNow(stage, StageDataScript.GET(stage)!.SubStageCount + 1);
        if (isFromBattle)
        {
            GameMaster.Instance.SceneToUIFlow(View.world);
            // Loading must be seen to begin first. Otherwise the next wait would hold at once,
            // because the old scene still counts as completely loaded.
            Until(() => !GameMaster.Instance.isLoadingComplete, "the book", step: 0.05f);
            Until(() => GameMaster.Instance.isLoadingComplete, "the map", step: 0.05f);
        }
        else Ui.Click("World");
        Until(() => WorldView.IsPainting && TutorialScreens.IsReached(), "the map", step: 0.1f);
        // After 1.5 seconds the map is still being painted and nobody may speak; a second later
        // Listen has to find the lesson.
        Seconds(1.5f);
        Assert.That((WorldView.IsPainting, Guide.isPlayTutorial()), Is.EqualTo((true, false)));
        Seconds(1);
        Assert.That(Listen(), Does.Contain((int)SORT.WORLD_PLAY_2));
    }

    /// <summary>Where a told one hangs, it can be taken down.</summary>
    [TestCase(0, 12)]
    [TestCase(1, 1)]
    public async Task The_present_of_a_tale_that_is_shut_or_told_leads_to_the_road(int told, int stage)
    {
        // The parameter told is the number of finished stages and hides the field of that name.
        // With 0 told, stage 12 is still shut; with 1 told, stage 1 is finished.
        await Come(told);
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORLD_CLEAR);
        Until(() => Loop.Scenes.Find("Pages/JPN_WORLD_CLEAR")?.ActiveInScene == true, "the presents");
        // Stages count from 1 and children from 0, so stage 12 is child 11. The handler is called
        // directly, without a click on the screen.
        Loop.Scenes.Find("Pages/JPN_WORLD_CLEAR")!.Get<JpnWorldClearEventManager>()!.Presents.Object.Children[stage - 1].Get<Button>()!.Tapped!();
        Until(() => Loop.Scenes.Find("WorldView")?.ActiveInScene == true, "the road");
        Assert.That(Loop.Scenes.Find("WorldView")!.Get<WorldView>()!.WorldStageInfo.Object.Active, Is.False);
    }

    [Test]
    public async Task A_help_speaks_to_its_end_before_it_lets_go_and_nothing_disturbs_it()
    {
        await Come(stages: 0);
        Guide.goGuideTutorialSort(SORT.GUIDE_WORLD_MISSION_TYPE_1_OK, ["nobody", "a hammer"]);
        // Once the first letter is there the line is still being written, so the click below meets
        // an unfinished line.
        Until(() => Guide.tutorialCanvas!.Voice.ChatTxt!.Text != "", "the first letter");
        Ui.Click("FocusArea");
        Seconds(0.1f);
        Assert.That((Guide.isPlayTutorial(), Guide.tutorialCanvas!.Voice.ChatTxt!.Text),
            Is.EqualTo((true, Lang.FORMAT("tutorial_desc_100", "nobody", "a hammer"))), "a touch only completes the line");
        Seconds(0.5f);
        GameMaster.Instance.GoBack(); // As good as a touch.
        Seconds(1);
        Assert.That((Guide.isPlayTutorial(), told.Count), Is.EqualTo((false, 0)));
    }

    [Test]
    public void What_waits_is_known_in_its_order()
    {
        Assert.That((TutorialManager.getActiveTutorialID(), Guide.getTutorialID(), Guide.GetSync(), Guide.isPlayTutorial(), Guide.IsNextAlphaPanel()),
            Is.EqualTo((0, 0, -1, false, false)));
        // Neither sorted nor free of doubles: the lowest number, 4, has to be the active one.
        TutorialManager.setTutorialInfo(new() { play_tutorial = [30, 4, 30] });
        Assert.That((TutorialManager.getActiveTutorialID(), Guide.IsFirstLoginTutorialEnd()), Is.EqualTo((4, false)));
        // Neither call may add its numbers: 30, 4, 30 becomes 4, 30, sorted and with the double
        // gone, and 7 and 8 do not appear.
        Guide.SetActiveTutorialID(30, 0);
        Guide.SetActiveTutorialID(7, 8);
        Assert.That(TutorialManager.tutorialInfo!.play_tutorial, Is.EqualTo(new[] { 4, 30 }));
        Guide.goEventTutorial();
        Assert.That(Guide.isPlayTutorial(), Is.False, "first comes the first day");
        Guide.goTutorialIndex(77_777);
        Assert.That((Guide.isPlay, Guide.isPlayTutorial()), Is.EqualTo((false, false)), "a row that does not exist locks nobody");
    }
}
