/*
 * Takes each request of a table through three rounds against a fake server that forwards to the
 * real one: first refused, then held back while the player goes on tapping, then answered only at
 * the third try. The table tells where and how the player sends the request, and its presses use
 * the helpers at the end of the class. The rounds share one account and one count of requests, so
 * their order matters: the expected counts and the targets of the presses build on the rounds
 * before. CheckAccount follows each round.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A request that is refused, delayed or whose response is lost takes or pays nothing twice, and the next press works.
/// </summary>
public sealed class LostResponseTests : InventoryBed
{
    /// <summary>
    /// By name of the request: the view where it is sent, the data with which the view opens, and how to send it. The
    /// second press may need another target.
    /// </summary>
    static readonly Dictionary<string, (View Place, Func<string> Data, Action<LostResponseTests, bool> Press)> deeds =
        new()
        {
            ["MissionReward"] = (View.mission, () => "",
                (player, isAgain) => player.Tap($"Errand{(isAgain ? 0 : 1)}/RewardButton")),
            ["ResearchReward"] = (View.research, () => nameof(ResearchScript.KIND.MOD),
                (player, _) =>
                    player.Press(
                        Loop.Current.Scenes.Get<ResearchView>()!.HeroList.RowOf(0)!.Get<ResearchPanel>(
                            "Study")!.ResearchButton)),
            ["ClickSchoolReward"] = (View.click_school,
                () => ClickSchoolView.BuildInitData(ClickSchoolScript.SORT.VICTORY, 0),
                (player, _) =>
                    player.Press(
                        Loop.Current.Scenes.Get<ClickSchoolView>()!.loopScroll.RowOf(
                            0)!.GetBelow<ClickSchoolListData>()!.studyButton.Object)),
            ["ItemEquip"] = (View.item, () => $"{Hero.ID}",
                (player, _) =>
                    player.Equip(Loop.Current.Scenes.Get<ItemView>()!,
                        cell => cell is ItemPanel item && item.ItemId != Hero.Item!.ID)),
            ["ModEquip"] = (View.mod, () => ModView.BuildInitData(Hero.ID, 0),
                (player, _) =>
                    player.Equip(Loop.Current.Scenes.Get<ModView>()!,
                        cell => cell is ModPanel { ModID: > 0 } mod && !Hero.ModID.Contains(mod.ModID))),
            ["SprayToChip"] = (View.main, () => "", (player, _) => player.Unravel(ToChipYield.Kind.Spray)),
            ["ModToChip"] = (View.main, () => "", (player, _) => player.Unravel(ToChipYield.Kind.Mod)),
            ["ItemToChip"] = (View.main, () => "", (player, _) => player.Unravel(ToChipYield.Kind.Item)),
            ["ModMix"] = (View.main, () => "", (player, _) => player.Combine(0)),
            ["ItemMix"] = (View.main, () => "", (player, _) => player.Combine(1)),
            ["HeroMix"] = (View.main, () => "", (player, _) => player.Combine(2)),
            ["BallOpen"] = (View.relayStation, () => "", (player, isAgain) => player.Unroll(isMany: isAgain)),
            ["TodayHeroPurchase"] = (View.relayStation, () => "", (player, isAgain) => player.Invite(costume: isAgain)),
            ["TimeBoxOpen"] = (View.relayStation, () => "", (player, isAgain) => player.OpenSnack(isAgain)),
        };

    /// <summary>
    /// Looked up anew at each use, so it follows the data of the latest sign-in. It fails if the
    /// player owns no hero.
    /// </summary>
    static HeroData Hero => HeroData.HEROES_LIST.First(hero => hero.IsOwn);

    /// <summary>
    /// A key is the name of the test case and also the last part of the request's path, so a new
    /// entry in the table is a new test.
    /// </summary>
    static IEnumerable<string> Requests => deeds.Keys;

    [TestCaseSource(nameof(Requests))]
    public async Task Refused_late_or_lost_reply_loses_nothing_and_pays_nothing_twice(string request)
    {
        await Begin();
        // This changes the stored account behind the game's back. The game only knows of it after
        // the new sign-in, so that has to follow.
        Change(FillInventory);
        DiscardDataAndSignIn();
        await using var server = new FakeServer { ForwardTo = Server.Address };
        int Asked()
        {
            // The slash and the space enclose the whole name, so a request whose name merely
            // begins or ends alike isn't counted.
            lock (server.Requests)
                return server.Requests.Count(line => line.Contains($"/{request} ", StringComparison.Ordinal));
        }
        var deed = deeds[request];
        EnterMainView();
        Enter(deed.Place, deed.Data());

        // Only the tested request is refused. For others the result is null, and they go on to the
        // real server.
        server.CreateReply = (path, _) =>
            path.EndsWith($"/{request}", StringComparison.Ordinal) ? """{"E":"12"}""" : null;
        // The first two rounds press the same target, because a refusal must leave it available.
        // Only the third passes true, as the second has used the target up.
        deed.Press(this, false);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal", step: 0.1f);
        Tap("Answers/Ok");
        server.CreateReply = (_, _) => null;
        CheckAccount();
        Seconds(3);

        // Taken after the refusal, so that a difference later on can only come from the second
        // round.
        var before = Totals();
        server.ReplyGate = new();
        deed.Press(this, false);
        _ = Loop.TakeExpected(); // The response is held back, so nobody waits for this request.
        // The refused request was the first, this is the second.
        Until(() => Asked() == 2, "the request has arrived", 20);
        // Six more taps on the same spot within three seconds, while the reply is held back. If
        // one of them got through, the count would rise to 3.
        for (int i = 0; i < 6; i++)
        {
            Ui.Pointer.Down(Ui.Pointer.At);
            Ui.Pointer.Up(Ui.Pointer.At);
            Seconds(0.5f);
        }
        // The gate must be opened before it is forgotten, or the held reply would never be
        // released.
        server.ReplyGate.SetResult();
        server.ReplyGate = null;
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all responses", step: 0.1f);
        Seconds(6);
        Assert.That((Asked(), Totals() != before), Is.EqualTo((2, true)), "once");
        CheckAccount();

        CloseDailyPopups();
        Enter(deed.Place, deed.Data());
        int lost = 0;
        // Drops the first two replies to this request and lets the third pass. The path is checked
        // first, so other replies don't raise the counter.
        server.ChangeReply = (path, answer) =>
            path.EndsWith($"/{request}", StringComparison.Ordinal) && lost++ < 2 ? null : answer;
        deed.Press(this, true);
        // The counter reaches 3 with the reply that passes. Without this condition, the wait could
        // end before the request is even sent.
        Until(() => Loop.Scenes.Get<HttpAgent>() == null && lost > 2, "the reply", step: 0.1f);
        Seconds(1);
        // One refused, one held back and three in the last round make five.
        Assert.That(Asked(), Is.EqualTo(5), "repeated until the reply came");
        CheckAccount();
    }

    /// <summary>
    /// Tuples compare by value, so one changed number is enough. The sums don't tell which mods or
    /// items are owned, and the item's ID reveals an exchange that leaves them equal.
    /// </summary>
    static (int, int, int, int, int, int, int) Totals()
    {
        var user = UserData.Instance;
        return (user.Gold, user.Chip, user.Ball, user.BallSuper, user.GetAllMods().Values.Sum(),
            user.GetAllItems().Values.Sum(), Hero.Item!.ID);
    }

    void Enter(View place, string data)
    {
        // The view may still be open from the round before, together with panels opened there. The
        // helpers below have to cope with that.
        if (Lobby.NowView() == place) return;
        Lobby.PushView(place, data);
        WaitForView(place);
        Seconds(1);
    }

    void Unravel(ToChipYield.Kind kind)
    {
        Lay(kind);
        Ui.Click(Loop.Scenes.Get<ToChipManager>()!.SourceScroll.RowOf(0)!.Part("AddAll"));
        Hold("ExcuteManager/Hold", 2.1f);
    }

    /// <summary>
    /// The kind is the number of presses on RightButton: 0 for ModMix, 1 for ItemMix, 2 for
    /// HeroMix. One piece is added from each of the first four rows.
    /// </summary>
    void Combine(int kind)
    {
        Lay(ToChipYield.Kind.Mod);
        Tap("DivisionButton1");
        for (int i = 0; i < kind; i++) Tap("RightButton");
        var rows = Loop.Scenes.Get<MixManager>()!.SourceScroll;
        for (int row = 0; row < 4; row++) Ui.Click(rows.RowOf(row)!.Part("Add"));
        Hold("CombinationAnimator/Hold", 2.1f);
        if (kind == 2) Tap("Answers/Yes"); // The game asks first if heroes are combined, because the player loses them.
    }

    void Lay(ToChipYield.Kind kind)
    {
        ToChipMixPopup.SHOW(kind);
        Seconds(0.5f);
    }

    /// <summary>
    /// The last round presses AutoButton twice before opening, and then has a question to confirm.
    /// </summary>
    void Unroll(bool isMany)
    {
        Tap("NormalBall/Basket");
        if (isMany) Tap("Till/AutoButton");
        if (isMany) Tap("Till/AutoButton");
        Tap("Till/OpenButton");
        if (isMany) Tap("Answers/Yes");
    }

    void Invite(bool costume)
    {
        // After a refusal the details can still be open, so they are opened only if they aren't
        // active.
        if (!Loop.Scenes.Get<RelayStationView>()!.TodayHeroDetail.Object.Active) Tap("TodayHero");
        if (costume) Press(Loop.Scenes.Get<TodayHeroDetailPanel>()!.TodayHeroSkinListConetnt.Object.Children[1]);
        Tap("TodayHeroBuyButton");
    }

    void OpenSnack(bool isLater)
    {
        // The second round has already opened the box, so the last one first moves the clock on by
        // eight hours.
        if (isLater) Loop.Clock.Utc = Loop.Clock.Utc.AddHours(8);
        Time.Reach(Loop.Clock.Utc);
        // Also true when no box panel exists yet, as at the first press.
        if (Loop.Scenes.Get<PackageTimeBox>() is not { Running: true }) Tap("SnackBox/Box");
        Tap("RewardNormalButton");
    }
}
