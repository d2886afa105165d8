/*
 * Lives through the main view with a registered account: doors, battles, day changes, news,
 * posters and rewards. Enter registers the player and waits for IsInSquare, the resting state from
 * which the tests start and to which GoIn and Fight bring them back. Sleep moves the clocks by
 * hours, while Seconds lets the game run on. News pass through PopupAlarmManager and are read off
 * the PopupAlarm by Toast. Most waits need a condition rather than a fixed time, because views,
 * scenes and server answers finish on their own.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The square as a player lives in it, with his account on the server.</summary>
public sealed class LobbyViewTests : OnlineBed
{
    static GameMaster Master => GameMaster.Instance;

    /// <summary>
    /// IsOpen stands first so that the view manager's instance is not touched while there is no
    /// open lobby. Being in main is not enough: a change still under way could swallow the next
    /// click.
    /// </summary>
    static bool IsInSquare => UIViewManager.IsOpen && Master.isLoadingComplete && UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView();

    [Test]
    public void Every_door_leads_in_and_back_a_battle_leads_home_and_nothing_is_left_behind()
    {
        Enter("Walker");
        CloseGreetings();
        int things = 0, listeners = 0;
        for (int round = 1; round <= 10; round++)
        {
            foreach (string door in LobbyDestinations.All.Keys) GoIn(door);
            Fight();
            // The first rounds may build things that are kept for later, so the count is taken
            // after the third. Seven rounds follow; one object left behind in each would make the
            // last count seven too high.
            if (round == 3) (things, listeners) = (Things(), Listeners());
        }
        Assert.That((Things(), Listeners()), Is.EqualTo((things, listeners)));
    }

    [Test]
    public void A_new_day_is_greeted_once_wherever_it_finds_the_player()
    {
        var greeted = new List<DailyPopupQueue.PopupKind>();
        // Each kind of greeting is replaced by one that notes itself and closes at once, so nobody
        // has to click it away. This must be done before Enter, since the greeting begins in the
        // square.
        foreach (var kind in Enum.GetValues<DailyPopupQueue.PopupKind>())
            DailyPopupQueue.Replace(kind, closed =>
            {
                greeted.Add(kind);
                closed();
            });
        Enter("Early");
        Until(() => greeted.Count == 3, "all that greets on the first day");
        // Kinds must come in the ascending order of the enum, whatever order they were queued in.
        Assert.That(greeted, Is.Ordered);

        int days = 0;
        TimeUpdate.DayChanged += _ => days++;
        Sleep(24);
        Until(() => greeted.Count == 4, "the calendar of the next day");
        // Forty more seconds give a second day change, or another greeting after the calendar,
        // time to show itself.
        Seconds(40);
        Assert.That((greeted[^1], days), Is.EqualTo((DailyPopupQueue.PopupKind.Calendar, 1)));

        // The day turns while the battle is on; the calendar has to wait for the lobby, and the
        // day may count once, which makes two in all.
        Fight(() => Sleep(24));
        Until(() => greeted.Count == 5, "the calendar after a night of fighting");
        Seconds(40);
        Assert.That((greeted[^1], days), Is.EqualTo((DailyPopupQueue.PopupKind.Calendar, 2)));
    }

    [Test]
    public void A_bill_stays_for_whoever_reaches_for_it_and_one_that_was_left_while_it_slid_hangs_straight_again()
    {
        Enter("Passer");
        CloseGreetings();
        // Asked anew at each use, so that it follows the carousel to whichever bill is its Event
        // now.
        Rect Bill() => Loop.Scenes.Get<EventPosterCarousel>()!.Event.Get<Rect>()!;
        Until(() => Loop.Scenes.Get<PopupAlarm>() == null, "nothing lies over it", step: 0.1f);
        string seen = Bill().Object.Part<Label>("Title").Text;
        // With the pointer on it the bill must neither change nor move for eight seconds; once the
        // pointer is gone, one has to slide.
        Ui.Pointer.Move(Bill().ScreenBox().Center);
        Seconds(8);
        Assert.That((Bill().Object.Part<Label>("Title").Text, Bill().Offset), Is.EqualTo((seen, Vector2.Zero)));
        Ui.Pointer.Move(Vector2.Zero);
        Until(() => Bill().Offset != Vector2.Zero, "one slides", step: 0.1f);
        // Leaves while the offset is not zero, so the slide is cut off halfway; on return the bill
        // must not hang where it stopped.
        UIViewManager.Instance.PushView(View.book);
        Seconds(0.8f);
        Master.GoBack();
        Seconds(0.3f);
        Assert.That(Bill().Offset, Is.EqualTo(Vector2.Zero));
    }

    [Test]
    public void A_clock_that_is_ahead_locks_nobody_out_of_his_day()
    {
        Enter("Hasty");
        // Thirty hours is more than a day, so the client's date is wrong at whatever hour the test
        // runs. Request then has to bring the standard time back into agreement.
        Loop.Clock.Utc += TimeSpan.FromHours(30);
        TimeUpdate.Request(null);
        Until(() => TopPanel.Instance.CheckStandardTime(notice: false), "the server's day");
    }

    [Test]
    public void News_are_told_once_and_their_button_leads_there()
    {
        Sleep(50); // In the first hours of a month or week nobody has won anything.
        Enter("Herald");
        CloseGreetings();
        Seconds(8);
        PopupAlarmManager.Instance.PushWeeklyReward();
        Seconds(0.1f);
        Assert.That(PopupAlarm.IsAnyShown);
        // Pushed while the weekly news still shows, so it has to queue: about five seconds later
        // the first is still there, and two seconds after that the second has taken its place.
        PopupAlarmManager.Instance.PushMonthlyReward();
        Seconds(0.1f);
        Seconds(5);
        // Toast is handed over as a method, which NUnit calls when it applies the constraint.
        Assert.That(Toast, Is.EqualTo(Lang.MSG("WEEKLY_REWARD")));
        Seconds(2);
        Assert.That(Toast, Is.EqualTo(Lang.MSG("MONTHLY_REWARD")), "the next one follows");
        Ui.Click("PopupAlarm/Okbutton");
        Seconds(0.5f);
        Assert.That(PopupAlarm.IsAnyShown, Is.False);

        // What has been told must be remembered outside this object: with the manager destroyed,
        // the same weekly reward still shows nothing.
        PopupAlarmManager.Instance.Object.DestroyNow(); // As after a restart.
        Master.GoBack();
        Until(() => IsInSquare, "the square", step: 0.1f);
        PopupAlarmManager.Instance.PushWeeklyReward();
        Seconds(0.1f);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "it was told before");

        // The player leaves about half a second after the push, so the news must not be lost with
        // the view: it is absent during the change and appears once he has arrived.
        PopupAlarmManager.Instance.PushStage(33, 1);
        Seconds(0.1f);
        Seconds(0.5f);
        Master.SceneToUIFlow(View.main);
        Seconds(1);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "who goes elsewhere");
        Until(() => PopupAlarm.IsAnyShown, "he reads it there", step: 0.1f);
        Seconds(6);

        GoTo("Middle/World", "WorldStages/1");
        PopupAlarmManager.Instance.PushStage(33, 1);
        Seconds(1);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "over a tale it would hide what is read there");
        // A step back is given only when no view is changing, since one given during a change
        // could be dropped; the wait between looks sits in the loop's own step.
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();
        Seconds(0.2f);
        Assert.That(PopupAlarm.IsAnyShown, "it waits for him in the square");
        Seconds(7);

        GoTo("Middle/World");
        // The count rises and falls to zero while he is away from the square, so the news must be
        // judged by the state on his return and not by the rise.
        UIDataManager.Instance.messageCount += 5;
        Seconds(1);
        UIDataManager.Instance.messageCount = 0; // He has opened them all.
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();
        Seconds(1);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "what he has seen to is no news");

        UIDataManager.Instance.messageCount += 5;
        PopupAlarmManager.Instance.Look();
        Until(() => PopupAlarm.IsAnyShown, "letters wait", step: 0.1f);
        Seconds(1);
        Ui.Click("PopupAlarm/Okbutton");
        Until(() => Loop.Scenes.Get<MailList>() is { Object.ActiveInScene: true }, "they lie there", step: 0.1f);
    }

    [Test]
    public void What_is_told_once_in_a_journey_is_told_before_all_that_follows()
    {
        Sleep(50);
        Enter("Crier");
        CloseGreetings();
        Seconds(8);
        GoTo("Middle/World");
        var stage = StageDataScript.GET(Fablemarch.Rules.SummonRanks.UnlockStage)!;
        // One past the last sub-stage completes the stage that unlocks the summons: with 5
        // sub-stages it is set to 6. The opening must then be told first, ahead of the monthly
        // reward pushed here.
        UserData.Instance.SetStageNow(stage.ID, stage.SubStageCount + 1);
        PopupAlarmManager.Instance.PushStage(100, stage.ID);
        PopupAlarmManager.Instance.PushMonthlyReward();
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();
        Until(() => PopupAlarm.IsAnyShown, "the news", step: 0.1f);
        Assert.That(Loop.Scenes.Get<PopupAlarm>()!.DescText.Text, Is.EqualTo(Lang.MSG("ALARM_DRUMROCK_OPENS")));
    }

    [Test]
    public void The_strip_that_shows_itself_for_a_moment_stays_when_it_is_touched()
    {
        Enter("Curious");
        CloseGreetings();
        GoIn("Heroes");
        Until(() => Loop.Scenes.Find("ETCContents")!.Active, "it shows itself");
        // The click comes while the strip is open by itself; it must keep it open and not toggle
        // it shut, which the three seconds prove.
        Ui.Click("ETC");
        Seconds(3);
        Assert.That((Loop.Scenes.Find("ETCContents")!.Active, Loop.Scenes.Find("newMarkNotice")!.ActiveInScene), Is.EqualTo((true, NotificationBadges.HasBadge("Notice"))));
        Master.GoBack();
        Seconds(1);
        Assert.That((Loop.Scenes.Find("ETCContents")!.Active, PopupManager.Instance.IsAnyOpen), Is.EqualTo((false, false)), "it is only rolled up");
    }

    [Test]
    public void Whoever_has_a_new_weapon_carries_it_in_the_street_and_in_the_window_to_his_tale()
    {
        Enter("Armourer");
        CloseGreetings();
        Loop.View.HasWindow = true; // Else nobody is painted.
        // The picture number ties item to model: ImageID 12 must appear as item_12 below the hero
        // in the street.
        var sword = ItemScript.GET_LIST().First(item => item.ImageID == 12);
        foreach (var hero in HeroData.HEROES_LIST.Where(hero => hero.IsOwn)) hero.Item = sword;
        GoIn("Heroes");
        var street = Loop.Scenes.Get<LobbyStreetScene>()!.Street;
        Until(() => street.Place != null, "the street");
        Assert.That(street.Place!.Part("hero1").FindBelow("item_12") != null);
    }

    [Test]
    public void At_each_return_another_of_the_six_greets()
    {
        Enter("Wanderer");
        CloseGreetings();
        var words = Loop.Scenes.Get<LobbyStreetScene>()!.Words;
        // The greeting on arrival and five returns make six readings. A set drops repeats, so a
        // count of 6 means that no greeting came twice.
        HashSet<string> heard = [words.Text];
        for (int returns = 0; returns < 5; returns++)
        {
            GoIn("Heroes");
            heard.Add(words.Text);
        }
        Assert.That(heard, Has.Count.EqualTo(6));
    }

    [Test]
    public void The_first_step_of_the_bond_says_what_it_has_opened()
    {
        Enter("Friend");
        CloseGreetings();
        // Starts below the first threshold, where the rate is hidden; SYNC_EXP[0] then reaches it
        // exactly, so the limit itself must count as reached.
        Grow(0);
        Seconds(1);
        Assert.That(TopPanel.Instance.Rate.Object.ActiveInScene, Is.False, "it means nothing yet");
        Grow(UserData.SYNC_EXP[0]);
        Until(() => Toast() == Lang.FORMAT("ALARM_BOND_TITLE", 5), "the news");
        Assert.That(TopPanel.Instance.Rate.Object.ActiveInScene);
        // The click falls at the very end of the news' time, where it must still lead to the
        // research view.
        Seconds(6.2f);
        Ui.Click("PopupAlarm/Okbutton"); // Just as it has gone.
        Until(() => UIViewManager.Instance.NowView() == View.research, "the desk");

        static void Grow(int exp)
        {
            UserData.Instance.Exp = exp;
            UserData.Instance.UpdateData();
        }
    }

    [Test]
    public void A_better_weapon_names_whom_it_is_for_and_leads_to_his_shelf()
    {
        Enter("Smith");
        CloseGreetings();
        Seconds(8);
        var hero = LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: true)![0]!;
        // Same kind as the hero's own weapon but legendary, so he can carry it and it outranks
        // his.
        var better = ItemScript.GET_LIST().First(item => item.KindID == hero.Item!.KindID && item.Rank == UIDefine.RANK.LEGENDARY);
        // The sword is put among the player's things before the window announces it, since OPEN is
        // just given its id to show.
        UserData.Instance.IncResouce(RewardPlace.Ball, new AddResourceData().AddItem(better.ID), "", recoedSave: false);
        PopupReward.OPEN(null, PopupReward.OpenKind.ball, PopupReward.OpenType.NormalOpen, "", PopupReward.ResourceType.item, better.ID, 1, null, null);
        Until(() => Ui.Reaches("Again/Ok"), "it lies there", step: 0.1f);
        Assert.That(Loop.Scenes.Find("About/Words")!.Get<Label>()!.Text, Does.StartWith(Lang.FORMAT("WEAPON_BETTER_FOR", hero.GetName())));
        Ui.Click("Again/Ok");
        Until(() => PopupAlarm.IsAnyShown, "he is told of it", step: 0.1f);
        Seconds(1);
        Assert.That(Toast, Is.EqualTo(Lang.FORMAT("ALARM_WEAPON_TITLE", hero.GetName())));
        Ui.Click("PopupAlarm/Okbutton");
        Until(() => UIViewManager.Instance.NowView() == View.item, "his shelf", step: 0.1f);
    }

    [Test]
    public void The_parcel_ripens_before_the_players_eyes()
    {
        Enter("Patient");
        // The time is in Unix seconds. The extra half second covers the 0.2 that pass before
        // reading, so the label still shows 3661, or 1:01:01. Two hours of sleep are 7200 seconds,
        // well past the end.
        UserData.Instance.SetTimeBoxTime((Loop.Clock.Utc - DateTime.UnixEpoch).TotalSeconds + 3661.5);
        Seconds(0.2f);
        Assert.That((Clock(), NotificationBadges.HasBadge("Package")), Is.EqualTo((UIDefine.TIME_STRING(3661, onlyDay: false), false)));
        Sleep(2);
        Seconds(0.2f);
        Assert.That((Clock(), NotificationBadges.HasBadge("Package")), Is.EqualTo((Lang.MSG("DO_REWARD"), true)));

        static string Clock() => Loop.Current.Scenes.Find("PackageReaminTime")!.GetBelow<Label>(hiddenToo: true)!.Text;
    }

    void Enter(string name)
    {
        SignIn(() => new GuestLoginHandler().register(name));
        Master.SceneToUIFlow(View.main);
        Until(() => IsInSquare, "the square", step: 0.1f);
    }

    /// <summary>The machine is shut for so many hours.</summary>
    void Sleep(double hours)
    {
        // The loop's clock is moved first, because Reach takes its target from it; the other order
        // would leave Time at the old moment.
        Loop.Clock.Utc += TimeSpan.FromHours(hours);
        Time.Reach(Loop.Clock.Utc);
    }

    void GoIn(string door)
    {
        // Returns without a failure if the door is not shown or lies in the folding strip, so a
        // caller cannot conclude from the return that it was opened.
        if (Loop.Scenes.Find(door) is not { ActiveInScene: true } button || button.IsBelow(Loop.Scenes.Find("ETCContents")!)) return;
        Ui.Click(door);
        Seconds(0.8f);
        // A door leads somewhere if the main view was left or a window opened over it. ClosePopup
        // is called just in the second case, where it also clears the window away.
        Assert.That(UIViewManager.Instance.IsMain() && !PopupManager.Instance.ClosePopup(), Is.False, $"{door} leads nowhere");
        for (int steps = 0; steps < 3 && !UIViewManager.Instance.IsMain(); steps++) // Some doors lead to something that lies open in a room.
        {
            Master.GoBack();
            Seconds(0.8f);
        }
        Until(() => IsInSquare, $"the way back from {door}", step: 0.1f);
    }

    void GoTo(params string[] steps)
    {
        foreach (string step in steps)
        {
            // Waits until clicks are accepted and the control can be reached, so a step may be
            // named before its view is open.
            Until(() => !IgnoreClicks.isOn && Ui.Reaches(step), step, step: 0.1f);
            Seconds(0.6f);
            Ui.Click(step);
        }
    }

    /// <summary>
    /// Goes from the square through a whole battle and back to the square. The action runs once the
    /// battle has loaded and before its result is awaited, so what it does falls into the fight.
    /// </summary>
    void Fight(Action? meanwhile = null)
    {
        GoTo("Middle/World", "WorldStages/1", "BattleButton");
        Until(() => Master.LoadedScene == GameMaster.SceneType.STAGE && Master.isLoadingComplete, "the battle", step: 0.1f);
        meanwhile?.Invoke();
        Until(() => IsResultShown, "the result", step: 0.5f);
        for (int steps = 0; steps < 9 && Master.LoadedScene != GameMaster.SceneType.UIFLOW; steps++) // What was found may be put on first.
        {
            Seconds(1.5f);
            Ui.Press(Key.Back);
            Seconds(0.2f);
        }
        Until(() => UIViewManager.IsOpen && Master.isLoadingComplete, "the map", step: 0.1f);
        Assert.That(UIViewManager.Instance.NowView(), Is.EqualTo(View.world));
        Seconds(8); // News come and go.
        for (int steps = 0; steps < 3 && !UIViewManager.Instance.IsMain(); steps++) // From the tale's page, and from the map.
        {
            Master.GoBack();
            Seconds(1);
        }
        Until(() => IsInSquare, "the square", step: 0.1f);
    }

    string? Toast() => Loop.Scenes.Get<PopupAlarm>()?.TitleText.Shows;

    /// <summary>
    /// Answers under way and news on show are objects too, so both must be gone before counting.
    /// CollectBelow gathers components; by object id, a thing with three of them counts once.
    /// </summary>
    int Things()
    {
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all answers"); // One on its way is a thing, too.
        Seconds(1);
        Until(() => !PopupAlarm.IsAnyShown, "all news", step: 0.1f);
        var all = new List<Component>();
        Loop.Scenes.Root.CollectBelow(all, hiddenToo: true);
        return all.DistinctBy(one => one.Object.Id).Count();
    }

    /// <summary>
    /// A static field that holds a delegate adds its number of handlers, so two and one make 3, and
    /// an empty one adds nothing. Handlers left on static events by closed views would raise the
    /// sum.
    /// </summary>
    static int Listeners() => StaticFields.All.Sum(field => field.GetValue(null) is Delegate called ? called.GetInvocationList().Length : 0);
}
