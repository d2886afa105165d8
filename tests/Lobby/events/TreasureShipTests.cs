/*
 * Plays the treasure ship event with a player whose account lies on a server. Board gives him
 * balls and opens the ship; the tests then pull a net empty or let a deal run out, and compare
 * what the screen shows with the player's data and the server's account. Nets and deals arrive
 * some time after they are asked for, so each step first waits for them.
 */
using System.Text.RegularExpressions;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

public sealed class TreasureShipTests : LivedBed
{
    const int Pieces = 80; // More than in any net.

    [SetUp]
    public async Task Board()
    {
        await ServeFrom(KeptBed.Accounts);
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        Change(account => account.Ball = TreasureShipPrices.Pull * Pieces);
        // The balls were changed in the server's account, so he signs in again to see them.
        SignInAnew();
        EventExhibit.OpenPopups();
        JoeTreasureShip.Open(null);
        Until(() => Left() > 0, "the net");
    }

    /// <summary>
    /// Answers with the account, so a change that does nothing serves to read it.
    /// </summary>
    static Account Change(Action<Account> change) => KeptBed.Change("aladdin", change);

    static string Text(string path) => Loop.Current.Scenes.Find(path)!.Get<Label>()!.Shows;

    /// <summary>
    /// Takes the first run of digits. Text without any gives 0, which the waits read as no net yet.
    /// </summary>
    static int Left() => Regex.Match(Text("DrawCountText"), @"\d+") is { Success: true } now ? Cell.ToInt(now.Value) : 0;

    [Test]
    public void A_whole_net_is_pulled_empty_and_a_new_one_comes()
    {
        int all = Left(), place = UserRecord.Instance.JoeTreasureShipPos;
        for (int left = all; left > 0; left--)
        {
            Loop.Scenes.Get<JoeTreasureShip>()!.OnClickDraw();
            Until(PopupReward.IsOn, "a prize");
            PopupReward.ClosePopup();
            // Balls must match the pulls made: with a net of 30, the first pull leaves 80 - 30 +
            // 30 - 1 = 79 prices. The last pull is left out, because a new net then replaces the
            // count.
            if (left > 1) Assert.That((Left(), UserData.Instance.Ball), Is.EqualTo((left - 1, TreasureShipPrices.Pull * (Pieces - all + left - 1))));
        }
        Until(() => Left() > 0, "the next net");
        var known = Change(_ => { });
        UserData.Instance.GetModCount(107, out int pride);
        Assert.That((UserData.Instance.Ball, UserData.Instance.Gold, UserData.Instance.Chip, pride, UserRecord.Instance.JoeTreasureShipPos),
            Is.EqualTo((known.Ball, known.Gold, known.Chip, known.Mods[107], place + 1)));
        // Each pull has earned one point, so the points equal the size of the first net.
        Assert.That(Text("JoePointText"), Is.EqualTo($"{all}/{TreasureShipPrices.Points}"));
        Loop.Scenes.Get<JoeTreasureShip>()!.OnClickDraw();
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("JOE_TREASURE_SHIP_DRAW_REFRESH")),
            "the player sees the new net before he pulls from it");
    }

    [Test]
    public void A_sheet_about_a_deal_goes_with_the_deal()
    {
        var ship = Loop.Scenes.Get<JoeTreasureShip>()!;
        Until(() => ship.RewardTradeNameText.Text != "", "the deal");
        ship.OnClickTradeInfo();
        string before = ship.RewardTradeNameText.Text;
        // Eight days on, the deal has run out and another takes its place.
        Loop.Clock.Utc += TimeSpan.FromDays(8);
        Time.Reach(Loop.Clock.Utc);
        Until(() => ship.RewardTradeNameText.Text != before, "another deal");
        Seconds(0.5f);
        Assert.That(ship.CenterBoard.Object.Active, Is.False);
        // Several boxes may be open at once, so all are gathered and one of them has to carry the
        // notice.
        var boxes = new List<PopupMessage>();
        Loop.Scenes.Root.CollectBelow(boxes);
        Assert.That(boxes.Select(box => box.Desc!.Text), Does.Contain(Lang.MSG("JOE_TREASURE_SHIP_TRADE_REFRESH")));
    }
}
