/*
 * Plays conquest marches against a running server, with one client in the real screens and further
 * players who speak the protocol through an Ear. Enter registers Ada, raises her account and opens
 * the milestone; Come does the same for a guest. Fight, SetOut and AwaitRoom carry a test from the
 * map into a battle and back. Time is cut short by moving Loop.Clock forward. Gold is the main
 * evidence: each begins with 10,000, pays Price on joining, and gets either a share or the price
 * back.
 */
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>A march together from the milestone to its pay, by clicks.</summary>
public sealed class ConquestTests : KeptBed
{
    /// <summary>
    /// What joining takes from the 10,000 that Grow gives, so 8,000 are left during the march.
    /// </summary>
    const int Price = 2000;

    /// <summary>Of a whole share, for each fight won.</summary>
    static int Share { get; } = GameContent.Find().Economy.conquest.gold_by_rank[0] / ConquestRanks.WinsForFullReward;

    static ConquestPartyManager Party => ConquestPartyManager.Instance;

    static ConquestGameManager March => ConquestGameManager.Instance;

    static ConquestMainView Room => UIViewManager.Instance.GetUIView(View.conquest_main)!.Object.Get<ConquestMainView>()!;

    [Test]
    public async Task Whoever_is_alone_marches_with_others_and_is_paid()
    {
        await Enter();
        Tap("View/Search");
        Tap("Answers/Yes");
        AwaitRoom();
        Assert.That((UserData.Instance.Gold, March.rank), Is.EqualTo((10_000 - Price, 0)));
        // Member entries stand in the same order as the party's list, so the index there finds the
        // entry here.
        var own = Room.Members.Children[Place("Ada")];
        Tap("Divisions/Macro");
        Tap("MacroPanel/Macro0");
        Until(() => own.Find("MacroPanel")!.Active, "everybody hears a phrase");
        Tap("Divisions/Macro");
        Tap($"Members/{own.Name}");
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the march", step: 0.5f);

        Fight(1);
        Assert.That((March.GetStageData(1)!.progress, UserData.Instance.Gold), Is.EqualTo((1, 10_000 - Price)), "the march pays at its end");
        // Moves the clock past the end of the march, so that the test needn't wait for twenty
        // minutes.
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "its end is told", step: 0.1f);
        Tap("Answers/Ok");
        Until(() => UIViewManager.Instance.NowView() == View.WarIsland && UserData.Instance.Gold == 10_000 - Price + Share, "the milestone, and the share",
            step: 0.1f);
        // Shows that the pay is in the account on the server and that the party has been dissolved
        // there too.
        SignInAnew();
        Assert.That((UserData.Instance.Gold, Party.HasParty), Is.EqualTo((10_000 - Price + Share, false)));
    }

    /// <summary>One plays; the others are as strong as he, so what his fights tell is theirs as well.</summary>
    [Test]
    public async Task Three_march_together_and_each_gets_what_he_has_earned()
    {
        await Enter();
        using Player there = new(Server, "there"), elsewhere = new(Server, "elsewhere");
        using var momo = await Come(there);
        using var uta = await Come(elsewhere, "Uta");
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        foreach (var (guest, name) in new[] { (momo, "Momo"), (uta, "Uta") })
        {
            // Each guest must have heard the invitation before he answers it, and be ready before
            // the march can be awaited.
            ConquestInvite.REQ(name);
            await guest.Hear("ConquestInvite");
            await guest.Say("ConquestInviteJoin", new { nickname = "Ada" });
            await guest.Say("ConquestReady", new { ready = true });
        }
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the march", step: 0.5f);

        // Keeps each fight's log, compressed, so that Momo can hand it in later as his own. It has
        // to be taken before the next fight begins.
        var logs = new List<string>();
        for (int place = 1; place <= ConquestScript.CONQUEST_STAGE_MAX(); place++)
        {
            Fight(place);
            logs.Add(CompressUtil.Compression(UIDataManager.Instance.battleLog));
            var stage = March.GetStageData(place)!;
            // A stage with one foe must reach 100, place 3 must reach 2, and the others 1. As each
            // place so far was won once, the won records equal the place: after place 4 there are
            // four.
            Assert.That((stage.progress, March.Records.FindAll(one => one.nickname == "Ada").Count(one => one.result)),
                Is.EqualTo((stage.IsOneFoe ? 100 : place == 3 ? 2 : 1, place)), $"place {place}");
        }

        await momo.Say("ConquestSignal", new { place = 2, signal = 2 });
        Until(() => Room.stagePanel.Find("Stage2/Caller")!.Active && Room.Members.Children[Place("Momo")].Find("MacroPanel")!.Active, "a call is seen");
        // With 30,000 given and 10,000 left, the rest has cost him 20,000.
        Change("momo", account => account.Gold = 30_000);
        Assert.That((int)(await Ask(momo, "ConquestRest"))["t_gold"]!, Is.EqualTo(10_000), "for two feet");
        // Places count from 1, the logs and the wins from 0: place 2 uses index 1 in both.
        for (int place = 1; place <= 2; place++)
            Assert.That((int)(await Ask(momo, "ConquestFight", new { place, result = logs[place - 1] }))["wins"]![place - 1]!, Is.EqualTo(1));
        Until(() => March.Records.Exists(one => one.nickname == "Momo"), "the others hear of it");
        // Two fights won are worth two shares, paid at once to whoever leaves before the end.
        Assert.That((int)(await Ask(momo, "ConquestExit"))["r_gold"]!, Is.EqualTo(2 * Share), "he leaves early");

        await Restart();
        // Both are awaited, since an open connection alone doesn't tell that the party is known
        // again.
        Until(() => Nets.CONQUEST.IsOpen && Party.HasParty, "whoever was cut off is back", step: 0.1f);
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "its end is told", step: 0.1f);
        Tap("Answers/Ok");
        // One share for each of her six wins. The number is fixed here, so it has to change along
        // with CONQUEST_STAGE_MAX.
        Until(() => UserData.Instance.Gold == 10_000 - Price + 6 * Share, "the share", step: 0.1f);
        Until(() => Loop.Scenes.Get<PopupMessage>() is { Desc: { } told } && told.Text == Lang.FORMAT("CONQUEST_PAID", 6, 6 * Share), "in words", step: 0.1f);
        using var back = new Player(Server, "elsewhere");
        // Uta has won nothing and gets nothing, and the price is not returned either. Change with
        // an empty action merely reads the account.
        Assert.That((int)back.Return(Change("uta", _ => { }).Guest)["gold"]!, Is.EqualTo(10_000 - Price), "the fire was warm");
        Assert.That(Change("uta", _ => { }).Mail[^1].contents, Is.EqualTo("0,0"), "and he is told so");
        // The first round checks what the client was told, the second what it loads after signing
        // in anew.
        foreach (bool isAnew in (bool[])[false, true])
        {
            if (isAnew) SignInAnew();
            Assert.That((UserData.Instance.Gold, UserRecord.Instance.IsClearConquestRank("D"), UserRecord.Instance.IsClearConquestRank("C")),
                Is.EqualTo((10_000 - Price + 6 * Share, true, false)));
        }
    }

    [Test]
    public async Task Two_players_lead_in_turn_and_whoever_is_sent_home_has_his_money_back()
    {
        await Enter();
        using var other = new Player(Server, "there");
        using var momo = await Come(other);
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        Assert.That(Party.IsPartyMaster());
        ConquestInvite.REQ("Momo");
        await momo.Hear("ConquestInvite");
        await momo.Say("ConquestInviteJoin", new { nickname = "Ada" });
        // Ada stands at 0 and an absent player gives -1, so anything above 0 means that Momo has
        // joined.
        Until(() => Place("Momo") > 0, "Momo is there");

        Tap($"Members/Member{Place("Momo")}");
        Tap("MemberInfoPanel/Delegate");
        Tap("Answers/Yes");
        Until(() => Party.IsPartyMaster("Momo"), "Momo leads");
        // The lead must fall back to Ada when the leader leaves.
        await momo.Say("ConquestExit", new { });
        Until(() => Party.IsPartyMaster(), "whoever has been there longest leads on");
        await momo.Say("ConquestInviteJoin", new { nickname = "Ada" });
        Until(() => Place("Momo") > 0, "Momo is back");
        // The second time the request is sent directly, without the panel used above.
        ConquestMandate.REQ("Momo");
        Until(() => Party.IsPartyMaster("Momo"), "Momo leads again");

        // Momo can send her home because he leads by now. She gets the whole price back, in the
        // client and in the account.
        await momo.Say("ConquestExile", new { nickname = "Ada" });
        Until(() => !Party.HasParty && UIViewManager.Instance.NowView() == View.WarIsland && UserData.Instance.Gold == 10_000,
            "home again, with the money for the road", step: 0.1f);
        Assert.That(Known().Gold, Is.EqualTo(10_000));
    }

    [Test]
    public async Task Who_is_cut_off_in_the_countdown_or_in_a_fight_marches_on_and_is_paid_once()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        // The pattern is false while there is no count, so this waits for a countdown that runs
        // and has less than 4 left. The server is then restarted in the middle of it.
        Until(() => Party.StartCount is < 4, "the countdown", step: 0.2f);
        await Restart();
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the march", step: 0.2f);

        Seconds(1);
        Tap("stagePanel/Stage1");
        Tap("StageDetail/HeroLineupController/BattlePanel/BattleButton");
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
        await Restart();
        // The march's time runs out while the fight is still going on. The fight was begun before
        // that, and its win must still be paid.
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1300);
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Seconds(9);
        Ui.Click("Exit");
        AwaitRoom();
        Until(() => Loop.Scenes.Get<PopupMessage>() != null && Nets.CONQUEST.IsOpen, "its end is told", step: 0.1f);
        Tap("Answers/Ok");
        Until(() => UserData.Instance.Gold == 10_000 - Price + Share, "the share", step: 0.1f);
        SignInAnew();
        // One share and one march: neither the restarts nor signing in again may count anything
        // twice.
        Assert.That((UserData.Instance.Gold, UserRecord.Instance.TotalConquest), Is.EqualTo((10_000 - Price + Share, 1)));
    }

    [Test]
    public async Task Who_is_called_leaves_his_battle_for_it_and_who_is_never_ready_is_left_behind()
    {
        await Enter();
        using var other = new Player(Server, "there");
        using var momo = await Come(other);
        WorldMode.Choose(1, 1, "1");
        await momo.Say("ConquestCreate", new { rank = 0, secret = true });
        await momo.Hear("ConquestCreate");
        GameMaster.Instance.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.RECODING);
        // Waits until loading has begun, so that the call below comes in while the battle isn't
        // there yet.
        Until(() => !GameMaster.Instance.isLoadingComplete, "the way there");
        // Handled as if the server had sent it, though Uta has no party here.
        new ConquestInvite { sender = "Uta", receiver = "Ada" }.Succeeded();
        Until(() => Loop.Scenes.Get<PopupAlarm>() != null, "a call waits until he is there");
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "a battle", step: 0.2f);
        // The first call has to be gone, or the wait for Momo's would end at once with the old
        // one.
        Until(() => Loop.Scenes.Get<PopupAlarm>() == null, "it is gone", step: 0.5f);
        await momo.Say("ConquestInvite", new { nickname = "Ada" });
        Until(() => Loop.Scenes.Get<PopupAlarm>() != null, "the call");
        Loop.Scenes.Get<PopupAlarm>()!.Okbutton.Tap();
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.ResourcePrice[0].Text, Is.EqualTo("2,000"), "what it costs");
        Ui.Click("Answers/Yes");
        AwaitRoom();
        Assert.That((Party.UserList.Count, Party.IsPartyMaster("Momo"), UserData.Instance.Gold), Is.EqualTo((2, true, 10_000 - Price)));
        Seconds(60);
        // After a minute without being ready, between 50 and 60 seconds are left. When they run
        // out he is removed and his price returned.
        Assert.That(Party.PatienceLeft, Is.InRange(50, 60));
        Until(() => !Party.HasParty && UIViewManager.Instance.NowView() == View.WarIsland && UserData.Instance.Gold == 10_000,
            "the milestone, with the money", step: 1);
    }

    [Test]
    public async Task Who_is_elsewhere_hears_that_the_march_begins_and_that_his_share_waits()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        // Leaves the room during the countdown, so that the beginning finds him on another screen.
        GameMaster.Instance.SceneToUIFlow(View.main, null);
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the march", step: 0.5f);
        Hears("CONQUEST_BEGINS");
        UIViewManager.Instance.PushView(View.item, "");
        Seconds(5);
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "it does not lie over other screens");
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        // Unlike the beginning, the end is told on this screen as well.
        Until(() => Loop.Scenes.Get<PopupAlarm>()?.DescText.Text == Lang.MSG("CONQUEST_SHARE_WAITS"), "he hears of the end at his shelf", step: 0.1f);
        UIViewManager.Instance.GoMain();
        Hears("CONQUEST_SHARE_WAITS");
        Ui.Click("PopupAlarm/Okbutton");
        AwaitRoom();
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "its end is told", step: 0.1f);
        Tap("Answers/Ok");
        Until(() => !Party.HasParty && UIViewManager.Instance.NowView() == View.WarIsland, "the milestone", step: 0.1f);
        GameMaster.Instance.SceneToUIFlow(View.main, null);
        Seconds(10);
        // Once the share has been collected, the reminder must not come back.
        Assert.That(Loop.Scenes.Get<PopupAlarm>()?.DescText.Text, Is.Not.EqualTo(Lang.MSG("CONQUEST_SHARE_WAITS")));

        // Checks the same news twice, 30 seconds apart, so a message that fades by itself fails.
        void Hears(string news)
        {
            Until(() => Loop.Scenes.Get<PopupAlarm>()?.DescText.Text == Lang.MSG(news), news, step: 0.1f);
            Seconds(30);
            Assert.That(Loop.Scenes.Get<PopupAlarm>()?.DescText.Text, Is.EqualTo(Lang.MSG(news)), "it stays");
        }
    }

    [Test]
    public async Task Escape_asks_in_a_fight_and_whoever_leaves_has_lost_it()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the march", step: 0.5f);
        // Each fight he leaves costs one foot. Starting with 3, say, the loop would expect 2, 1
        // and 0, first on the server and then in the client.
        for (int feet = ConquestRanks.StartActionPoints - 1; feet >= 0; feet--)
        {
            Until(() => Room.stagePanel.Active, "the map", step: 0.5f);
            SetOut(4);
            Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
            // Gives his heroes time to wound the foe, which the check of the health after the loop
            // relies on.
            Seconds(15);
            GameMaster.Instance.GoBack();
            Seconds(0.5f);
            Ui.Click("Answers/Yes");
            AwaitRoom();
            Until(() => Known().Conquest!.Feet == feet, "the server hears of it", step: 0.1f);
            Assert.That(March.ActionPoint, Is.EqualTo(feet));
        }
        Assert.That(March.GetStageData(4)!.Health, Is.InRange(1, 99), "he keeps his wounds");
        // No feet are left now, so the same taps must bring up a box and no battle.
        SetOut(1);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "without feet he is asked to rest", step: 0.1f);
        Assert.That(BattleContext.IsOpen, Is.False);
    }

    [Test]
    public async Task Without_a_server_the_map_says_so_and_begins_no_fight()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        Until(() => Party.NowState == ConquestPartyManager.State.Game && Room.stagePanel.Active, "the march", step: 0.5f);
        // The mask must be off first, or its appearance below wouldn't be due to the lost server.
        Assert.That(Room.Mask.Active, Is.False);
        await Server.DisposeAsync();
        Until(() => Room.Mask.Active, "the loss");
        Assert.That(Room.Mask.GetBelow<Label>()!.Key, Is.EqualTo("CONQUEST_NOBODY_THERE"));
        Tap("stagePanel/Stage1");
        Assert.That(Room.StageDetail.HeroLineupController.BattleButton.Usable, Is.False);
        // The detail is shut first, so that the signal is tried from the map itself.
        Room.StageDetail.Shut();
        Room.OnClickHelpSignal();
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("CONQUEST_NOBODY_THERE")));
    }

    /// <summary>The server goes, and comes back at the same address.</summary>
    async Task Restart()
    {
        // The port is read before the server is disposed, because the new one must listen on the
        // same one for the client to find it.
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        // Without this wait, a later check for an open connection could still be met by the old
        // one.
        Until(() => !Nets.CONQUEST.IsOpen, "the loss");
        await ServeFrom(Accounts, port);
    }

    /// <summary>
    /// Gives -1 for somebody who isn't in the party.
    /// </summary>
    static int Place(string nickname) => Party.UserList.FindIndex(one => one.nickname == nickname);

    /// <summary>Somebody else who is up to the first class.</summary>
    static async Task<Ear> Come(Player player, string nickname = "Momo")
    {
        player.Begin(nickname);
        // The account must exist before it is changed, and be changed before the guest logs in. It
        // is looked up by the nickname in small letters.
        Change(nickname.ToLowerInvariant(), Grow);
        var ear = await Ear.Open(player.Return(), "ConquestLogin");
        await ear.Hear("ConquestLogin");
        return ear;
    }

    /// <summary>
    /// Returns the next answer that bears the same name as the message; without a payload an empty
    /// object is sent.
    /// </summary>
    static async Task<JsonNode> Ask(Ear ear, string message, object? payload = null)
    {
        await ear.Say(message, payload ?? new { });
        return await ear.Hear(message);
    }

    static void Grow(Account account)
    {
        account.Gold = 10_000;
        account.Heroes.ForEach(hero => (hero.r, hero.t) = (80, 80));
        account.Lineups[5].line_up[0] = string.Join(',', account.Heroes.Take(5).Select(hero => hero.id));
        // One past the last part marks a tale as finished: with 10 parts, stage_now becomes 11.
        for (int tale = 1; tale <= SummonRanks.UnlockStage; tale++) account.Stages[tale - 1].stage_now = StageDataScript.GET(tale)!.SubStageCount + 1;
    }

    /// <summary>
    /// Expects the map to be in sight, and doesn't wait for the battle, since without feet none
    /// begins.
    /// </summary>
    void SetOut(int place)
    {
        Seconds(0.5f);
        Tap($"stagePanel/Stage{place}");
        Tap("StageDetail/HeroLineupController/BattlePanel/BattleButton");
    }

    /// <summary>Opens the place, marches, and comes back to the map.</summary>
    void Fight(int place)
    {
        Until(() => Room.stagePanel.Active, "the map", step: 0.5f);
        SetOut(place);
        // The condition also acts: when cards are offered and none is chosen, it clicks Next, so
        // that the fight doesn't wait for a choice. It is polled each half second until the result
        // shows.
        Until(() =>
        {
            var run = DefenceManager.Instance;
            if (run.isMonsterLoadingComplete && run.selectedIndex < 0 && run.warDefenceBuffSelect is { Destroyed: false, isShow: true, Cards.Active: true })
                Ui.Click("Next");
            return IsResultShown;
        }, $"the result of place {place}", 120, step: 0.5f);
        Seconds(9);
        Ui.Click("Exit");
        AwaitRoom();
    }

    /// <summary>
    /// IsOpen stands first because the later conditions use the view manager, which may not be
    /// there while a battle scene is being left.
    /// </summary>
    void AwaitRoom()
    {
        Until(() =>
            UIViewManager.IsOpen
                && GameMaster.Instance.isLoadingComplete
                && UIViewManager.Instance.NowView() == View.conquest_main
                && !UIViewManager.Instance.IsChangingView(),
            "the room", step: 0.2f);
        Seconds(0.5f);
    }

    /// <summary>Before the milestone, with five who have come far, after five tales.</summary>
    async Task Enter()
    {
        await Begin();
        // The account is raised behind the client's back, so she has to sign in anew before the
        // milestone is opened.
        Change("ada", Grow);
        SignInAnew();
        EnterView(View.WarIsland);
        Ui.Click("Entrances/Conquest");
        Seconds(1);
    }
}
