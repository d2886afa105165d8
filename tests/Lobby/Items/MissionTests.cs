/*
 * Checks that daily missions pay out once, on the right day, and that the game and the server
 * agree on the result. Before each test, Register signs in an account with three unpaid missions
 * and a known purse, then opens the mission view, so each test starts at the list of errands. The
 * tests tap reward buttons or send requests directly, wait with Until for the reply and compare
 * Purse with sums worked out from the starting balances. Signing in again replaces the game's
 * data, which shows what the server has kept.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The daily missions on a real server.</summary>
public sealed class MissionTests : InventoryBed
{
    /// <summary>
    /// Reads the game's own data anew at each access, in the order gold, balls, super balls,
    /// experience. The expected tuples below rely on this order, since a tuple comparison goes by
    /// position and not by name.
    /// </summary>
    static (int Gold, int Yarn, int Golden, int Bond) Purse =>
        (UserData.Instance.Gold, UserData.Instance.Ball, UserData.Instance.BallSuper, UserData.Instance.Exp);

    [SetUp]
    public async Task Register()
    {
        await Begin();
        // The 130 balls pay for one trade of 100 and leave 30, so a second payment could not pass
        // unnoticed. Gold 100, super balls 0 and experience 3 are the bases of the sums in the
        // tests.
        ChangeAndSignIn(
            "'$.Today.Missions', json('[1,11,21]'), '$.Today.MissionsPaid', json('[0,0,0]'), '$.Records.d_w', 5, '$.Gold', 100, '$.Ball', 130, '$.BallSuper', 0, '$.Exp', 3");
        EnterMainView();
        Until(() => UserRecord.Instance.GetMission(0) != null, "the daily missions");
        Tap("Missions");
        Until(() => Lobby.NowView() == View.mission && !Lobby.IsChangingView(), "the mission view", step: 0.1f);
    }

    [Test]
    public void Each_daily_mission_is_paid_once_and_the_trade_takes_its_balls()
    {
        // Errand 0 is the trade and shows its price of 100 balls; errand 1 costs nothing, so its
        // price is hidden.
        Assert.That(
            (Loop.Scenes.Find("Errand0/RewardButton/Price/Count")!.Get<Label>()!.Text,
                Loop.Scenes.Find("Errand1/RewardButton/Price")!.Active), Is.EqualTo(("100", false)),
                "the price of a trade is shown");
        Assert.That(new[] { 0, 1 }.Select(i => Loop.Scenes.Find($"Errand{i}/RewardButton")!.Get<Image>()!.Sprite),
            Is.EqualTo(new[] { "button/plain", "button/primary" }.Select(Resources.Load<Sprite>)),
            "the button of a trade isn't highlighted");
        Tap("Errand0/RewardButton");
        Until(() => UserRecord.Instance.IsCompletedMission(0), "the super ball");
        // The trade takes 130 - 100 = 30 balls and gives one super ball; experience goes from 3 to
        // 4, and gold stays.
        Assert.That(Purse, Is.EqualTo((100, 30, 1, 4)));
        Tap("Errand1/RewardButton");
        Until(() => UserRecord.Instance.IsCompletedMission(1), "the gold");
        // The second mission adds 2000 gold to the 100 and one more experience, and touches
        // neither kind of ball.
        Assert.That(Purse, Is.EqualTo((2100, 30, 1, 5)));
        Assert.That(
            RecordManager.Instance.History.Where(one => one.place == RewardPlace.Mission)
                .Select(one => Record.GET_PLACE_DESC(one.place, one.data)),
                Is.EquivalentTo(
                    new[] { 0, 1 }.Select(i =>
                        Lang.Format("PlaceDescMission", UserRecord.Instance.GetMission(i)!.GetTitle()))));
        Assert.That(
            (Loop.Scenes.Find("Errand1/CompleteButton")!.Active, Loop.Scenes.Find("Errand2/RewardButton")!.Active,
                Loop.Scenes.Find("Errand3")!.Active), Is.EqualTo((true, false, false)));

        // Mission 1 is already paid, mission 2 offers no reward button, and for index 3 there is
        // no errand on the board. The wait ends with any reply; that nothing was paid shows only
        // in the purse after the next sign-in.
        foreach (int mission in (int[])[1, 2, 3])
        {
            Seconds(1.1f);
            ErrorCode? error = null;
            MissionReward.Request(mission, reply => error = reply.E);
            Until(() => error != null, "the request is refused");
        }
        DiscardDataAndSignIn();
        Assert.That(Purse, Is.EqualTo((2100, 30, 1, 5)));
    }

    [Test]
    public void Board_shows_what_still_brings_rewards_after_all_goals_are_reached()
    {
        foreach (var hero in HeroData.HEROES_LIST)
        {
            hero.Purchase();
            (hero.Rank, hero.Tech) = (10, 10);
        }
        UserRecord.Instance.UpdateMission(1, 11, 21, 0, 0, 0, 0, 0); // As after any reply that contains the missions.
        Assert.That(Goals(), Is.EqualTo((string[])["This week’s errands x\u00A06", "Today’s errands x\u00A03"]));
        Tap("Errand0/RewardButton");
        Until(() => UserRecord.Instance.IsCompletedMission(0), "the super ball");
        // The super ball from the trade adds a line of its own at the top, and today's errands
        // fall from 3 to 2.
        Assert.That(Goals(),
            Is.EqualTo((string[])["Golden yarn x\u00A01", "This week’s errands x\u00A06", "Today’s errands x\u00A02"]));

        // Looks at four lines at most and leaves out hidden ones, so the expected arrays hold just
        // the visible texts from top to bottom.
        string[] Goals() => [.. Enumerable.Range(0, 4).Select(line => Loop.Scenes.Find($"GoalStatus{line}")!)
            .Where(goal => goal.ActiveInScene).Select(goal => goal.Part<Label>("Desc").Text)];
    }

    [TestCase(true)]
    [TestCase(false)]
    public void Mission_of_yesterday_is_not_paid_today(bool isWanted)
    {
        // One minute past the next midnight, while the view still shows the missions of the day
        // before. With or without a click, the game must return to the main view and leave the
        // gold at 100.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddMinutes(1);
        if (isWanted) Ui.Click("Errand1/RewardButton");
        Until(() => Lobby.IsMain() && !Lobby.IsChangingView(), "the main view opens", step: 0.1f);
        Assert.That((Purse.Gold, UserRecord.Instance.IsCompletedMission(1)), Is.EqualTo((100, false)));
    }

    [Test]
    public async Task Reward_taken_before_midnight_is_paid_when_the_line_works_again()
    {
        await using var line = new FakeServer { ForwardTo = Server.Address, AbortsRequests = true };
        var midnight = Loop.Clock.Utc.Date.AddDays(1);
        // The click comes ten seconds before midnight and the line stays broken for twenty, so the
        // request can only get through on the next day.
        Loop.Clock.Utc = midnight.AddSeconds(-10);
        Ui.Click("Errand1/RewardButton");
        Seconds(20);
        Time.Reach(Loop.Clock.Utc);
        line.AbortsRequests = false;
        Until(() => Lobby.IsMain() && UserData.Instance.ValidStandardTime(), "the new day", step: 0.1f);
        // The reward of 2000 gold arrives, yet mission 1 counts as open, because the list now
        // belongs to the new day.
        Assert.That((Loop.Clock.Utc > midnight, Purse.Gold, UserRecord.Instance.IsCompletedMission(1)),
            Is.EqualTo((true, 2100, false)));
        CheckAccount();
    }
}
