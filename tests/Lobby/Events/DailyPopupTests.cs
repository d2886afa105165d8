/*
 * Signs a player in, enters the main view and checks which daily popups come up, in which order
 * and which of them is in front. A test usually waits with Until for the time box, closes it with
 * Back or leaves through one of its links, and then waits for the event board or the calendar.
 * Game singletons and Loop.Clock hold the state, so a test that depends on the date sets the clock
 * before it signs in. Half a second often passes between the arrival of a popup and the next
 * input, and several seconds before a check that something is absent.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class DailyPopupTests : LongTermBed
{
    /// <summary>
    /// A path that isn't found counts as not shown, so a check for false also passes for a
    /// misspelled path. Paths that are expected to be absent should therefore also be awaited as
    /// shown somewhere.
    /// </summary>
    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    [Test]
    public void First_visit_of_a_day_shows_time_box_and_calendar_and_the_second_nothing()
    {
        SignIn(() => new GuestLoginHandler().register("Early"));
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "an available time box", step: 0.1f);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Until(() => Shows("Attendance/Days/1Day/Stamp"), "the attendance stamp");
        Assert.That(Shows("EventPopup"), Is.False, "no event has a reward yet");
        Ui.Click("SuperPass/SuperPassBuy");
        Until(() => UIViewManager.Instance.NowView() == View.relayStation, "the view that sells the pass");
        Seconds(0.5f);
        Assert.That((Shows("Attendance"), DailyPopupQueue.IsOn), Is.EqualTo((false, false)),
            "all daily popups are closed");

        // The second sign-in falls on the same day. AttendanceCount must stay 1, which shows that
        // the visit isn't stamped again.
        DiscardDataAndSignIn();
        GameMaster.Instance.SceneToUIFlow(View.main);
        // An absence can't be waited for, so time has to pass before and after the main view is
        // ready, in which a wrong popup could still appear.
        Seconds(3);
        Until(() => UserData.Instance.ValidStandardTime() && UIViewManager.Instance.IsMain(), "the main view again");
        Seconds(3);
        Assert.That((Shows("EventPopup"), Shows("Attendance"), UserRecord.Instance.AttendanceCount),
            Is.EqualTo((false, false, 1)));
    }

    [Test]
    public void Travel_pass_opened_from_the_time_box_is_in_front_and_the_calendar_follows_later()
    {
        SignIn(() => new GuestLoginHandler().register("Early"));
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "an available time box", step: 0.1f);
        // The pass is given three days while the time box is already open, so that its card is
        // expected to be running once the link has led there.
        UserData.Instance.SuperPassTime = ServerTime.Now.AddDays(3);
        Seconds(0.5f);
        Ui.Click("GoSuperpassBuyButton");
        Until(() => UIViewManager.Instance.NowView() == View.relayStation && !UIViewManager.Instance.IsChangingView(),
            "the view that sells the pass");
        Seconds(3);
        Assert.That((Loop.Scenes.Get<SuperPassCard>()?.Running, Shows("Attendance")), Is.EqualTo((true, false)));
        // Back is needed twice before the main view returns, and only there may the calendar that
        // was held back appear.
        Ui.Press(Key.Back);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Until(() => Shows("Attendance/Days/1Day/Stamp"), "the calendar on the main view");
    }

    [Test]
    public void Calendar_stays_until_it_turns_over_with_the_screen_behind_it()
    {
        SignInAs("Pockets");
        EnterView(View.main);
        Ui.Click("Right/Calendar");
        Seconds(1);
        Ui.Click("SuperPassBuy");
        var lobby = UIViewManager.Instance;
        // The check runs before each Frame, so the calendar must be up as long as loading lasts,
        // but not in the frame that ends it. The next assertion follows without a pause and
        // demands that the calendar has gone and the page is active in that same frame.
        for (; lobby.IsLoading; Frame()) Assert.That(Shows("Attendance"));
        Assert.That((Shows("Attendance"), lobby.Page.Object.ActiveInScene, lobby.NowView()),
            Is.EqualTo((false, true, View.relayStation)));
        // The page has no canvas order of its own to read here, so the nearest canvas above it is
        // compared with that of the popups. A higher order means in front.
        int page = lobby.Page.Object.GetAbove<Canvas>()!.Order,
            popups = Loop.Scenes.Get<UIPopupManager>()!.Object.Get<Canvas>()!.Order;
        Assert.That(page, Is.GreaterThan(popups));
    }

    /// <summary>
    /// With 0 days the board's present leads to the world view. With 15 days the clock is past the
    /// first sign-in by that much, and the strategy page leads to the book.
    /// </summary>
    [TestCase(0, EVENT_KIND.JPN_WORLD_CLEAR, "Presents/Tale", View.world)]
    [TestCase(15, EVENT_KIND.STRATEGY, "STRATEGY/Go", View.book)]
    public void Screen_opened_from_the_event_board_is_in_front_and_the_calendar_follows_later(
        int days, EVENT_KIND page, string link, View view)
    {
        SignIn(() => new GuestLoginHandler().register("Early"));
        // One reported battle may not complete the stage, so it is repeated, but at most ten
        // times, so that a failure can't loop forever. The present on the event page awaited below
        // depends on it.
        for (int i = 0; i < 10 && !UserData.Instance.IsCompletedStage(1); i++) ReportBattle(1);
        // The inner assignment moves the loop's clock and hands the same moment to Time.Reach.
        // Signing in comes afterwards, so that the data is loaded for the new date.
        Time.Reach(Loop.Clock.Utc = Loop.Clock.Utc.AddDays(days));
        DiscardDataAndSignIn();
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "an available time box", step: 0.1f);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Until(() => Shows("Pages/JPN_WORLD_CLEAR"), "the event page with the earned present", step: 0.1f);
        Seconds(0.5f);
        // The bill is found by the key of its title, not by its text, so the language doesn't
        // matter. If no bill matches, nothing is clicked and the test fails only at a later step.
        foreach (var bill in Loop.Scenes.Get<EventPopupManager>()!.BannerParent.Object.Children)
            if (bill.Part<Label>("Title").Key == $"EVENT_TITLE_{(int)page}") Ui.Click(bill);
        Seconds(0.5f);
        Ui.Click(link);
        Until(() => UIViewManager.Instance.NowView() == view && !UIViewManager.Instance.IsChangingView(), "the screen");
        Seconds(3);
        Assert.That(Shows("Attendance"), Is.False);
        Ui.Press(Key.Back);
        Until(() => Shows("Attendance/Days/1Day/Stamp"), "the calendar on the main view");
    }

    [Test]
    public void Event_popup_opens_if_a_reward_can_be_taken()
    {
        SignIn(() => new GuestLoginHandler().register("Early"));
        // Lost battles are enough to earn letters. Signing in again afterwards makes the popups be
        // chosen with that reward, whereas a fresh guest gets no event page.
        for (int i = 0; i < 5; i++) ReportBattle(1, isWon: false);
        DiscardDataAndSignIn();
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "an available time box", step: 0.1f);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Until(() => Shows("Pages/JPN_WORD"), "the event page with the earned letters", step: 0.1f);
    }

    [Test]
    public void Midnight_on_an_open_event_page_pays_nothing_from_yesterday_and_blocks_nothing()
    {
        // Whatever the time, this gives 23:40 of the current date. It precedes the sign-in, so
        // that all that follows belongs to the day about to end.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(-20);
        SignIn(() => new GuestLoginHandler().register("Late"));
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "an available time box", step: 0.1f);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        for (int i = 0; i < 5; i++) ReportBattle(1, isWon: false);
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORD);
        CloseDailyPopups();
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORD);
        Seconds(0.5f);
        // Taken after yesterday's battles but before midnight, this is the base for the final
        // count.
        int letters = UIDataManager.Instance.messageCount;
        // The clock still shows the old date, so adding a day and a minute gives 00:01 of the next
        // one.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(1);
        Time.Reach(Loop.Clock.Utc);
        // The page still shows yesterday's reward. The click must bring the message about the
        // changed time instead of a payment.
        Ui.Click("JPN_WORD/PointRewards/PointReward0");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("TIME_UPDATE")));
        CloseDailyPopups();
        Until(() => TopPanel.Instance.CheckStandardTime(notice: false), "the new day");
        CloseDailyPopups();
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORD);
        Seconds(0.5f);
        Ui.Click("JPN_WORD/PointRewards/PointReward0");
        Seconds(0.3f);
        Ui.Click("Answers/Yes");
        // The stamp and the reward account for the two messages. One more from the refused click
        // would take the count past letters + 2.
        Until(() => UIDataManager.Instance.messageCount == letters + 2, "the attendance stamp and its reward");
    }

    [Test]
    public void Calendar_of_a_new_day_opens_in_front_of_the_event_board_and_its_links_lead_away_from_both(
        [Values] bool isLinkUsed)
    {
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(-20);
        SignIn(() => new GuestLoginHandler().register("Late"));
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "an available time box", step: 0.1f);
        // The popups of the old day have to be gone, so that the calendar seen after midnight is
        // the new one.
        CloseDailyPopups();
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORD);
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(1);
        Time.Reach(Loop.Clock.Utc);
        Until(() => Shows("Attendance"), "the calendar");
        Seconds(1);
        // Both popups are open at this point, but only the calendar's button can be reached, which
        // proves that it covers the board.
        Assert.That((Ui.Reaches("Attendance/Close"), Ui.Reaches("EventPopup/Close")), Is.EqualTo((true, false)));
        if (isLinkUsed) Ui.Click("SuperPass/SuperPassBuy");
        else Ui.Press(Key.Back);
        Seconds(3);
        // After the link the expected values are false, false, false. After Back they are false,
        // true, true: only the calendar closes, and the board can be used again.
        Assert.That((Shows("Attendance"), Shows("EventPopup"), Ui.Reaches("EventPopup/Close")),
            Is.EqualTo((false, !isLinkUsed, !isLinkUsed)));
    }
}
