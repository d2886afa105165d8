/*
 * Plays lessons of the click school and checks when their rewards become ready, are paid and are
 * stored. Tests begin with either Begin or SignInAs, then open the school with the number of a
 * lesson, which puts that lesson in the first row. Learn plays the lesson in that row by following
 * the highlighted buttons, and the tests then wait for UserRecord to show the reward. Tests about
 * quick or repeated clicks work on the rows directly, because there the timing between click,
 * reply and moving list matters.
 */
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The lessons of the click school, on a real server.</summary>
public sealed class ClickSchoolTests : InventoryBed
{
    [Test]
    public async Task Paid_lesson_moves_to_the_end_of_the_list()
    {
        await Begin();
        EnterView(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, 21));
        int gold = UserData.Instance.Gold;
        // Reads the title in the first row anew at each call, because the list rearranges itself
        // after a reward.
        string First() => Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.Get<Label>("studyTitle/Label")!.Text;
        Assert.That(First(), Is.EqualTo(ClickSchoolScript.CLICK_SCHOOL_ID[21].name),
            "the requested lesson comes first");
        Learn(21);
        Until(() => UserRecord.Instance.IsAlreadyRewardSchool(21), "the reward");
        // Gives the list time to move the paid lesson away before the first row is read again.
        Seconds(1);
        // Lesson 21 was first only because it had been requested. Once paid, it makes way for
        // lesson 20.
        Assert.That((UserData.Instance.Gold - gold, First()),
            Is.EqualTo((ClickSchoolScript.CLICK_SCHOOL_ID[21].rewardGold, ClickSchoolScript.CLICK_SCHOOL_ID[20].name)));
        Assert.That(Loop.Scenes.Get<ClickSchoolView>()!.DazoTipText.Text,
            Is.EqualTo(ClickSchoolScript.CLICK_SCHOOL_ID[21].endDesc), "the text stays long enough to be read");
        Ui.Click(Loop.Scenes.Get<ClickSchoolView>()!.Tabs.Children[1]);
        Assert.That(Loop.Scenes.Get<ClickSchoolView>()!.DazoTipText.Text,
            Is.EqualTo(Lang.MSG("CLICK_SCHOOL_DAZO_TIP_2")));
        DiscardDataAndSignIn();
        // The values now come from the server. The same difference in gold shows that the reward
        // was stored, and paid once.
        Assert.That((UserRecord.Instance.IsAlreadyRewardSchool(21), UserData.Instance.Gold - gold),
            Is.EqualTo((true, ClickSchoolScript.CLICK_SCHOOL_ID[21].rewardGold)));
    }

    [Test]
    public void Quick_clicks_on_several_lessons_reward_each_of_them()
    {
        SignInAs("OwlAtNoon");
        EnterView(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, 0));
        var list = Loop.Scenes.Get<ClickSchoolView>()!.loopScroll;
        ClickSchoolListData[] rows = [.. Enumerable.Range(0, 4)
            .Select(place => list.RowOf(place)!.GetBelow<ClickSchoolListData>()!)];
        // The titles are copied before the first click, because a row shows another lesson once
        // the list has moved.
        string[] clicked = [.. rows.Select(row => row.studyTitle.Text)];
        foreach (var row in rows)
        {
            Ui.Click(row.studyButton.Object);
            // Short enough that the next click comes while the list is still busy with the last
            // reward.
            SecondsOnline(0.4f);
        }
        SecondsOnline(1);
        // Other lessons may be rewarded too, so the clicked ones only have to be among them.
        Assert.That(from lesson in ClickSchoolScript.GET_LIST(ClickSchoolScript.SORT.LEARNING)
            where UserRecord.Instance.IsAlreadyRewardSchool(lesson.id)
            select lesson.name, Is.SupersetOf(clicked));
        Assert.That(list.RowOf(0)!.GetBelow<ClickSchoolListData>()!.studyTitle.Text, Is.Not.EqualTo(clicked[0]));
    }

    [Test]
    public async Task Reward_cannot_be_requested_again_before_the_reply_comes()
    {
        // Stands between game and server, so that the test can hold back replies. It is opened
        // before the sign-in.
        await using var line = new ConnectionProxy(Server.Address);
        SignInAs("OwlAtNoon");
        EnterView(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, 0));
        var view = Loop.Scenes.Get<ClickSchoolView>()!;
        // From here on the game gets no reply, so the reward stays requested but unconfirmed.
        line.IsSilent = true;
        Ui.Click(First());
        Seconds(1);
        // Changing the tab and coming back fills the list anew. The button must stay locked even
        // so, or the same reward could be requested twice.
        Ui.Click(view.Tabs.Children[1]);
        Seconds(1);
        Ui.Click(view.Tabs.Children[0]);
        Seconds(1);
        Assert.That(First().Get<Button>()!.Usable, Is.False);
        line.IsSilent = false;
        // The late reply finishes the reward, and the first row then offers a lesson that can be
        // clicked.
        Until(() => First().Get<Button>()!.Usable, "the next lesson", step: 0.1f);

        SceneObject First() => view.loopScroll.RowOf(0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object;
    }

    [Test]
    public void Quick_clicks_through_rewards_start_no_lesson()
    {
        SignInAs("OwlAtNoon");
        EnterView(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, 0));
        SceneObject First() =>
            Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(
                0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object;
        string rewarded = Lang.MSG("CLICK_SCHOOL_LEARNING_END");
        // The account has to start with a reward ready, or the loop below would end without
        // testing anything.
        Assert.That(First().Part<Label>("Label").Text, Is.EqualTo(rewarded));
        while (First().Part<Label>("Label").Text == rewarded)
        {
            Ui.Click(First());
            for (int i = 0; i < 6; i++) // Meanwhile another lesson takes the place of the rewarded one.
            {
                SecondsOnline(0.25f);
                // Clicks wherever the pointer already is, whatever lies there now. Six rounds of a
                // quarter second cover the time in which the rows change places.
                Ui.Pointer.Down(Ui.Pointer.At);
                Ui.Pointer.Up(Ui.Pointer.At);
            }
            Assert.That(TutorialManager.Instance.isPlayTutorial(), Is.False);
            SecondsOnline(0.5f);
        }
        Ui.Click(First());
        // With no reward left, the same button does start a lesson. This shows that the quick
        // clicks were ignored and that the button isn't simply dead.
        Assert.That(TutorialManager.Instance.isPlayTutorial(), Is.True);
    }

    /// <summary>
    /// The player does one thing after the other. Each makes the reward of its own lesson ready, and no other one.
    /// </summary>
    [Test]
    public async Task Lesson_is_known_as_soon_as_the_player_has_done_what_it_teaches()
    {
        await Begin();
        Change(account =>
        {
            // Puts the heroes back to the lowest values, so that no lesson counts as known before
            // the first step.
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (1, 1);
        });
        var known = new List<int>();
        // The steps build on each other in one account, and no reward is collected between them.
        // After the third step, lessons 20, 21 and 22 are therefore waiting together.
        foreach (var (lesson, act) in new (int, Action<Account>)[]
        {
            (20, account => account.Heroes[0].r = 2),
            (21, account => account.Heroes[0].t = 2),
            (22, account => account.Heroes[0].m0 = 1),
            (40, account => account.Heroes[0].i = account.Heroes[1].i),
            (60, account => account.Records.TotalLeague = 1),
            (61, account => account.Records.TotalDefenceRound = 1),
            (63, account => account.School.TotalExplorationCount = 1),
            (100, account => account.School.NormalSpraySplitCount = 1),
            (101, account => account.School.ModResearchCount = 1),
            (120, account => account.School.BallOpen = 1),
        })
        {
            Change(act);
            DiscardDataAndSignIn();
            known.Add(lesson);
            var waiting = ClickSchoolScript.GET_LIST(ClickSchoolScript.SORT.LEARNING).Where(ClickSchoolListData.Waits);
            // The order doesn't matter, but one lesson too many or too few fails, so a step can't
            // make a second lesson ready unnoticed.
            Assert.That(waiting.Select(one => one.id), Is.EquivalentTo(known), $"after what lesson {lesson} teaches");
        }
    }

    [Test]
    public async Task Each_lesson_leads_to_its_view_and_back_to_its_entry()
    {
        await Begin();
        Change(account =>
        {
            FillInventory(account);
            // Can go on an exploration, because he is in no lineup.
            (account.Heroes[^1].r, account.Heroes[^1].t) = (60, 60);
        });
        DiscardDataAndSignIn();
        EnterMainView();
        // A list of its own, because finished lessons are removed from it.
        var lessons = ClickSchoolScript.GET_LIST(ClickSchoolScript.SORT.LEARNING).ToList();
        // Asks again after each lesson, since finishing one may open others. The loop ends when
        // none of the remaining lessons is open.
        while (lessons.Find(lesson => lesson.IsOpen()) is { } next)
        {
            // Removed before it is played, so no lesson comes up twice and the loop is sure to
            // end.
            lessons.Remove(next);
            Lobby.GoView(View.click_school, ClickSchoolView.BuildInitData(next.sort, next.id));
            WaitForView(View.click_school);
            // Lessons 20 and 21 need an upgraded hero. The player has one, so the reward is available at once.
            bool isKnown = next.id is 20 or 21;
            // Learn returns no views when the click pays the reward directly. A lesson that is
            // really played has to pass through more than one view.
            Assert.That(Learn(next.id), isKnown ? Is.Empty : Has.Count.GreaterThan(1), next.name);
            Until(() => UserRecord.Instance.IsAlreadyRewardSchool(next.id), $"reward of {next.name}");
            SecondsOnline(1.5f);
        }
        // Anything left here is a lesson that never opened.
        Assert.That(lessons, Is.Empty);
        CheckAccount();
    }

    [Test]
    public async Task Lesson_can_be_left_and_started_again()
    {
        const int FivePlaces = 41;
        await Begin();
        EnterMainView();
        // The first round leaves the lesson at its highlight, the other two during the exercise.
        // Each round starts it again, so leftovers of the one before would show.
        for (int tries = 0; tries < 3; tries++)
        {
            Lobby.GoView(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, FivePlaces));
            WaitForView(View.click_school);
            Press(
                Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(
                    0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object);
            // The canvas of an earlier round may still be referenced after its destruction, so it
            // has to be alive as well as ready.
            Until(() =>
                !IgnoreClicks.isOn && TutorialManager.Instance.tutorialCanvas is { Destroyed: false, IsReady: true },
                "the highlight is visible", step: 0.2f);
            if (tries == 0)
            {
                Ui.Press(Key.Back);
                WaitForView(View.click_school);
                // The back key has to end the lesson only. It must not also ask whether to quit
                // the game.
                Assert.That((GameEnd.IsAsked, TutorialManager.Instance.isPlayTutorial()), Is.EqualTo((false, false)));
                continue;
            }
            Ui.Click("ClickPoint");
            // During an exercise LetsTry is set while the lesson itself rests, so both have to be
            // checked.
            Until(() => TutorialManager.Instance is var teacher && teacher.LetsTry && !teacher.isPlayTutorial(),
                "the formation panel", step: 0.2f);
            GameMaster.Instance.GoBack();
            Seconds(2);
            // Leaving the view has to cancel the exercise too, or the lesson would go on later
            // without the player.
            Assert.That((TutorialManager.Instance.LetsTry, GameEnd.IsAsked, TutorialManager.Instance.isPlayTutorial()),
                Is.EqualTo((false, false, false)));
        }
    }

    /// <summary>Follows the highlighted buttons from the start of a lesson to its end.</summary>
    /// <returns>The views that the lesson opened.</returns>
    HashSet<View> Learn(int id)
    {
        // Precondition: the school is open with the wanted lesson in its first row, because that
        // row's button is pressed. If the reward is already due, no tutorial starts and the set
        // stays empty.
        var (teacher, places) = (TutorialManager.Instance, new HashSet<View>());
        Press(
            Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(
                0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object);
        while (teacher.isPlayTutorial())
        {
            // The lesson may end during this wait, so its end is accepted as well as a highlight
            // that is ready.
            Until(() =>
                !teacher.isPlayTutorial()
                || !IgnoreClicks.isOn && teacher.tutorialCanvas is { Destroyed: false, IsReady: true },
                $"row {teacher.getTutorialID()} can be clicked", step: 0.2f);
            // After the end there is no highlight left to click.
            if (!teacher.isPlayTutorial()) break;
            places.Add(Lobby.NowView());
            // A row lights up either a point or an area. Asked anew each time, because the canvas
            // changes from row to row.
            string Lit() => teacher.tutorialCanvas!.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea";
            // The popups of a new day appear whenever their response arrives.
            Until(() => Ui.Reaches(Lit()), "nothing covers the highlighted button", step: 0.2f);
            Ui.Click(Lit());
            SecondsOnline(0.1f);
            // Most of the loop below is for exercises. Without one, the next highlight follows.
            if (!teacher.LetsTry) continue;
            // Five seconds without input show that the lesson doesn't go on by itself before the
            // exercise is done.
            SecondsOnline(5);
            Assert.That((teacher.LetsTry, teacher.isPlayTutorial()), Is.EqualTo((true, false)),
                "the exercise waits for the player");
            // Repeats as long as DoExercise reports that it did something, and confirms a question
            // that a step has raised, since it would cover the next button.
            while (DoExercise())
                if (Loop.Scenes.Find("Answers/Yes") is { ActiveInScene: true }) Tap("Answers/Yes");
            Until(teacher.isPlayTutorial, "the lesson continues");
        }
        return places;
    }
}
