/*
 * Walks through the lobby as a player would and checks popups, posters, messages and views that
 * depend on time or on earlier visits. Most tests begin with Enter, which registers a guest and
 * waits for the main view, and then close the popups of the day, which would cover the buttons.
 * GoIn, GoTo, Fight and VisitAgain are the walks, and they rely on IsInSquare to know when the
 * main view is ready for the next click. Sleep moves the clocks of game and server without running
 * anything, while Seconds lets the game run. The state of the lobby carries over from step to
 * step, so the order within a test matters.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The main view of the lobby, with an account on a real server.</summary>
public sealed class LobbyViewTests : OnlineBed
{
    static GameMaster Master => GameMaster.Instance;

    /// <summary>
    /// IsOpen is asked first, because the conditions after it need an existing lobby. The last one
    /// excludes a main view that is still moving in or out.
    /// </summary>
    static bool IsInSquare =>
        UIViewManager.IsOpen && Master.isLoadingComplete && UIViewManager.Instance.IsMain()
        && !UIViewManager.Instance.IsChangingView();

    [Test]
    public void Every_way_out_of_the_lobby_leads_back_and_leaves_nothing_in_memory()
    {
        Enter("Walker");
        CloseDailyPopups();
        int things = 0, listeners = 0;
        // The first rounds may create things that are kept for later use, so the counts are taken
        // after the third. The seven rounds after it must add neither an object nor a listener.
        for (int round = 1; round <= 10; round++)
        {
            foreach (string door in LobbyDestinations.All.Keys) GoIn(door);
            Fight();
            if (round == 3) (things, listeners) = (Things(), Listeners());
        }
        Assert.That((Things(), Listeners()), Is.EqualTo((things, listeners)));
    }

    [Test]
    public void New_day_shows_its_popups_once_wherever_the_player_is()
    {
        var greeted = new List<DailyPopupQueue.PopupKind>();
        foreach (var kind in Enum.GetValues<DailyPopupQueue.PopupKind>())
            DailyPopupQueue.Replace(kind, closed =>
            {
                greeted.Add(kind);
                closed();
            });
        Enter("Early");
        Until(() => greeted.Count == 3, "all popups of the first day");
        // The popups must come in ascending order of their enum values.
        Assert.That(greeted, Is.Ordered);

        int days = 0;
        // Subscribed after the first day's popups, so only later changes of the day are counted.
        TimeUpdate.DayChanged += _ => days++;
        Sleep(24);
        Until(() => greeted.Count == 4, "the calendar of the next day");
        // Time enough for a day change that is wrongly repeated to show up in the count.
        Seconds(40);
        Assert.That((greeted[^1], days), Is.EqualTo((DailyPopupQueue.PopupKind.Calendar, 1)));

        // The second change of day happens during a battle. Its calendar has to wait until the
        // player is back, and the count rises from 4 to 5.
        Fight(() => Sleep(24));
        Until(() => greeted.Count == 5, "the attendance calendar after the battle");
        Seconds(40);
        Assert.That((greeted[^1], days), Is.EqualTo((DailyPopupQueue.PopupKind.Calendar, 2)));
    }

    [Test]
    public async Task New_day_is_requested_once_although_the_server_is_silent_for_minutes()
    {
        await using var line = new ConnectionProxy(Server.Address);
        Enter("Patient");
        CloseDailyPopups();
        int days = 0;
        TimeUpdate.DayChanged += _ => days++;
        // The line falls silent before the clocks move, so the request for the new day stays
        // without an answer for 100 seconds.
        line.IsSilent = true;
        Sleep(24);
        Seconds(100);
        line.IsSilent = false;
        Until(() => days > 0, "the new day");
        // Leaves time for further replies. If the client had asked repeatedly, they would raise
        // the count above 1.
        SecondsOnline(3);
        Assert.That(days, Is.EqualTo(1));
    }

    [Test]
    public async Task Sign_in_over_a_slow_line_is_no_new_day()
    {
        await using var line = new ConnectionProxy(Server.Address);
        // Enter isn't used here, because the line must fall silent between the sign-in and the
        // opening of the lobby.
        SignIn(() => new GuestLoginHandler().register("Swift"));
        line.IsSilent = true;
        Master.SceneToUIFlow(View.main);
        // Waits 10 seconds at most, 100 steps of 0.1. Whether the main view was reached is checked
        // below, together with the rest.
        for (int i = 0; i < 100 && !IsInSquare; i++) Seconds(0.1f);
        Ui.Click("Right/Calendar");
        Assert.That((IsInSquare, TopPanel.IsToday(), Loop.Scenes.Get<PopupMessage>() == null),
            Is.EqualTo((true, true, true)));
    }

    [Test]
    public void No_poster_shows_an_event_that_ended_while_the_player_was_in_the_lobby()
    {
        Enter("Waiter");
        CloseDailyPopups();
        Sleep(7 * 24);
        Seconds(5);
        // A week has passed, so the popups of a new day may have opened again.
        CloseDailyPopups();
        var left = new HashSet<string>();
        // Watches for 20 seconds, 40 steps of 0.5, so that the carousel can move on. The set keeps
        // each remaining time it has seen.
        for (int i = 0; i < 40; i++)
        {
            Seconds(0.5f);
            left.Add(Loop.Scenes.Get<EventPosterCarousel>()!.Event.Part<Label>("Left").Text);
        }
        // The countdown text for 0 is what a poster would show for an event that is over.
        Assert.That(left, Does.Not.Contain(UIDefine.COUNTDOWN_STRING(0, addText: true, onlyDay: false)));
    }

    [Test]
    public void Event_poster_stays_under_the_pointer_and_is_straight_after_an_interruption()
    {
        Enter("Passer");
        CloseDailyPopups();
        // Looks the poster up at each call, because the carousel may have moved on to another
        // event.
        Rect Bill() => Loop.Scenes.Get<EventPosterCarousel>()!.Event.Get<Rect>()!;
        Until(() => Loop.Scenes.Get<PopupAlarm>() == null, "nothing covers the button", step: 0.1f);
        string seen = Bill().Object.Part<Label>("Title").Text;
        Ui.Pointer.Move(Bill().ScreenBox().Center);
        // Without the pointer on it, the poster would move on in this time.
        Seconds(8);
        Assert.That((Bill().Object.Part<Label>("Title").Text, Bill().Offset), Is.EqualTo((seen, Vector2.Zero)));
        Ui.Pointer.Move(Vector2.Zero);
        Until(() => Bill().Offset != Vector2.Zero, "a poster is moving", step: 0.1f);
        string leaving = Bill().Object.Part<Label>("Title").Text;
        // Aims at the parent's box, because the poster itself has already moved away from its
        // place.
        Ui.Pointer.Move(Bill().Object.Parent!.Get<Rect>()!.ScreenBox().Center);
        Seconds(1);
        Assert.That((Bill().Object.Part<Label>("Title").Text, Bill().Offset), Is.EqualTo((leaving, Vector2.Zero)),
            "the poster returns to the pointer");
        Ui.Pointer.Move(Vector2.Zero);
        // Small steps catch the poster early in its movement, once it is more than 40 to the left.
        // A point 12 beyond its right edge then lies in the gap before the next poster.
        Until(() => Bill().Offset.X < -40, "a poster is moving", step: 0.02f);
        Ui.Pointer.Move(Bill().ScreenBox().Center with { X = Bill().ScreenBox().Right + 12 });
        Seconds(1);
        Assert.That(Bill().Offset, Is.EqualTo(Vector2.Zero), "the gap between two posters passes under the pointer");
        Ui.Pointer.Move(Vector2.Zero);
        Until(() => Bill().Offset.X < -40, "a poster is moving", step: 0.02f);
        // The press begins in the gap and ends at the same point 0.3 seconds later, while the
        // posters move beneath it. It must still count as a click.
        Ui.Pointer.Down(Bill().ScreenBox().Center with { X = Bill().ScreenBox().Right + 12 });
        Seconds(0.3f);
        Ui.Pointer.Up(Ui.Pointer.At);
        Until(() => !UIViewManager.Instance.IsMain() || PopupManager.Instance.IsAnyOpen, "the poster opens", 2);
        // A poster may open a view or a popup, so the number of steps back isn't known beforehand.
        Until(() =>
        {
            bool isHome = IsInSquare && !PopupManager.Instance.IsAnyOpen;
            if (!isHome) Master.GoBack();
            return isHome;
        }, "the main view", step: 0.3f);
        Ui.Pointer.Move(Vector2.Zero);
        Until(() => Bill().Offset != Vector2.Zero, "a poster is moving again", step: 0.1f);
        // Leaves the main view while a poster is moving. On return it must not be stuck halfway.
        UIViewManager.Instance.PushView(View.book);
        Seconds(0.8f);
        Master.GoBack();
        Seconds(0.3f);
        Assert.That(Bill().Offset, Is.EqualTo(Vector2.Zero));
    }

    [Test]
    public void Clock_that_is_ahead_does_not_block_the_player()
    {
        Enter("Hasty");
        // Only the game's clock moves, unlike in Sleep, so the client is 30 hours ahead of the
        // server. The time it then requests has to make its day valid again.
        Loop.Clock.Utc += TimeSpan.FromHours(30);
        TimeUpdate.Request(null);
        Until(() => TopPanel.Instance.CheckStandardTime(notice: false), "the end of the server's day");
    }

    [Test]
    public void News_are_announced_once_and_their_button_leads_to_the_view()
    {
        Sleep(50); // In the first hours of a week or month there are no winners to announce.
        Enter("Herald");
        CloseDailyPopups();
        // Messages that already wait would take the place of those pushed below.
        HearAll();
        PopupAlarmManager.Instance.PushWeeklyReward();
        Seconds(0.1f);
        Assert.That(PopupAlarm.IsAnyShown);
        // Arrives while the first message is visible. It must neither replace that one nor follow
        // it during the same visit.
        PopupAlarmManager.Instance.PushMonthlyReward();
        Seconds(0.1f);
        Seconds(5);
        Assert.That(Toast, Is.EqualTo(Lang.MSG("WEEKLY_REWARD")));
        Seconds(2);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "one message during each visit");
        VisitAgain();
        Assert.That(Toast, Is.EqualTo(Lang.MSG("MONTHLY_REWARD")), "the next message follows");
        Ui.Click("PopupAlarm/Okbutton");
        Seconds(0.5f);
        Assert.That(PopupAlarm.IsAnyShown, Is.False);

        PopupAlarmManager.Instance.Object.DestroyNow(); // A restart destroys the manager, too.
        Master.GoBack();
        Until(() => IsInSquare, "the main view", step: 0.1f);
        // The new manager must know that this was announced, so that knowledge can't live in the
        // manager alone.
        PopupAlarmManager.Instance.PushWeeklyReward();
        Seconds(0.1f);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "already announced");

        PopupAlarmManager.Instance.PushStage(33, 1);
        Seconds(0.1f);
        Seconds(0.5f);
        // The lobby opens anew while the message about the stage is still due. It has to survive
        // this and wait for the main view.
        Master.SceneToUIFlow(View.main);
        Seconds(1);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "no message while another view opens");
        Until(() => PopupAlarm.IsAnyShown, "the message appears in the main view", step: 0.1f);
        // Lets the message close before the next case starts.
        Seconds(6);

        GoTo("Middle/World", "WorldStages/1");
        PopupAlarmManager.Instance.PushStage(33, 1);
        Seconds(1);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "no message over the page of a stage");
        // Goes back one step at a time, and only when no change is running, until the main view is
        // reached.
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();
        Seconds(0.2f);
        Assert.That(PopupAlarm.IsAnyShown, "the message appears in the main view");
        Seconds(2.5f);
        // Leaves the main view while the message is still visible, which must make it disappear.
        Ui.Click("Heroes");
        Until(() => UIViewManager.Instance.NowView() == View.hero && !UIViewManager.Instance.IsChangingView(),
            "the heroes");
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "the message covers nothing in another view");
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();

        GoTo("Middle/World");
        // The mails arrive and are opened while the player is elsewhere. The message has to be
        // judged by the count at the return, not by the count when it was noticed.
        UIDataManager.Instance.messageCount += 5;
        Seconds(1);
        UIDataManager.Instance.messageCount = 0; // The player has opened all mails.
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();
        Seconds(1);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "no message about mails that were opened");

        UIDataManager.Instance.messageCount += 5;
        PopupAlarmManager.Instance.Check();
        Until(() => PopupAlarm.IsAnyShown, "a message about new mails", step: 0.1f);
        Seconds(1);
        int taps = 0;
        // A click on the letter carrier must count as one tap, even if more than one element there
        // could react to it.
        Ui.ButtonTapped += _ => taps++;
        Ui.Click("PopupAlarm/Bobbin"); // The letter carrier.
        Until(() => Loop.Scenes.Get<MailList>() is { Object.ActiveInScene: true }, "the list of mails", step: 0.1f);
        Assert.That(taps, Is.EqualTo(1), "taps, each with its sound");
    }

    [Test]
    public void Balls_of_yarn_are_announced_only_while_the_player_has_them()
    {
        Enter("Spender");
        CloseDailyPopups();
        HearAll();
        GoTo("Middle/World");
        // The balls are gained and spent again before the return, so a message that became due in
        // between has lost its reason.
        Own(100);
        Seconds(1);
        Own(5);
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();
        Seconds(1);
        Assert.That(PopupAlarm.IsAnyShown, Is.False);
        // This time the player is already in the main view, and the message must come without
        // another visit.
        Own(100);
        Until(() => PopupAlarm.IsAnyShown, "a message about the balls", step: 0.1f);
        Assert.That(Toast, Is.EqualTo(Lang.Format("ALARM_TRADE_POSSIBLE_TITLE", 100)));

        // Changes the number of balls only. The other resources are passed back with the values
        // they have.
        static void Own(int balls)
        {
            var user = UserData.Instance;
            user.SetResources(user.Gold, user.Chip, balls, user.BallSuper);
        }
    }

    [Test]
    public void News_that_appear_only_once_per_account_are_announced_first()
    {
        Sleep(50);
        Enter("Crier");
        CloseDailyPopups();
        Seconds(8);
        GoTo("Middle/World");
        var stage = StageDataScript.GET(Fablemarch.Rules.SummonRanks.UnlockStage)!;
        // One past the last sub-stage means that the stage is finished, which is the condition for
        // the unlocked feature.
        UserData.Instance.SetStageNow(stage.ID, stage.SubStageCount + 1);
        PopupAlarmManager.Instance.PushStage(100, stage.ID);
        // Two other pieces of news wait as well, so the message seen below shows which one has
        // priority.
        PopupAlarmManager.Instance.PushMonthlyReward();
        for (; !IsInSquare; Seconds(0.2f))
            if (!UIViewManager.Instance.IsChangingView()) Master.GoBack();
        Until(() => PopupAlarm.IsAnyShown, "the message", step: 0.1f);
        Assert.That(Loop.Scenes.Get<PopupAlarm>()!.DescText.Text, Is.EqualTo(Lang.MSG("ALARM_DRUMROCK_OPENS")));
    }

    [Test]
    public void Menu_opens_for_a_moment_at_the_first_visit_without_a_message_and_stays_after_a_tap()
    {
        Enter("Curious");
        CloseDailyPopups();
        GoIn("Heroes");
        Until(() => PopupAlarm.IsAnyShown, "a message about new mails");
        Seconds(2.5f);
        // While a message is visible, the menu must not open by itself. The first visit without
        // one, after the next GoIn, is the one that opens it.
        Assert.That((PopupAlarm.IsAnyShown, Loop.Scenes.Find("ETCContents")!.Active), Is.EqualTo((true, false)));
        GoIn("Heroes");
        Until(() => Loop.Scenes.Find("ETCContents")!.Active, "the menu opens");
        Ui.Click("ETC");
        // Longer than the moment for which the menu opens by itself, so it is the tap that keeps
        // it open.
        Seconds(3);
        Assert.That((Loop.Scenes.Find("ETCContents")!.Active, Loop.Scenes.Find("newMarkNotice")!.ActiveInScene),
            Is.EqualTo((true, NotificationBadges.HasBadge("Notice"))));
        Master.GoBack();
        Seconds(0.2f);
        // This second step back must not open a popup, although the menu is nearly gone.
        Master.GoBack(); // The menu is still being rolled up.
        Seconds(0.8f);
        Assert.That((Loop.Scenes.Find("ETCContents")!.Active, PopupManager.Instance.IsAnyOpen),
            Is.EqualTo((false, false)), "the menu is closed");
    }

    [Test]
    public void New_item_is_visible_in_the_street_and_on_the_stage_page()
    {
        Enter("Armourer");
        CloseDailyPopups();
        Loop.View.HasWindow = true; // Without a window the pictures of the heroes aren't drawn.
        // The picture's number reappears in the name item_12, which is searched for in the street
        // below.
        var sword = ItemScript.GET_LIST().First(item => item.ImageID == 12);
        // All owned heroes get the sword, so it doesn't matter which of them stands first in the
        // street.
        foreach (var hero in HeroData.HEROES_LIST.Where(hero => hero.IsOwn)) hero.Item = sword;
        GoIn("Heroes");
        var street = Loop.Scenes.Get<LobbyStreetScene>()!.Street;
        Until(() => street.Place != null, "the heroes in the street");
        Assert.That(street.Place!.Part("hero1").FindBelow("item_12") != null);
    }

    [Test]
    public void Camera_of_the_street_is_at_its_place_when_the_player_returns_from_a_message()
    {
        Enter("Stroller");
        CloseDailyPopups();
        Loop.View.HasWindow = true; // Without a window the street isn't drawn.
        VisitAgain();
        var street = Loop.Scenes.Get<LobbyStreetScene>()!.Street;
        // The camera moves aside for a message. The test needs it away from its place before the
        // view changes.
        Until(() => FindCameraShift() > 2, "room for the message", step: 0.1f);
        UIViewManager.Instance.PushView(View.book);
        Seconds(0.8f);
        Master.GoBack();
        // Polls at each frame to catch the first one with a street. The camera must be at its
        // place right then and not glide there.
        Until(() => street.Place != null, "the street", step: FrameTime);
        Frame();
        Assert.That(FindCameraShift(), Is.LessThan(0.1f));

        // Gives 0 while there is no street, so waiting for a shift above 2 just goes on.
        float FindCameraShift() =>
            street.Place.OrNull()?.Part("Eye/Camera").Transform.LocalPosition.Length() ?? 0;
    }

    [Test]
    public void Each_return_to_the_lobby_shows_another_of_six_greetings()
    {
        Enter("Wanderer");
        CloseDailyPopups();
        HearAll(); // The letter carrier says no greeting while he brings a message.
        var words = Loop.Scenes.Get<LobbyStreetScene>()!.Words;
        HashSet<string> heard = [words.Text];
        // The greeting at the start and five more make six. The set drops repetitions, so a count
        // of 6 means that all were different.
        for (int returns = 0; returns < 5; returns++)
        {
            GoIn("Heroes");
            heard.Add(words.Text);
        }
        Assert.That(heard, Has.Count.EqualTo(6));
    }

    [Test]
    public void First_sync_level_announces_what_it_unlocks()
    {
        Enter("Friend");
        CloseDailyPopups();
        // Without experience there is no sync level, whatever the account started with.
        Grow(0);
        Seconds(1);
        Assert.That(TopPanel.Instance.Rate.Object.ActiveInScene, Is.False, "hidden until the first sync level");
        HearAll();
        // The first entry is the lowest experience that reaches a sync level.
        Grow(UserData.SYNC_EXP[0]);
        Seconds(1);
        // Other news may come first, one for each visit, so the test returns up to five times
        // until the expected title appears.
        for (int visits = 0; visits < 5 && Toast() != Lang.Format("ALARM_BOND_TITLE", 5); visits++)
        {
            Seconds(2.5f);
            VisitAgain();
        }
        Assert.That(Toast(), Is.EqualTo(Lang.Format("ALARM_BOND_TITLE", 5)));
        Assert.That(TopPanel.Instance.Rate.Object.ActiveInScene);
        Seconds(6.2f);
        Ui.Click("PopupAlarm/Okbutton"); // The popup has just closed.
        Until(() => UIViewManager.Instance.NowView() == View.research, "the research view");

        static void Grow(int exp)
        {
            UserData.Instance.Exp = exp;
            UserData.Instance.UpdateData();
        }
    }

    [Test]
    public void Better_item_names_its_hero_and_leads_to_the_item_view()
    {
        Enter("Smith");
        CloseDailyPopups();
        HearAll();
        var hero = LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: true)![0]!;
        // The same kind of item as the hero wears, but legendary, so it is an improvement for this
        // hero.
        var better = ItemScript.GET_LIST()
            .First(item => item.KindID == hero.Item!.KindID && item.Rank == UIDefine.RANK.LEGENDARY);
        // The item is added to the client's data before its popup opens, because both the popup
        // and the later message compare it with what the heroes wear.
        UserData.Instance.IncResouce(RewardPlace.Ball, new AddResourceData().AddItem(better.ID), "", recoedSave: false);
        PopupReward.OPEN(null, PopupReward.OpenKind.ball, PopupReward.OpenType.NormalOpen, "",
            PopupReward.ResourceType.item, better.ID, 1, null, null);
        Until(() => Ui.Reaches("Again/Ok"), "the reward is visible", step: 0.1f);
        Assert.That(Loop.Scenes.Find("About/Words")!.Get<Label>()!.Text,
            Does.StartWith(Lang.Format("WEAPON_BETTER_FOR", hero.GetName())));
        Ui.Click("Again/Ok");
        Until(() => PopupAlarm.IsAnyShown, "a message about the item", step: 0.1f);
        Seconds(1);
        Assert.That(Toast, Is.EqualTo(Lang.Format("ALARM_WEAPON_TITLE", hero.GetName())));
        Ui.Click("PopupAlarm/Okbutton");
        Until(() => UIViewManager.Instance.NowView() == View.item, "the item view", step: 0.1f);
    }

    [Test]
    public void Time_box_becomes_available_while_the_lobby_is_open()
    {
        Enter("Patient");
        // Half a second is added because 0.2 seconds pass before the check. Then 3661.3 are left,
        // shown as 3661, which is 1 hour, 1 minute and 1 second.
        UserData.Instance.SetTimeBoxTime((Loop.Clock.Utc - DateTime.UnixEpoch).TotalSeconds + 3661.5);
        Seconds(0.2f);
        Assert.That((Clock(), NotificationBadges.HasBadge("Package")),
            Is.EqualTo((UIDefine.TIME_STRING(3661, onlyDay: false), false)));
        // Two hours are 7200 seconds, more than the 3661 that were left, so the box is due.
        Sleep(2);
        Seconds(0.2f);
        Assert.That((Clock(), NotificationBadges.HasBadge("Package")), Is.EqualTo((Lang.MSG("DO_REWARD"), true)));

        static string Clock() => Loop.Current.Scenes.Find("PackageReaminTime")!.GetBelow<Label>(hiddenToo: true)!.Text;
    }

    void Enter(string name)
    {
        SignIn(() => new GuestLoginHandler().register(name));
        Master.SceneToUIFlow(View.main);
        Until(() => IsInSquare, "the main view", step: 0.1f);
    }

    /// <summary>Moves the clocks of game and server forward. Nothing runs meanwhile.</summary>
    void Sleep(double hours)
    {
        Loop.Clock.Utc += TimeSpan.FromHours(hours);
        Time.Reach(Loop.Clock.Utc);
    }

    /// <summary>
    /// Opens a view or popup by its button and returns to the main view. Buttons that are hidden,
    /// absent or inside the folded menu are skipped without a failure.
    /// </summary>
    void GoIn(string door)
    {
        if (Loop.Scenes.Find(door) is not { ActiveInScene: true } button
            || button.IsBelow(Loop.Scenes.Find("ETCContents")!))
        {
            return;
        }
        Ui.Click(door);
        SecondsOnline(0.8f);
        // ClosePopup is called only if the main view is still on top. It closes what the button
        // opened and tells whether there was anything, so the assertion fails only if neither a
        // view nor a popup came.
        Assert.That(UIViewManager.Instance.IsMain() && !PopupManager.Instance.ClosePopup(), Is.False,
            $"{door} opens nothing");
        // Some buttons open a view with something else open in front of it.
        for (int steps = 0; steps < 3 && !UIViewManager.Instance.IsMain(); steps++)
        {
            Master.GoBack();
            SecondsOnline(0.8f);
        }
        Until(() => IsInSquare, $"the main view after {door}", step: 0.1f);
    }

    /// <summary>
    /// Clicks the named buttons in turn. Each must be reachable and clicks must not be suppressed;
    /// the further 0.6 seconds let a movement end, so that the click doesn't miss.
    /// </summary>
    void GoTo(params string[] steps)
    {
        foreach (string step in steps)
        {
            Until(() => !IgnoreClicks.isOn && Ui.Reaches(step), step, step: 0.1f);
            Seconds(0.6f);
            Ui.Click(step);
        }
    }

    /// <summary>
    /// Plays the first stage from the main view and returns there. The optional action runs when
    /// the battle is loaded but its result hasn't been waited for.
    /// </summary>
    void Fight(Action? meanwhile = null)
    {
        GoTo("Middle/World", "WorldStages/1", "BattleButton");
        Until(() => Master.LoadedScene == GameMaster.SceneType.STAGE && Master.isLoadingComplete, "the battle",
            step: 0.1f);
        meanwhile?.Invoke();
        Until(() => IsResultShown, "the result", step: 0.5f);
        // The result may offer to equip found items first.
        for (int steps = 0; steps < 9 && Master.LoadedScene != GameMaster.SceneType.UIFLOW; steps++)
        {
            Seconds(1.5f);
            Ui.Press(Key.Back);
            Seconds(0.2f);
        }
        Until(() => UIViewManager.IsOpen && Master.isLoadingComplete, "the map", step: 0.1f);
        // A battle ends on the map it was started from, not in the main view.
        Assert.That(UIViewManager.Instance.NowView(), Is.EqualTo(View.world));
        Seconds(8); // Wait for popups about news.
        // One step from the page of the stage, one from the map.
        for (int steps = 0; steps < 3 && !UIViewManager.Instance.IsMain(); steps++)
        {
            Master.GoBack();
            Seconds(1);
        }
        Until(() => IsInSquare, "the main view", step: 0.1f);
    }

    /// <summary>
    /// Returns to the lobby's main screen until no more messages wait. It shows one during each visit.
    /// </summary>
    void HearAll()
    {
        Seconds(8);
        // Visits at least once, because isAny starts as true. After each visit, 2.5 seconds let
        // the message go, and the first visit without one ends the loop.
        for (bool isAny = true; isAny; Seconds(2.5f))
        {
            VisitAgain();
            Seconds(1.5f);
            isAny = PopupAlarm.IsAnyShown;
        }
    }

    /// <summary>
    /// The book view serves only as a place to go. What counts is the return, since it begins a new
    /// visit.
    /// </summary>
    void VisitAgain()
    {
        UIViewManager.Instance.PushView(View.book);
        Seconds(0.8f);
        Master.GoBack();
        Until(() => IsInSquare, "the main view", step: 0.1f);
        Seconds(0.5f);
    }

    /// <summary>
    /// Null if no message is there, so a comparison with a title fails instead of throwing.
    /// </summary>
    string? Toast() => Loop.Scenes.Get<PopupAlarm>()?.TitleText.DisplayedText;

    /// <summary>
    /// Counts the objects that have components, hidden ones included, after requests and messages
    /// have gone, since these come and go by chance.
    /// </summary>
    int Things()
    {
        // The object of an open request would be counted, too.
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all responses");
        Seconds(1);
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.1f);
        var all = new List<Component>();
        Loop.Scenes.Root.CollectBelow(all, hiddenToo: true);
        // An object with several components is in the list several times, so it is counted by its
        // Id.
        return all.DistinctBy(one => one.Object.Id).Count();
    }

    /// <summary>
    /// Adds up the handlers in static delegate fields: an event with three handlers counts as 3, a
    /// null field or one of another type as 0. A view that forgets to unsubscribe makes the sum
    /// grow with each round.
    /// </summary>
    static int Listeners() =>
        StaticFields.All.Sum(field => field.GetValue(null) is Delegate called ? called.GetInvocationList().Length : 0);
}
