/*
 * Plays the game through its interface against a test server and checks which explanations start,
 * in which order, and what the server stores about them. Nearly all tests begin with Come, which
 * prepares an account, signs in again and opens the main view. They then tap their way to a place
 * and let Listen read whatever appears there, comparing the row ids it returns. Meanwhile the list
 * told collects the ids that the game has reported to the server. Time passes only as the tests
 * advance it, so they wait for a view to be reached before the next tap.
 */
using Fablemarch.Rules;
using Fablemarch.Server;
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Explanations after the tutorial: each place is explained once, and help as often as the player asks for it.
/// </summary>
public sealed class TutorialTriggerTests : TutorialBed
{
    readonly List<string> told = [];

    /// <summary>Signs in with the tutorial and this many stages completed, and without any other explanation.</summary>
    async Task Come(int stages)
    {
        told.Clear(); // All tests of this class share the list.
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Change(account =>
        {
            account.Explained = [];
            // A stage counts as completed when stage_now is one past its last sub-stage: with 5
            // sub-stages it becomes 6. The array starts at 0 and the stage ids at 1, and for 0
            // stages nothing changes.
            for (int i = 0; i < stages; i++)
                account.Stages[i].stage_now = StageDataScript.GET(i + 1)!.SubStageCount + 1;
        });
        // Change edits the account on the server, while the client still holds what it loaded at
        // the first sign-in. Without signing in again the game would act on the old data.
        DiscardDataAndSignIn();
        // An id is added only once the reply has been applied, so told may lag behind what the
        // player has already read.
        Game.Net.Http.HttpHandler.Applied += reply => { if (reply is TutorialPlay) told.Add(reply.Sent["play_id"]); };
        EnterView(View.main);
    }

    /// <summary>Reads all explanations that appear now. Returns the ids of their rows.</summary>
    List<int> Listen()
    {
        var heard = new List<int>();
        // Gives an explanation time to start. The loop ends at once if none is playing, so one
        // that begins later than this would be missed.
        Seconds(1);
        while (Tutorial.isPlayTutorial())
        {
            // The same row is met in several rounds until it gives way to the next. Only direct
            // repeats are dropped, so a row that returns after another one is listed twice.
            if (heard.Count == 0 || heard[^1] != StepId) heard.Add(StepId);
            if (CanTouch) Touch();
            else Seconds(0.2f);
        }
        return heard;
    }

    [Test]
    public async Task Locked_place_explains_why()
    {
        // Two stages are one too few: the same button opens the map in the next test, which
        // completes three.
        await Come(stages: 2);
        Ui.Click("WarislandButton");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.GUIDE_FIRST_JOE2 }));
    }

    [Test]
    public async Task Each_place_is_explained_on_the_first_visit_and_unlocks_what_follows()
    {
        await Come(stages: 3);
        Assert.That(NotificationBadges.HasBadge("ClanButton"), Is.False, "the clans are locked");
        Ui.Click("WarislandButton");
        Until(() => UIViewManager.Instance.NowView() == View.world, "the map, where the place is unlocked");
        Assert.That(Listen(), Is.EqualTo(new[] { 2, 3, 5 }));
        GameMaster.Instance.GoBack();
        Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the main view", step: 0.1f);
        Ui.Click("WarislandButton");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.FIRST_WARISLAND }));
        // The reports reach the server after the texts are read, so comparing right after Listen
        // could find the last id missing.
        Until(() => told.Count == 4, "the server knows all explanations");
        Assert.That((string.Join(' ', told), string.Join(' ', ReadAccount().Explained!)),
            Is.EqualTo(("2 3 5 4", "2 3 5 4")), "help isn't reported to the server");

        // Drops the client's own memory, so that the following checks rest on what the server has
        // stored.
        DiscardDataAndSignIn();
        EnterView(View.main);
        Assert.That(Loop.Scenes.Find("newMarkClan")!.ActiveInScene);
        Ui.Click("ClanButton");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.FIRST_CLAN_VIEW }));
        GameMaster.Instance.GoBack();
        Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the main view", step: 0.1f);
        Until(() => !Loop.Scenes.Find("newMarkClan")!.ActiveInScene, "the badge disappears", 10);
        // The map was already explained on the first visit, before the sign-in, so nothing may be
        // left to tell.
        Ui.Click("World");
        Assert.That(Listen(), Is.Empty);
    }

    [TestCase(1, "Again/Along")]
    [TestCase(7, "Again/Ok", TestName = "Researched hero isn't recommended for the line-up while the others have higher ranks")]
    public async Task Hero_can_be_researched_after_the_first_stage_and_then_fights(int rank, string recommended)
    {
        await Come(stages: 1);
        var research = ResearchScript.GET_LIST(ResearchScript.KIND.HERO)[0];
        // Leaves gold as the only thing missing for the research. The reward taken below supplies
        // it, and that is what sets off the tutorial.
        Change(account =>
        {
            (account.Gold, account.Sprays[research.SprayID]) = (0, 1);
            foreach (var hero in account.Heroes) hero.r = rank;
        });
        DiscardDataAndSignIn();
        EnterView(View.main);
        Ui.Click("World");
        Assert.That(Listen(), Is.Empty, "the gold was spent on upgrades");
        Ui.Click("WorldStages/1/WorldClear/Badge");
        Until(() => UserData.Instance.Gold >= research.Gold, "the reward of the stage");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.FIRST_RESEARCH_HERO, 2401, 2402, 2403 }));
        Until(() => Ui.Reaches("Again/Along"), "the new hero is shown", step: 0.1f);
        // Keeps the paths of the buttons that show the primary picture. Comparing the whole list
        // also proves that the other button isn't highlighted.
        Assert.That(
            new[] { "Again/Along", "Again/Ok" }.Where(path =>
                Loop.Scenes.Find(path)!.Get<Image>()!.Sprite == Resources.Load<Sprite>("button/primary")),
                Is.EqualTo(new[] { recommended }), "the highlighted button");
        // Adding the hero to the line-up has to work in both cases, even where the other button is
        // the highlighted one.
        Ui.Click("Again/Along");
        Until(() => LineupManager.Instance.GetLineupIndex(LineupManager.KIND.WORLD, research.Reward) >= 0,
            "the hero is in the line-up");
        Ui.Click("Again/Ok");
        Until(() => ReadAccount().Explained!.Contains((int)SORT.FIRST_RESEARCH_HERO),
            "the explanation is stored as read");
    }

    [Test]
    public async Task New_rewards_are_shown_before_the_research_tutorial()
    {
        await Come(stages: 1);
        Ui.Click("World");
        Assert.That(Listen(), Is.Empty);
        Ui.Click("EventStages/0");
        Until(() => Ui.Reaches("Again/Ok"), "three rewards are visible", step: 0.1f);
        Tutorial.Want(SORT.FIRST_RESEARCH_HERO); // The game calls Want as soon as the player has enough gold.
        Seconds(2);
        Assert.That(Tutorial.isPlayTutorial(), Is.False);
        // Want isn't called again: the tutorial that starts now is the one requested while the
        // rewards covered the screen.
        Ui.Click("Again/Ok");
        Until(() => Tutorial.isPlayTutorial(), "the tutorial starts");
    }

    [TestCase(2, true)]
    [TestCase(3, false)]
    public async Task Letters_to_the_support_are_explained_to_beginners(int level, bool isTold)
    {
        await Come(stages: 0);
        // Steps starts at 0, so level 2 takes Steps[1] and level 3 takes Steps[2]. The two cases
        // enclose the limit: the explanation comes at level 2 and no longer at level 3.
        Change(account => account.Exp = SyncLevels.Steps[level - 1]);
        DiscardDataAndSignIn();
        EnterView(View.main);
        // Clears away whatever the main view explains, since a running tutorial could get in the
        // way of the taps below. The result doesn't matter here.
        Listen();
        Tap("ETC");
        Seconds(0.7f);
        Tap("Question");
        Until(() => UIViewManager.Instance.NowView() == View.question && TutorialScreens.IsReached(),
            "the support view", step: 0.1f);
        Assert.That(Listen().Contains((int)SORT.GUIDE_FIRST_QUESTION), Is.EqualTo(isTold));
    }

    [Test]
    public async Task Seal_is_explained_once_the_player_has_a_matching_mod()
    {
        await Come(stages: 0);
        Ui.Click("Heroes");
        Assert.That(Listen(), Is.Empty);
        GameMaster.Instance.GoBack();
        Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the main view", step: 0.1f);
        // This is the only change between the silent visit above and the one below that explains
        // the seal.
        UserData.Instance.IncMod(4, 1);
        // A defeat leads to the same view in this way, with a button to upgrade heroes.
        GameMaster.Instance.SceneToUIFlow(View.hero,
            ILobby.Current.GetHeroViewParameter(HeroData.HEROES_LIST[0].ID, LineupManager.KIND.WORLD));
        Until(() => GameMaster.Instance.isLoadingComplete, "the hero");
        Assert.That(Listen(), Is.Empty, "the player came to upgrade a hero");
        GameMaster.Instance.GoBack();
        Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the main view", step: 0.1f);
        Ui.Click("Heroes");
        Assert.That(Listen(), Is.EqualTo(new[] { (int)SORT.FIRST_SEAL }));
        Assert.That(Loop.Scenes.Find("HeroTypeInfoToolTip") != null, "the tap has opened the tooltip");
    }

    [TestCase(false)]
    [TestCase(true)]
    public async Task No_tutorial_starts_while_the_map_shows_a_new_stage(bool isFromBattle)
    {
        await Come(stages: 0);
        Ui.Click("World");
        // Reads the explanations of the first visit, so that the later checks concern only those
        // that the new stage brings.
        Listen();
        if (!isFromBattle)
        {
            GameMaster.Instance.GoBack();
            Until(() => UIViewManager.Instance.IsMain() && TutorialScreens.IsReached(), "the main view", step: 0.1f);
        }
        // Completes the stages in the client's data, each with one more than its sub-stage count,
        // so the map has progress to paint when it opens next.
        for (int stage = 1; stage <= TutorialTriggers.SecondStage; stage++)
            UserData.Instance.SetStageNow(stage, StageDataScript.GET(stage)!.SubStageCount + 1);
        if (isFromBattle)
        {
            GameMaster.Instance.SceneToUIFlow(View.world);
            // The flag may still be true from the view before. Waiting for it to turn false first
            // keeps the next wait from succeeding before loading has begun.
            Until(() => !GameMaster.Instance.isLoadingComplete, "the loading screen", step: 0.05f);
            Until(() => GameMaster.Instance.isLoadingComplete, "the map", step: 0.05f);
        }
        else Ui.Click("World");
        Until(() => WorldView.IsPainting && TutorialScreens.IsReached(), "the map", step: 0.1f);
        Seconds(1.5f);
        // Both values are compared at the same moment: a silent tutorial proves nothing unless the
        // map is still painting.
        Assert.That((WorldView.IsPainting, Tutorial.isPlayTutorial()), Is.EqualTo((true, false)));
        Seconds(1);
        Assert.That(Listen(), Does.Contain((int)SORT.WORLD_PLAY_2));
    }

    /// <summary>A completed stage with an open reward is still on the map, where the reward can be taken.</summary>
    [TestCase(0, 12)]
    [TestCase(1, 1)]
    public async Task Event_present_of_a_locked_or_completed_stage_leads_to_the_map(int told, int stage)
    {
        // Here told is the parameter, which hides the list of the same name and gives the number
        // of completed stages. Stage 12 is thus locked after none, and stage 1 completed after
        // one.
        await Come(told);
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORLD_CLEAR);
        Until(() => Loop.Scenes.Find("Pages/JPN_WORLD_CLEAR")?.ActiveInScene == true, "the event page");
        Until(() => !IgnoreClicks.isOn, "touches are possible");
        Ui.Click(
            Loop.Scenes.Find("Pages/JPN_WORLD_CLEAR")!.Get<JpnWorldClearEventManager>()!.Presents.Object.Children[stage
                - 1]);
        Until(() => Loop.Scenes.Find("WorldView")?.ActiveInScene == true, "the map");
        // The map opens without the window of the stage, as this stage can't be played now.
        Assert.That(Loop.Scenes.Find("WorldView")!.Get<WorldView>()!.WorldStageInfo.Object.Active, Is.False);
    }

    [Test]
    public async Task Help_text_is_shown_completely_before_it_closes()
    {
        await Come(stages: 0);
        Tutorial.goGuideTutorialSort(SORT.GUIDE_WORLD_MISSION_TYPE_1_OK, ["nobody", "a hammer"]);
        // The text appears character by character. Tapping at the first one makes sure that it is
        // still incomplete.
        Until(() => Tutorial.tutorialCanvas!.Voice.ChatTxt!.Text != "", "the first character of the text");
        Ui.Click("FocusArea");
        Seconds(0.1f);
        Assert.That((Tutorial.isPlayTutorial(), Tutorial.tutorialCanvas!.Voice.ChatTxt!.Text),
            Is.EqualTo((true, Lang.Format("tutorial_desc_100", "nobody", "a hammer"))),
            "the first tap only completes the text");
        Seconds(0.5f);
        GameMaster.Instance.GoBack(); // The back key works like a click.
        Seconds(1);
        // The second input closes the help, and told stays empty because help isn't reported.
        Assert.That((Tutorial.isPlayTutorial(), told.Count), Is.EqualTo((false, 0)));
    }

    [Test]
    public void Waiting_tutorials_are_known_in_order()
    {
        Assert.That(
            (TutorialManager.getActiveTutorialID(), Tutorial.getTutorialID(), Tutorial.GetSync(),
                Tutorial.isPlayTutorial(),
                Tutorial.IsNextAlphaPanel()),
            Is.EqualTo((0, 0, -1, false, false)));
        // Of 30, 4 and 30 the active id is 4, the smallest, although it comes neither first nor
        // last.
        TutorialManager.setTutorialInfo(new() { play_tutorial = [30, 4, 30] });
        Assert.That((TutorialManager.getActiveTutorialID(), Tutorial.IsFirstLoginTutorialEnd()),
            Is.EqualTo((4, false)));
        Tutorial.SetActiveTutorialID(30, 0);
        Tutorial.SetActiveTutorialID(7, 8);
        // Neither call adds an entry: 7 is absent, and 30 is there once, after 4.
        Assert.That(TutorialManager.tutorialInfo!.play_tutorial, Is.EqualTo(new[] { 4, 30 }));
        Tutorial.goEventTutorial();
        Assert.That(Tutorial.isPlayTutorial(), Is.False, "the first-day tutorial comes first");
        Tutorial.goTutorialIndex(77_777);
        Assert.That((Tutorial.isPlay, Tutorial.isPlayTutorial()), Is.EqualTo((false, false)),
            "an unknown row blocks nothing");
    }
}
