/*
 * Tests the school's lessons from the button on a sheet to the reward. Learn does the walking: it
 * presses the button of the first row, follows the lit spot from step to step and returns the
 * views it passed. It relies on its caller having opened the school with the wanted lesson on top,
 * which BuildInitData with the lesson's sort and id does. One test looks at the reward and the
 * order of the sheets, one goes through the learning lessons as they open, and one breaks a lesson
 * off.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Lantern School before a true server.</summary>
public sealed class ClickSchoolTests : BagBed
{
    [Test]
    public async Task A_lesson_is_paid_and_its_sheet_moves_behind_the_others()
    {
        await Begin();
        EnterView(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, 21));
        int gold = UserData.Instance.Gold;
        // A local function and not a variable, because the top row is read again after the lesson
        // has moved away.
        string First() => Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.Get<Label>("studyTitle/Label")!.Text;
        Assert.That(First(), Is.EqualTo(ClickSchoolScript.CLICK_SCHOOL_ID[21].name), "the one that was asked for");
        Learn(21);
        Until(() => UserRecord.Instance.IsAlreadyRewardSchool(21), "it is paid");
        Seconds(1);
        Assert.That((UserData.Instance.Gold - gold, First()),
            Is.EqualTo((ClickSchoolScript.CLICK_SCHOOL_ID[21].rewardGold, ClickSchoolScript.CLICK_SCHOOL_ID[20].name)));
        // The closing words stay until another tab is chosen, although the sheet itself has
        // already moved.
        Assert.That(Loop.Scenes.Get<ClickSchoolView>()!.DazoTipText.Text, Is.EqualTo(ClickSchoolScript.CLICK_SCHOOL_ID[21].endDesc), "time to read it");
        Loop.Scenes.Get<ClickSchoolView>()!.Tabs.Children[1].Get<Button>()!.Tap();
        Assert.That(Loop.Scenes.Get<ClickSchoolView>()!.DazoTipText.Text, Is.EqualTo(Lang.MSG("CLICK_SCHOOL_DAZO_TIP_2")));
        SignInAnew();
        Assert.That((UserRecord.Instance.IsAlreadyRewardSchool(21), UserData.Instance.Gold - gold),
            Is.EqualTo((true, ClickSchoolScript.CLICK_SCHOOL_ID[21].rewardGold)));
    }

    [Test]
    public async Task Each_lesson_is_taught_where_it_is_done_and_ends_at_its_sheet()
    {
        await Begin();
        Change(Enrich);
        SignInAnew();
        EnterSquare();
        var lessons = ClickSchoolScript.GET_LIST(ClickSchoolScript.SORT.LEARNING).ToList();
        // The search starts afresh each round, because a finished lesson can open others. It ends
        // when no remaining lesson is open, and the check after the loop fails if any was never
        // reached.
        while (lessons.Find(lesson => lesson.IsOpen()) is { } next)
        {
            // Taken out before it is taught, so no lesson is picked twice and the loop must end.
            lessons.Remove(next);
            Lobby.GoView(View.click_school, ClickSchoolView.BuildInitData(next.sort, next.id));
            Arrive(View.click_school);
            bool isKnown = next.id is 20 or 21; // Somebody has rank and craft already: he takes his reward.
            // A lesson that is already fulfilled pays without any guidance and so visits no view;
            // the others must lead through at least two different ones.
            Assert.That(Learn(next.id), isKnown ? Is.Empty : Has.Count.GreaterThan(1), next.name);
            Until(() => UserRecord.Instance.IsAlreadyRewardSchool(next.id), $"{next.name} is paid");
            Pass(1.5f);
        }
        Assert.That(lessons, Is.Empty);
        Agree();
    }

    [Test]
    public async Task Whoever_leaves_the_board_instead_is_held_by_nobody_and_can_begin_the_lesson_again()
    {
        const int FivePlaces = 41;
        await Begin();
        EnterSquare();
        // The second round shows that breaking off the first left nothing behind that would block
        // the lesson.
        for (int tries = 0; tries < 2; tries++)
        {
            Lobby.GoView(View.click_school, ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.LEARNING, FivePlaces));
            Arrive(View.click_school);
            Press(Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object);
            Until(() => !IgnoreClicks.isOn && TutorialManager.Instance.tutorialCanvas is { Destroyed: false, IsReady: true }, "the sign is lit", step: 0.2f);
            Ui.Click("ClickPoint");
            // LetsTry without a playing tutorial is the state in which the player is left to act
            // on his own.
            Until(() => TutorialManager.Instance is var teacher && teacher.LetsTry && !teacher.isPlayTutorial(), "the board", step: 0.2f);
            GameMaster.Instance.GoBack();
            Seconds(2);
            Assert.That((TutorialManager.Instance.LetsTry, GameEnd.IsAsked, TutorialManager.Instance.isPlayTutorial()), Is.EqualTo((false, false, false)));
        }
    }

    /// <summary>Follows the light from the button of a lesson until nobody speaks any more.</summary>
    /// <returns>Where it led.</returns>
    HashSet<View> Learn(int id)
    {
        var (teacher, places) = (TutorialManager.Instance, new HashSet<View>());
        Press(Loop.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object);
        while (teacher.isPlayTutorial())
        {
            // Waits for either the end of the lesson or a sign that can be touched; && binds
            // closer than ||, so the end alone is enough.
            Until(() => !teacher.isPlayTutorial() || !IgnoreClicks.isOn && teacher.tutorialCanvas is { Destroyed: false, IsReady: true },
                $"row {teacher.getTutorialID()} can be touched", step: 0.2f);
            if (!teacher.isPlayTutorial()) break;
            places.Add(Lobby.NowView());
            // Worked out on each call, since the lit object can change while one waits.
            string Lit() => teacher.tutorialCanvas!.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea";
            Until(() => Ui.Reaches(Lit()), "nothing lies over what is lit", step: 0.2f); // The new day greets whenever its answer comes.
            Ui.Click(Lit());
            Pass(0.1f);
            if (!teacher.LetsTry) continue;
            Pass(5);
            Assert.That((teacher.LetsTry, teacher.isPlayTutorial()), Is.EqualTo((true, false)), "there is time for it");
            // Acts until TryIt has nothing more to do, and says yes to a question whenever one
            // stands open after a step.
            while (TryIt())
                if (Loop.Scenes.Find("Answers/Yes") is { ActiveInScene: true }) Tap("Answers/Yes");
            Until(teacher.isPlayTutorial, "it goes on");
        }
        return places;
    }
}
