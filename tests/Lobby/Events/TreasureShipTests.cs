/*
 * Tests the treasure ship, an event page where balls buy draws from a limited set of prizes. Board
 * starts a server, gives a guest enough balls and opens the page; Left reads the remaining prizes
 * from the screen and Pull makes one draw. The tests empty a whole ship, put a server in between
 * that refuses chosen requests, and let a trade expire by moving the clock.
 */
using System.Text.RegularExpressions;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

public sealed class TreasureShipTests : LongTermBed
{
    const int Pieces = 80; // More than any treasure ship holds.

    /// <summary>
    /// The account exists only after the first login, so the balls are added then, and a second
    /// login brings them to the client.
    /// </summary>
    [SetUp]
    public async Task Board()
    {
        await StartServer(AccountBed.Accounts);
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        Change(account => account.Ball = TreasureShipPrices.BallsPerDraw * Pieces);
        DiscardDataAndSignIn();
        EventExhibit.OpenPopups();
        JoeTreasureShip.Open(null);
        Until(() => Left() > 0, "the treasure ship");
    }

    /// <summary>
    /// Changes the stored account and returns it; with an empty action it just reads it.
    /// </summary>
    static Account Change(Action<Account> change) => AccountBed.Change("aladdin", change);

    static string Text(string path) => Loop.Current.Scenes.Find(path)!.Get<Label>()!.DisplayedText;

    /// <summary>
    /// A text without digits gives 0, so an empty counter and an empty ship look the same here.
    /// </summary>
    static int Left() =>
        Regex.Match(Text("DrawCountText"), @"\d+") is { Success: true } now ? Cell.ToInt(now.Value) : 0;

    void Pull()
    {
        // While clicks are ignored, the click would be lost and no draw would follow.
        Until(() => !IgnoreClicks.isOn, "the next draw is possible");
        Ui.Click("Middle/Draw");
    }

    [Test]
    public void Treasure_ship_can_be_emptied_and_a_new_one_follows()
    {
        int all = Left(), place = UserRecord.Instance.JoeTreasureShipPos;
        for (int left = all; left > 0; left--)
        {
            Pull();
            Until(PopupReward.IsOn, "a reward");
            PopupReward.ClosePopup();
            // With 30 prizes, the first draw leaves 29 and the balls for 80 - 30 + 29 = 79 draws.
            // The last draw isn't checked, because the next ship can already have replaced the
            // count.
            if (left > 1)
                Assert.That((Left(), UserData.Instance.Ball),
                    Is.EqualTo((left - 1, TreasureShipPrices.BallsPerDraw * (Pieces - all + left - 1))));
        }
        Until(() => Left() > 0, "the next ship");
        // Changes nothing; it fetches the server's balances for comparison with the client's.
        var known = Change(_ => { });
        UserData.Instance.GetModCount(107, out int pride);
        Assert.That(
            (UserData.Instance.Ball, UserData.Instance.Gold, UserData.Instance.Chip, pride,
                UserRecord.Instance.JoeTreasureShipPos),
                Is.EqualTo((known.Ball, known.Gold, known.Chip, known.Mods[107], place + 1)));
        // Each draw has earned one point, so the points equal the number of prizes on the first
        // ship.
        Assert.That(Text("JoePointText"), Is.EqualTo($"{all}/{TreasureShipPrices.Points}"));
        Pull();
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("JOE_TREASURE_SHIP_DRAW_REFRESH")),
            "the player sees the new ship before the next draw");
    }

    [Test]
    public async Task Number_of_prizes_is_only_shown_when_it_is_known_and_asked_for_again()
    {
        // The page opened by the setup already knows its prizes, so it is removed and opened again
        // behind the refusing server.
        Loop.Scenes.Get<JoeTreasureShip>()!.Object.DestroyNow();
        await using var server = new FakeServer { ForwardTo = Server.Address };
        // The reply function reads this variable at each request, so assigning another path later
        // changes what is refused. A null reply passes the request on to the real server.
        string refused = "/TreasureShipDrawList";
        server.CreateReply = (path, _) => path.EndsWith(refused, StringComparison.Ordinal) ? """{"E":"1"}""" : null;
        JoeTreasureShip.Open(null);
        Close("the warning about the missing list");
        Assert.That(Text("DrawCountText"), Is.Empty);
        // A draw is possible although the number of prizes is unknown.
        Pull();
        Until(PopupReward.IsOn, "a reward");
        PopupReward.ClosePopup();
        Seconds(1);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "nobody knows whether the prizes have changed");
        refused = "/TreasureShipMain";
        // After more than a minute the page asks again, so the next refusal shows up without a
        // click.
        Wait(TimeSpan.FromMinutes(1.1));
        Close("the warning about the missing offers");
        // No request ends in this path, so from now on all of them reach the real server.
        refused = "/nothing";
        Wait(TimeSpan.FromMinutes(1.1));
        Until(() => Left() > 0, "the prizes");
        Seconds(1);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "the prizes haven't changed");

        void Close(string what)
        {
            Until(() => Loop.Scenes.Get<PopupMessage>() != null, what, step: 0.1f);
            // The warning must be another one than the message about a new ship, which would be
            // wrong here.
            Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text,
                Is.Not.EqualTo(Lang.MSG("JOE_TREASURE_SHIP_DRAW_REFRESH")));
            Tap("Answers/Ok");
            Seconds(0.5f);
        }

        void Wait(TimeSpan time)
        {
            // Both are needed: the clock gives the new time, and Reach brings the game's own time
            // up to it.
            Loop.Clock.Utc += time;
            Time.Reach(Loop.Clock.Utc);
        }
    }

    [Test]
    public void Trade_panel_closes_when_its_trade_expires()
    {
        var ship = Loop.Scenes.Get<JoeTreasureShip>()!;
        Until(() => ship.RewardTradeNameText.Text != "", "a trade");
        Until(() => Ui.Reaches("Deal/RewardTradeMod"), "the mod of the trade can be touched");
        Ui.Click(ship, "OnClickTradeInfo");
        // Kept in order to notice when another trade has taken its place.
        string before = ship.RewardTradeNameText.Text;
        Loop.Clock.Utc += TimeSpan.FromDays(8);
        Time.Reach(Loop.Clock.Utc);
        Until(() => ship.RewardTradeNameText.Text != before, "another trade");
        Seconds(0.5f);
        Assert.That(ship.CenterBoard.Object.Active, Is.False);
        // Collects all message boxes, since the one about the trade needn't be the only one.
        var boxes = new List<PopupMessage>();
        Loop.Scenes.Root.CollectBelow(boxes);
        Assert.That(boxes.Select(box => box.Desc!.Text), Does.Contain(Lang.MSG("JOE_TREASURE_SHIP_TRADE_REFRESH")));
    }
}
