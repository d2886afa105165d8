/*
 * Plays the ball shop through taps, the back key and shifted clocks, and compares what the game
 * shows with the account on the server. A test calls Begin, often sets the account with
 * ChangeAndSignIn, and opens the shop with Enter. Choose selects a basket, Unroll runs a series
 * past its new heroes, and Finish closes the rewards and the summary, so that another basket can
 * be chosen. Unroll leaves the number of new heroes in a field, which is valid until the next
 * series.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The shop for balls, by clicks. After each step game and server know the same.</summary>
public sealed class RelayStationTests : InventoryBed
{
    static UserData User => UserData.Instance;

    /// <summary>
    /// Works only while the view exists, so Enter or PushView has to come first. The exclamation
    /// marks check nothing at run time; without the view the next access throws.
    /// </summary>
    static RelayStationView Room => Lobby.GetUIView(View.relayStation)!.Object.Get<RelayStationView>()!;

    int met; // Number of new heroes at whom the last series has waited.

    /// <summary>
    /// Asks for visibility, not for existence: the panel stays a member of the view before, during
    /// and after a series.
    /// </summary>
    static bool IsReceiptThere => Room.RewardHistory.Object.ActiveInScene;

    /// <summary>
    /// The player begins with 3 super balls and 20 normal ones. The steps share one account, so
    /// each expected number depends on those before: 20 - 5 = 15, and the last series takes these
    /// 15.
    /// </summary>
    [Test]
    public async Task Balls_time_box_and_hero_of_the_day_can_be_used_one_after_another()
    {
        await Begin();
        Enter();
        Choose("SuperBall");
        Tap("Till/AutoButton");
        // Counted before the series, since afterwards new heroes can't be told from old ones. The
        // increase has to equal the number of pauses that Unroll has met.
        int known = HeroData.HEROES_LIST.Count(hero => hero.IsOwn);
        Unroll(balls: 3);
        Assert.That((User.BallSuper, met), Is.EqualTo((0, HeroData.HEROES_LIST.Count(hero => hero.IsOwn) - known)));
        Assert.That(met, Is.Positive, "this series brings a hero");

        Choose("NormalBall");
        // The selection starts at 1, so four taps make 5.
        for (int i = 0; i < 4; i++) Tap("Till/PlusButton");
        Unroll(balls: 5);
        Assert.That(User.Ball, Is.EqualTo(15));

        Choose("NormalBall");
        Tap("Till/AutoButton");
        Unroll(balls: 15);
        Tap("SnackBox/Box");
        Tap("RewardNormalButton");
        AwaitOffer();
        GameMaster.Instance.GoBack();
        Seconds(1);
        CheckAccount();
        // The first check compares the running game with the server. Signing in without local data
        // and checking again shows that the same state can also be loaded afresh.
        DiscardDataAndSignIn();
        CheckAccount();

        ChangeAndSignIn("'$.BallSuper', 9");
        Enter();
        // Kept because the checks after the purchase and after the new sign-in need the same hero.
        // He costs all 9 super balls that were just set.
        int guest = UIDataManager.Instance.TodayHeroID;
        Tap("TodayHero");
        Tap("TodayHeroBuyButton");
        Until(() => HeroData.GET(guest)!.IsOwn && Ui.Reaches("Again/Ok"), "the new hero is shown", step: 0.1f);
        Tap("Again/Ok");
        CheckAccount();
        DiscardDataAndSignIn();
        Assert.That((User.BallSuper, HeroData.GET(guest)!.IsOwn), Is.EqualTo((0, true)));
        CheckAccount();
    }

    [Test]
    public async Task Selected_number_of_balls_ends_at_99_and_a_thousand_at_once_needs_a_thousand()
    {
        await Begin();
        ChangeAndSignIn("'$.Ball', 999");
        Enter();
        Choose("NormalBall");
        // The button is held by raw pointer events, because a tap would add only one ball. Twelve
        // seconds are enough for the repetition to reach the limit of 99.
        var plus = Loop.Scenes.Find("Till/PlusButton")!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(plus);
        Seconds(12);
        Ui.Pointer.Up(plus);
        Assert.That(Room.AutoText.Text, Is.EqualTo("99"));
        double begun = Loop.Clock.Now;
        Unroll(balls: 99);
        Assert.That(Loop.Clock.Now - begun, Is.LessThan(60), "seconds for the whole series");
        // Sets the balls again, as the series has used 99 of them. With 999 the player is just one
        // short of what “Skip” needs.
        ChangeAndSignIn("'$.Ball', 999");
        Enter();
        Choose("NormalBall");
        // The auto button goes round: the first tap selects many balls, the second “Skip”, and the
        // third, after the refusal, leads back to 1.
        Tap("Till/AutoButton");
        Tap("Till/AutoButton");
        Tap("Till/OpenButton");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text,
            Is.EqualTo("“Skip” unrolls 1,000 balls at once. You have 999."));
        Tap("Answers/Ok");
        Tap("Till/AutoButton");
        Assert.That((Room.AutoText.Text, User.Ball, Room.OpenButton.Usable), Is.EqualTo(("1", 999, true)));

        // With no balls of either kind nothing is chosen on entering, so the four buttons are off.
        // Choosing a basket turns them on, even at zero balls.
        ChangeAndSignIn("'$.Ball', 0, '$.BallSuper', 0");
        Enter();
        Button[] buttons = [Room.MinusButton, Room.PlusButton, Room.AutoButton, Room.OpenButton];
        Assert.That(buttons.Select(button => button.Usable), Is.All.False, "no ball is chosen");
        Choose("NormalBall");
        Assert.That(buttons.Select(button => button.Usable), Is.All.True);
    }

    [Test]
    public async Task Tap_stops_a_series_after_the_current_ball()
    {
        await Begin();
        Enter();
        Choose("NormalBall");
        Tap("Till/AutoButton");
        Tap("Till/OpenButton");
        // The player has 20 balls, so 18 means that the second one is paid. Going back now must
        // prevent the third, which would show as 17 within the five seconds.
        Until(() => User.Ball == 18, "the second ball", step: 0.1f);
        GameMaster.Instance.GoBack();
        Seconds(5);
        Assert.That((User.Ball, PopupReward.IsOn()), Is.EqualTo((18, true)));
        Finish(balls: 2);
    }

    [Test]
    public async Task Thousands_of_balls_open_at_once_while_there_are_enough()
    {
        await Begin();
        ChangeAndSignIn("'$.Ball', 2500");
        Enter();
        Choose("NormalBall");
        Tap("Till/AutoButton");
        Tap("Till/AutoButton");
        Tap("Till/OpenButton");
        Tap("Answers/Yes");
        // Runs twice: 2500 - 1000 = 1500 is enough for another thousand, so the series goes on;
        // 500 isn't, so it ends. The summary then counts 2,000. Finish isn't used here, as it
        // expects a number without a thousands separator.
        for (int left = 1500; left >= 500; left -= 1000)
        {
            AwaitOffer();
            Assert.That(User.Ball, Is.EqualTo(left));
            // Opening more isn't offered when the player hasn't enough balls.
            Ui.Click(left < 1000 ? "Again/Ok" : "More/ReOpen");
        }
        Until(() => IsReceiptThere, "the summary of the opened balls", step: 0.1f);
        Assert.That((Room.RewardHistory.OpenCount.Text, User.Ball, UserRecord.Instance.BallOpen),
            Is.EqualTo(("-2,000", 500, 2000)));
        // The number of records must survive the sign-in unchanged; a lost or doubled entry would
        // alter it.
        int told = RecordManager.Instance.History.Count;
        CheckAccount();
        DiscardDataAndSignIn();
        Assert.That(RecordManager.Instance.History, Has.Count.EqualTo(told));
        CheckAccount();
    }

    [Test]
    public async Task Ball_view_is_usable_again_after_leaving_or_a_refusal()
    {
        await Begin();
        Enter();
        Choose("NormalBall");
        // Leaves the shop at once, while the request is under way. The ball still counts, 20 - 1 =
        // 19, but its reward mustn't pop up over the main view.
        Ui.Click("Till/OpenButton");
        Lobby.GoMain();
        Until(() => User.Ball == 19, "the ball is opened", step: 0.1f);
        Seconds(5);
        Assert.That((PopupReward.IsOn(), Lobby.IsMain()), Is.EqualTo((false, true)));
        CheckAccount();

        Lobby.PushView(View.relayStation);
        Seconds(1);
        Choose("SuperBall");
        User.UpdateBalls(User.Ball, 5); // As if another device had used the balls first.
        ChangeAndSignIn("'$.BallSuper', 0");
        // The sign-in has loaded the server's zero, so 5 is written into the game once more. Only
        // with this difference does the shop send a request that the server refuses.
        User.UpdateBalls(User.Ball, 5);
        Tap("Till/OpenButton");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup with the reason", step: 0.1f);
        Tap("Answers/Ok");
        Seconds(1);
        Choose("NormalBall");
        Tap("Till/OpenButton");
        AwaitOffer();
        // One less than the 19 from before: the refused super ball has cost no normal one.
        Assert.That(User.Ball, Is.EqualTo(18));
        Ui.Press(Key.Back);
        Seconds(1);
        AwaitOffer(); // The reward that arrived after the player had left the view.
        Ui.Press(Key.Back);
        Seconds(0.1f);
        Ui.Click("NormalBall/Basket"); // The rewards are still disappearing.
        Assert.That(Room.OpenButton.Usable, "the next ball is chosen");
    }

    [Test]
    public async Task Series_that_the_server_refuses_to_continue_ends_with_a_summary_and_can_be_started_again()
    {
        await Begin();
        await using var server = new FakeServer { ForwardTo = Server.Address };
        Enter();
        Choose("NormalBall");
        Tap("Till/AutoButton");
        Tap("Till/OpenButton");
        Until(() => User.Ball == 18, "the second ball", step: 0.1f);
        // Answers only the opening of balls with an error. For other paths null lets the request
        // go on to the real server, so the rest of the game keeps working.
        server.CreateReply = (path, _) =>
            path.EndsWith("/BallOpen", StringComparison.Ordinal) ? """{"E":"12"}""" : null;
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal", step: 0.1f);
        // Has to happen before the next series, which would otherwise be refused as well. The
        // third ball was never opened, so the summary counts two.
        server.CreateReply = (_, _) => null;
        Tap("Answers/Ok");
        Assert.That((IsReceiptThere, Room.RewardHistory.OpenCount.Text, PopupReward.IsOn()),
            Is.EqualTo((true, "-2", false)));
        Ui.Press(Key.Back);
        Ui.Click("NormalBall/Basket"); // The summary is still disappearing.
        // One tap raises the selection from 1 to 2, and 18 - 2 = 16. The eight seconds afterwards
        // would reveal a third ball.
        Ui.Click("Till/PlusButton");
        Ui.Click("Till/OpenButton");
        WaitForReplies();
        Until(() => User.Ball == 16, "the second ball", step: 0.1f);
        SecondsOnline(8);
        Assert.That(User.Ball, Is.EqualTo(16), "the series ends after two balls");
        Finish(balls: 2);
    }

    [Test]
    public async Task Hero_bought_with_a_skin_is_followed_by_a_message_about_the_skin()
    {
        await Begin();
        ChangeAndSignIn("'$.BallSuper', 99");
        Enter();
        int guest = UIDataManager.Instance.TodayHeroID;
        Tap("TodayHero");
        Tap("ToBook");
        Until(() => UIViewManager.Instance.NowView() == View.book && !UIViewManager.Instance.IsChangingView(),
            "the book", step: 0.1f);
        Assert.That(Loop.Scenes.Get<BookHeroCommentPanel>(), Is.Null, "the page with the records is open");
        GameMaster.Instance.GoBack();
        Until(() => Ui.Reaches("TodayHeroBuyButton"), "the panel is open again", step: 0.1f);
        var costume = SkinScript.GET_LIST_FROM_HERO(guest).First(skin => skin.SpecialDrop == 0);
        // Fetched once and used again after the panel was closed and reopened, so the test relies
        // on the same object serving both visits.
        var offer = Loop.Scenes.Get<TodayHeroDetailPanel>()!;
        string price = offer.TodayHeroAllPrice.DisplayedText;
        Ui.Click(offer.TodayHeroSkinListConetnt.Object.Children[1]);
        Assert.That((offer.TodayHeroAllPrice.DisplayedText != price, offer.Hero.Figure),
            Is.EqualTo((true, costume.GetFace())));
        Ui.Click(offer.TodayHeroSkinListConetnt.Object.Children[1]);
        Assert.That((offer.TodayHeroAllPrice.DisplayedText, offer.Hero.Figure),
            Is.EqualTo((price, HeroData.GET(guest)!.UNIT_SCRIPT.template)), "the skin is off again");
        // Third click on the same entry: on, off, on. The panel has to be closed with the skin
        // selected, or the next check of the price couldn't show that the choice is forgotten.
        Ui.Click(offer.TodayHeroSkinListConetnt.Object.Children[1]);
        Tap("Close");
        Until(() => Ui.Reaches("TodayHero"), "the panel is closed", step: 0.1f);
        Tap("TodayHero");
        Assert.That(offer.TodayHeroAllPrice.DisplayedText, Is.EqualTo(price),
            "the panel forgets the choice of the last visit");
        Ui.Click(offer.TodayHeroSkinListConetnt.Object.Children[1]);
        Tap("TodayHeroBuyButton");
        Until(() => HeroData.GET(guest)!.IsOwn && Ui.Reaches("Again/Ok"), "the new hero is shown", step: 0.1f);
        Tap("Again/Ok");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup about the skin", step: 0.1f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Does.Contain(costume.Name));
    }

    [Test]
    public async Task Hero_of_the_day_changes_at_midnight_without_a_purchase()
    {
        await Begin();
        ChangeAndSignIn("'$.BallSuper', 9");
        Enter();
        int guest = UIDataManager.Instance.TodayHeroID;
        Tap("TodayHero");
        // One minute past the next midnight in UTC: from 15:00 the clock jumps to 00:01 of the
        // following day. The server's time follows in the next line, so both agree on the new day
        // while the panel still offers the old hero.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(1);
        Time.Reach(Loop.Clock.Utc);
        Tap("TodayHeroBuyButton");
        Until(() => Lobby.IsMain() && UserData.Instance.ValidStandardTime(), "the new day", step: 0.1f);
        Assert.That((User.BallSuper, HeroData.GET(guest)!.IsOwn), Is.EqualTo((9, false)));

        CloseDailyPopups();
        Lobby.PushView(View.relayStation);
        Seconds(2);
        // Read again, because the offer has changed with the day. The purchase that failed before
        // must now work and cost the 9 balls.
        guest = UIDataManager.Instance.TodayHeroID;
        Tap("TodayHero");
        Tap("TodayHeroBuyButton");
        Until(() => HeroData.GET(guest)!.IsOwn, "the hero is owned", step: 0.1f);
        Until(() =>
            ChattingPopupManager.Instance.AllChatDataList.Exists(line =>
                line is { IsOwn: true, kind: ChattingPopupManager.Kind.Looting }),
            "the message is visible", step: 0.1f);
        Assert.That(User.BallSuper, Is.Zero);
        CheckAccount();
    }

    [Test]
    public async Task Hero_of_the_day_leaves_at_the_server_midnight_even_if_the_device_clock_is_wrong()
    {
        await Begin();
        // Only the server's time moves on; the device stays three days behind. A countdown
        // reckoned with the device clock would be three days too long and differ from the text
        // expected below.
        Time.Reach(Loop.Clock.Utc.AddDays(3));
        DiscardDataAndSignIn();
        Enter();
        string soon = UIDefine.COUNTDOWN_STRING(
            (UserData.Instance.StandardTime - Time.GetUtcNow().UtcDateTime).TotalSeconds, addText: true,
            onlyDay: false);
        Assert.That(Loop.Scenes.Get<RelayStationTodayHero>()!.TodayCountdown.Text, Is.EqualTo(soon));
    }

    [Test]
    public async Task Time_box_becomes_available_in_an_open_panel_and_an_expired_pass_ends_there()
    {
        await Begin();
        Enter();
        Tap("SnackBox/Box");
        Tap("RewardNormalButton");
        AwaitOffer();
        GameMaster.Instance.GoBack();
        Seconds(1);
        CheckAccount();
        Tap("SnackBox/Box");
        Ui.Pointer.Down(new(20, 300)); // Next to the popup.
        Ui.Pointer.Up(new(20, 300));
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PackageTimeBox>(), Is.Null);
        Tap("SnackBox/Box");
        // The button is taken from the open panel and kept, so the check after eight hours shows
        // that the panel updates itself without being reopened.
        var button = Loop.Scenes.Get<PackageTimeBox>()!.RewardNormalButton;
        Assert.That(button.Usable, Is.False);
        Loop.Clock.Utc = Loop.Clock.Utc.AddHours(8);
        Seconds(0.2f);
        Assert.That(button.Usable);

        var box = Loop.Scenes.Get<PackageTimeBox>()!;
        // The pass ends in one minute and the clock then moves by two, so the same open panel has
        // to change from the one offer to the other.
        User.SuperPassTime = Loop.Clock.Utc.AddMinutes(1);
        Seconds(0.2f);
        Assert.That(box.SuperpassPanel.Active);
        Loop.Clock.Utc = Loop.Clock.Utc.AddMinutes(2);
        Seconds(0.2f);
        Assert.That((box.SuperpassPanel.Active, box.NormalPanel.Active), Is.EqualTo((false, true)));
    }

    void Enter()
    {
        EnterMainView();
        Lobby.PushView(View.relayStation);
        WaitForView(View.relayStation);
        Seconds(1);
    }

    void Choose(string basket) => Tap($"{basket}/Basket");

    /// <summary>
    /// Opens the number of balls that is already selected; the argument is only what the test
    /// expects and selects nothing. Each new hero halts the series until it is told to go on.
    /// </summary>
    void Unroll(int balls)
    {
        met = 0;
        Tap("Till/OpenButton");
        while (Room.RewardHistory.addCount < balls)
        {
            Until(() => Room.RewardHistory.addCount == balls || Ui.Reaches("Again/Along"), $"{balls} balls",
                step: 0.1f);
            // Without these buttons the wait has ended because all balls are counted, so the loop
            // condition ends the loop.
            if (!Ui.Reaches("Again/Along")) continue;
            met++;
            Tap("More/ReOpen");
            // Gives the old buttons time to go. If they were still reachable, the next round would
            // count the same hero twice.
            Seconds(1);
        }
        AwaitOffer();
        // The loop can end before the buttons of the last ball appear, so a hero in that ball is
        // counted here.
        if (Ui.Reaches("Again/Along")) met++;
        Finish(balls);
    }

    /// <summary>
    /// Needs a series that has ended or been stopped. It goes back step by step, from the rewards
    /// through the summary to the baskets, and checks the account on the way.
    /// </summary>
    void Finish(int balls)
    {
        AwaitOffer();
        Ui.Press(Key.Back);
        Until(() => !PopupReward.IsOn() || IsReceiptThere, "the end of the rewards", step: 0.1f);
        Assert.That(Ui.Reaches("Right/Goggles"), Is.False, "the summary can't appear behind another panel");
        Until(() => IsReceiptThere, "the summary of the opened balls", step: 0.1f);
        Assert.That(Room.RewardHistory.OpenCount.Text, Is.EqualTo($"-{balls}"));
        CheckAccount();
        Seconds(1);
        Tap("HistoryAllPanel/HeroCount");
        Assert.That(Room.RewardHistory.EtcMarker.Active, "a touch in the middle of a row selects it");
        Ui.Click("Buttons/Button");
        Seconds(0.3f);
        // Not every selected row opens a list. Back is pressed only if there is one, as it would
        // otherwise close the summary itself.
        bool hasList = Room.RewardHistory.HistoryDetailPanel.Active;
        if (hasList) Ui.Press(Key.Back);
        Assert.That((IsReceiptThere, Room.RewardHistory.HistoryDetailPanel.Active, Room.RewardHistory.Button.Usable),
            Is.EqualTo((true, false, hasList)), "one step back, where the button is bright if it opens a list");
        Seconds(0.3f);
        Ui.Press(Key.Back);
        Until(() => !IsReceiptThere, "the balls are selectable again", 10, step: 0.1f);
        Assert.That(PopupReward.IsOn(), Is.False, "no hero is shown twice");
    }

    /// <summary>
    /// Rewards end with one of two sets of buttons, depending on what was opened. Either of them
    /// shows that the animation is over.
    /// </summary>
    void AwaitOffer() =>
        Until(() => Ui.Reaches("More/Leave") || Ui.Reaches("Again/Ok"), "the buttons under the rewards", step: 0.1f);
}
