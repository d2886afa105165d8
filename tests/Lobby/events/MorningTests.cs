/*
 * Plays the greetings that depend on the day: the snack box, the attendance calendar and the event
 * page with letters. Each test registers a guest, goes to the main view and closes the snack box
 * with the Back key before it comes to its own question. Days pass only by setting the loop's
 * clock, so the order of clock changes, sign-ins and openings decides which day a page belongs to.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class MorningTests : LivedBed
{
    /// <summary>
    /// A path that is not built yet counts as not shown, so it can be waited for.
    /// </summary>
    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    [Test]
    public void The_first_visit_of_a_day_meets_the_snack_box_and_the_calendar_and_the_second_nobody()
    {
        SignIn(() => new GuestLoginHandler().register("Early"));
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "a ripe snack box", step: 0.1f);
        // Lets the popup finish coming in before Back is pressed.
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Until(() => Shows("Attendance/Days/1Day/Stamp"), "a footprint");
        Assert.That(Shows("EventPopup"), Is.False, "nothing on the wall is his yet");
        Ui.Click("SuperPass/SuperPassBuy");
        Until(() => UIViewManager.Instance.NowView() == View.relayStation, "the yarn house, where the pass is sold");
        Assert.That((Shows("Attendance"), DailyPopupQueue.IsOn), Is.EqualTo((false, false)), "the greeting is over");

        SignInAnew();
        GameMaster.Instance.SceneToUIFlow(View.main);
        Seconds(3);
        Until(() => UserData.Instance.ValidStandardTime() && UIViewManager.Instance.IsMain(), "the square again");
        // Gives a greeting time to appear; checked at once, its absence would prove nothing. The
        // count stays 1 because it is still the same day.
        Seconds(3);
        Assert.That((Shows("EventPopup"), Shows("Attendance"), UserRecord.Instance.AttendanceCount), Is.EqualTo((false, false, 1)));
    }

    [Test]
    public void The_wall_shows_itself_to_whoever_can_take_something_from_it()
    {
        SignIn(() => new GuestLoginHandler().register("Early"));
        // Lost battles count as well: five of them are enough for the letters.
        for (int i = 0; i < 5; i++) Tell(1, isWon: false);
        SignInAnew();
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "a ripe snack box", step: 0.1f);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Until(() => Shows("Pages/JPN_WORD"), "the letters that five battles have earned", step: 0.1f);
    }

    [Test]
    public void Midnight_on_an_open_page_pays_nothing_of_yesterday_and_leaves_the_way_on()
    {
        // Goes to 23:40 of the current day, before signing in, so that everything opened next
        // belongs to the day about to end.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(-20);
        SignIn(() => new GuestLoginHandler().register("Late"));
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => Shows("PackagePopup"), "a ripe snack box", step: 0.1f);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        for (int i = 0; i < 5; i++) Tell(1, isWon: false);
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORD);
        CloseGreetings();
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORD);
        Seconds(0.5f);
        int letters = UIDataManager.Instance.messageCount;
        // The clock is still on the old date, so this is one minute past midnight, with the old
        // page open.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(1);
        Time.Reach(Loop.Clock.Utc);
        Ui.Click("JPN_WORD/PointRewards/PointReward0");
        Seconds(0.5f);
        // The tap on yesterday's page brings the notice about the new day instead of a reward.
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("TIME_UPDATE")));
        CloseGreetings();
        Until(() => TopPanel.Instance.CheckStandardTime(notice: false), "the new day");
        CloseGreetings();
        EventPopupManager.SetEvent(EVENT_KIND.JPN_WORD);
        Seconds(0.5f);
        Ui.Click("JPN_WORD/PointRewards/PointReward0");
        Seconds(0.3f);
        Ui.Click("Answers/Yes");
        // Counted from before midnight, so a reward paid on the old page would also show up here.
        Until(() => UIDataManager.Instance.messageCount == letters + 2, "today's stamp and the parcel");
    }
}
