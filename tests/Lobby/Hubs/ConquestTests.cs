/*
 * Plays conquests through the game's own views against a running test server, and compares the
 * outcome on both sides. Each test begins with Enter, which stores a grown account with 10,000
 * gold, signs in and opens the conquest connection; Tap and Ui.Click then act as the player, and
 * Until waits for the result. Other players have no game of their own: they are TestConnections
 * that send and await messages by hand. Party, March, Room and UserData show what the game
 * believes, while ReadAccount or a new sign-in shows what the server has stored. Moving
 * Loop.Clock.Utc ahead by 1,200 seconds or more ends a conquest without waiting it out.
 */
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>A conquest from finding a party to the reward, by clicks.</summary>
public sealed class ConquestTests : ConquestBed
{
    /// <summary>
    /// The gold tells the steps apart: 10,000 at first, 8,000 once a party is found, still 8,000
    /// after the win, and 8,000 plus one Share when the conquest has ended.
    /// </summary>
    [Test]
    public async Task Single_player_finds_a_conquest_party_and_gets_the_reward()
    {
        await Enter();
        Tap("View/Search");
        Tap("Answers/Yes");
        Until(() => Party.NowState == ConquestPartyManager.State.Search, "the search");
        // Set only in the game's own data, and only for the popup that follows: it must show a
        // price of 0 instead of 2,000.
        UserData.Instance.SuperPassTime = Loop.Clock.Utc.AddDays(1);
        // Handles the message as if the server had just delivered it, so no player called Uta has
        // to exist. The question it leads to is therefore answered with No.
        new ConquestInvite { sender = "Uta", receiver = "Ada" }.Succeeded();
        Seconds(1);
        Ui.Click("PopupAlarm/Okbutton");
        Assert.That(Party.NowState, Is.EqualTo(ConquestPartyManager.State.None), "an invitation ends the search");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.ResourcePrice[0].Text, Is.EqualTo("0"), "with a Travel Pass");
        // The pass must be gone before the second search, because the balance below is expected to
        // drop by the full Price.
        UserData.Instance.SuperPassTime = default;
        Tap("Answers/No");
        Tap("View/Search");
        Tap("Answers/Yes");
        AwaitRoom();
        Assert.That((UserData.Instance.Gold, March.rank), Is.EqualTo((10_000 - Price, 0)));
        // The rows of Members follow the order of Party.UserList, so the index from Place also
        // finds the row.
        var own = Room.Members.Children[Place("Ada")];
        Tap("Divisions/Macro");
        Tap("MacroPanel/Macro0");
        Until(() => own.Find("MacroPanel")!.Active, "the phrase is visible");
        Tap("Divisions/Macro");
        Tap($"Members/{own.Name}");
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.5f);

        Fight(1);
        Assert.That((March.GetStageData(1)!.progress, UserData.Instance.Gold), Is.EqualTo((1, 10_000 - Price)),
            "the reward is only paid at the end");
        // Runs out the time of the conquest after a single win. The reward is then one Share, not
        // the sum for all stages.
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup about the end of the conquest", step: 0.1f);
        Tap("Answers/Ok");
        Until(() =>
            UIViewManager.Instance.NowView() == View.WarIsland && UserData.Instance.Gold == 10_000 - Price + Share,
            "the war island view and the reward", step: 0.1f);
        // Drops what the game remembers, so the last check sees the gold and the party as the
        // server knows them.
        DiscardDataAndSignIn();
        Assert.That((UserData.Instance.Gold, Party.HasParty), Is.EqualTo((10_000 - Price + Share, false)));
    }

    [Test]
    public async Task Selected_rank_stays_selected_until_the_lineup_is_strong_enough()
    {
        await Enter();
        Change("ada", account =>
        {
            account.Records.TotalConquestRank = 2;
            // Picks the first hero of the lineup that Grow has filled. The comma belongs to the
            // prefix: without it, id 1 would also match a lineup that starts with "12,". Tech
            // level 29 is just one short of the 30 that the refusal names.
            account.Heroes.First(hero =>
                account.Lineups[5].line_up[0].StartsWith($"{hero.id},", StringComparison.Ordinal)).t = 29;
        });
        // Change writes to the stored account only. The game sees the new rank and the weaker hero
        // after signing in again.
        DiscardDataAndSignIn();
        EnterView(View.WarIsland, "conquest");
        Tap("Class/RankUp");
        Tap("Class/RankUp");
        Tap("View/Search");
        var weak = LineupManager.Instance.GetLineup(LineupManager.KIND.CONQUEST, 0)!;
        Assert.That(Asked(), Is.EqualTo(Lang.Format("CONQUEST_JOIN_ERROR2", weak.GetName(), 30)));
        Tap("Answers/Ok");
        Tap("LineupButton");
        Until(() => UIViewManager.Instance.NowView() == View.lineup && !UIViewManager.Instance.IsChangingView(),
            "the lineup");
        // Strengthens the hero in the game's memory alone, while the stored account keeps 29. That
        // is enough here, because the test ends at the question and never joins a party.
        weak.Tech = 30;
        Tap("BattleStartButton");
        Until(() => UIViewManager.Instance.NowView() == View.WarIsland && !UIViewManager.Instance.IsChangingView(),
            "the conquest page: no conquest has begun");
        Tap("View/Search");
        // RankUp isn't tapped again after the visit to the lineup view, so the C in this question
        // proves that the selection has survived.
        Assert.That(Asked(),
            Is.EqualTo(
                $"{Lang.Format("CONQUEST_PARTY_IN_QUESTION", "C", 20)}\n{Lang.Format("CONQUEST_CLASS_RULE", 5)}"));

        // Reads the popup that is open at this moment. If there is none, the test fails here, so
        // each use also checks that a popup has appeared.
        string Asked() => Loop.Scenes.Get<PopupMessage>()!.Desc!.Text;
    }

    /// <summary>
    /// Only one of them really fights. The others have heroes of the same strength, so the battle logs are valid for
    /// them, too.
    /// </summary>
    [Test]
    public async Task Three_players_of_a_conquest_each_get_their_own_reward()
    {
        await Enter();
        using Player there = new(Server, "there"), elsewhere = new(Server, "elsewhere");
        using var momo = await Come(there);
        using var uta = await Come(elsewhere, "Uta");
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        // The guests join one after the other. Each waits for the invitation before answering it,
        // since a join sent earlier could reach the server before the invitation exists.
        foreach (var (guest, name) in new[] { (momo, "Momo"), (uta, "Uta") })
        {
            ConquestInvite.REQ(name);
            await guest.Receive("ConquestInvite");
            await guest.SendMessage("ConquestInviteJoin", new { nickname = "Ada" });
            await guest.SendMessage("ConquestReady", new { ready = true });
        }
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.5f);

        // Keeps Ada's battle logs in the order of the stages, so the log of stage n is at index n
        // - 1. Momo sends the first two again further down.
        var logs = new List<string>();
        for (int place = 1; place <= ConquestScript.CONQUEST_STAGE_MAX(); place++)
        {
            Fight(place);
            logs.Add(CompressUtil.Compression(UIDataManager.Instance.battleLog));
            var stage = March.GetStageData(place)!;
            // Each stage is won once, so the number of Ada's won records equals place: four after
            // stage 4. Progress is 100 for a stage with one foe, whatever its number; otherwise it
            // is 2 at stage 3 and 1 elsewhere.
            Assert.That(
                (stage.progress,
                    March.Records.FindAll(record => record.nickname == "Ada").Count(record => record.result)),
                    Is.EqualTo((stage.IsOneFoe ? 100 : place == 3 ? 2 : 1, place)), $"stage {place}");
        }

        // One signal has to show up in two spots: as a caller at stage 2 of the map, and as a
        // phrase in Momo's row.
        await momo.SendMessage("ConquestSignal", new { place = 2, signal = 2 });
        Until(() =>
            Room.stagePanel.Find("Stage2/Caller")!.Active
            && Room.Members.Children[Place("Momo")].Find("MacroPanel")!.Active, "the signal is visible");
        // Comparing with the portrait in Momo's row shows that the caller is the sender, not just
        // any member.
        Assert.That(Room.stagePanel.Find("Stage2/Caller/Face")!.Get<Portrait>()!.Figure,
            Is.EqualTo(Room.Members.Children[Place("Momo")].Find("Face")!.Get<Portrait>()!.Figure));
        Change("momo", account => account.Gold = 30_000);
        Assert.That((int)(await Ask(momo, "ConquestRest"))["t_gold"]!, Is.EqualTo(10_000), "price of the rest");
        for (int place = 1; place <= 2; place++)
            Assert.That(
                (int)(await Ask(momo, "ConquestFight", new { place, result = logs[place - 1] }))["wins"]![place - 1]!,
                Is.EqualTo(1));
        Until(() => March.Records.Exists(record => record.nickname == "Momo"), "the other players see the fight");
        // Momo has sent two wins, so she gets two Shares at once, although the conquest goes on
        // for the others.
        Assert.That((int)(await Ask(momo, "ConquestExit"))["r_gold"]!, Is.EqualTo(2 * Share),
            "leaving early pays the wins so far");

        // The new server has only the stored accounts to go by. Party, wins and the coming reward
        // must all survive in them, and the game must reconnect by itself.
        await Restart();
        Until(() => Nets.CONQUEST.IsOpen && Party.HasParty, "the reconnected player", step: 0.1f);
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup about the end of the conquest", step: 0.1f);
        Tap("Answers/Ok");
        // Ada gets six Shares for her own six wins. Momo's two wins don't add to them.
        Until(() => UserData.Instance.Gold == 10_000 - Price + 6 * Share, "the reward", step: 0.1f);
        Until(() =>
            Loop.Scenes.Get<PopupMessage>() is { Desc: { } told }
            && told.Text == Lang.Format("CONQUEST_PAID", 6, 6 * Share), "a popup with the reward", step: 0.1f);
        using var back = new Player(Server, "elsewhere");
        // The empty change alters nothing and only serves to get Uta's account, whose Guest signs
        // her in again. She has paid 2,000 and won nothing, so 8,000 remain.
        Assert.That((int)back.SignIn(Change("uta", _ => { }).Guest)["gold"]!, Is.EqualTo(10_000 - Price),
            "the price isn't paid back");
        Assert.That(StoredEntries.ReadLetters(Accounts, "uta")[^1].contents, Is.EqualTo("0,0"), "a mail reports it");
        // The first pass checks what the running game has learned from the messages, the second
        // what it is told at a new sign-in. Both must agree that D is cleared and C isn't.
        foreach (bool isAnew in (bool[])[false, true])
        {
            if (isAnew) DiscardDataAndSignIn();
            Assert.That(
                (UserData.Instance.Gold, UserRecord.Instance.IsClearConquestRank("D"),
                    UserRecord.Instance.IsClearConquestRank("C")),
                    Is.EqualTo((10_000 - Price + 6 * Share, true, false)));
        }
    }

    [Test]
    public async Task Two_players_can_lead_in_turn_and_an_expelled_one_gets_the_price_back()
    {
        await Enter();
        using var other = new Player(Server, "there");
        using var momo = await Come(other);
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        Assert.That(Party.IsPartyMaster());
        ConquestInvite.REQ("Momo");
        await momo.Receive("ConquestInvite");
        await momo.SendMessage("ConquestInviteJoin", new { nickname = "Ada" });
        // Place returns -1 for someone who isn't in the party, and Ada, who created it, comes
        // first. Any index above 0 therefore means that Momo is in.
        Until(() => Place("Momo") > 0, "Momo has joined");

        Tap($"Members/Member{Place("Momo")}");
        Tap("MemberInfoPanel/Delegate");
        Tap("Answers/Yes");
        Until(() => Party.IsPartyMaster("Momo"), "Momo is the leader");
        await momo.SendMessage("ConquestExit", new { });
        Until(() => Party.IsPartyMaster(), "the longest member is the new leader");
        // Momo comes back over the same connection and without a second ConquestInvite.
        await momo.SendMessage("ConquestInviteJoin", new { nickname = "Ada" });
        Until(() => Place("Momo") > 0, "Momo has reconnected");
        // The lead was first handed over by clicks; this time the request is sent directly.
        ConquestMandate.REQ("Momo");
        Until(() => Party.IsPartyMaster("Momo"), "Momo is the leader again");

        await momo.SendMessage("ConquestExile", new { nickname = "Ada" });
        // The conquest hasn't begun, so the expelled player gets the whole price back: 8,000 +
        // 2,000 = 10,000. The game must also leave the conquest view by itself.
        Until(() =>
            !Party.HasParty && UIViewManager.Instance.NowView() == View.WarIsland && UserData.Instance.Gold == 10_000,
            "the lobby and the refund", step: 0.1f);
        Assert.That(ReadAccount().Gold, Is.EqualTo(10_000));
    }

    [Test]
    public async Task Disconnected_player_returns_to_the_conquest_and_is_paid_once()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        // Places the restart in the last seconds of the countdown. A null wouldn't match the
        // pattern, so this also waits until a countdown is running at all.
        Until(() => Party.Readiness.SecondsUntilStart is < 4, "the countdown", step: 0.2f);
        await Restart();
        Until(() => Nets.IsOpenConquest && Party.NowState == ConquestPartyManager.State.Game,
            "the start of the conquest", step: 0.2f);

        Seconds(1);
        Tap("stagePanel/Stage1");
        Tap("StageDetail/HeroLineupController/BattlePanel/BattleButton");
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
        await Restart();
        // The time of the conquest runs out while the fight is still going on and the server has
        // just been restarted. The win must count nevertheless.
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1300);
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Seconds(9);
        Ui.Click("Exit");
        AwaitRoom();
        // The popup alone isn't enough: the reward comes from the server, so the connection has to
        // be back before Ok is tapped.
        Until(() => Loop.Scenes.Get<PopupMessage>() != null && Nets.CONQUEST.IsOpen,
            "a popup about the end of the conquest", step: 0.1f);
        Tap("Answers/Ok");
        Until(() => UserData.Instance.Gold == 10_000 - Price + Share, "the reward", step: 0.1f);
        // A new sign-in would reveal a second payment or a conquest counted twice: the gold must
        // still be 8,000 plus one Share, and the total 1.
        DiscardDataAndSignIn();
        Assert.That((UserData.Instance.Gold, UserRecord.Instance.TotalConquest),
            Is.EqualTo((10_000 - Price + Share, 1)));
    }

    [Test]
    public async Task Invited_player_can_join_from_a_battle_and_is_removed_if_never_ready()
    {
        await Enter();
        using var other = new Player(Server, "there");
        using var momo = await Come(other);
        WorldMode.Choose(1, 1, "1");
        await momo.SendMessage("ConquestCreate", new { rank = 0, secret = true });
        // The reply shows that the party exists. Momo's invitation further down depends on it.
        await momo.Receive("ConquestCreate");
        GameMaster.Instance.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.RECODING);
        // Waits for loading to begin, not to end, so that the invitation arrives in the middle of
        // a change of scenes.
        Until(() => !GameMaster.Instance.isLoadingComplete, "the loading screen");
        new ConquestInvite { sender = "Uta", receiver = "Ada" }.Succeeded();
        Until(() => Loop.Scenes.Get<PopupAlarm>() != null, "the invitation appears in the lobby");
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "a battle", step: 0.2f);
        Seconds(20);
        Assert.That(Loop.Scenes.Get<PopupAlarm>(), Is.Not.Null, "an invitation stays until it ends");
        // Unlike Uta's, this invitation really goes through the server, so accepting it leads into
        // Momo's party.
        await momo.SendMessage("ConquestInvite", new { nickname = "Ada" });
        Seconds(2);
        Assert.That(Loop.Scenes.Get<PopupAlarm>()!.TitleText.Text, Does.Contain("Uta"), "the next invitation waits");
        // The same sender with isOver set withdraws the invitation on display, which makes room
        // for Momo's.
        new ConquestInvite { sender = "Uta", receiver = "Ada", isOver = true }.Succeeded();
        Until(() => Loop.Scenes.Get<PopupAlarm>()?.TitleText.Text.Contains("Momo") == true, "the next invitation");
        Seconds(1);
        Ui.Click(Loop.Scenes.Get<PopupAlarm>()!.Okbutton.Object);
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.ResourcePrice[0].Text, Is.EqualTo("2,000"), "the price is shown");
        Ui.Click("Answers/Yes");
        AwaitRoom();
        Assert.That((Party.UserList.Count, Party.IsPartyMaster("Momo"), UserData.Instance.Gold),
            Is.EqualTo((2, true, 10_000 - Price)));
        Seconds(60);
        // Ada never reports that she is ready. With 60 seconds gone and 50 to 60 left, she is
        // removed roughly two minutes after joining, and gets her 2,000 back.
        Assert.That(Party.Readiness.SecondsUntilRemoval, Is.InRange(50, 60));
        Until(() =>
            !Party.HasParty && UIViewManager.Instance.NowView() == View.WarIsland && UserData.Instance.Gold == 10_000,
            "the war island view and the refund", step: 1);
    }

    [Test]
    public async Task Player_who_wants_to_leave_while_the_conquest_begins_is_asked_again()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        Tap("TopBar/BackButton");
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.5f);
        // This answers a question that was asked before the start, when leaving had other
        // consequences. The Yes must not count for the conquest that has begun meanwhile.
        Tap("Answers/Yes");
        Seconds(1);
        // Ada is still in the party, and a new question with the text for a running conquest has
        // replaced the old one.
        Assert.That((Party.HasParty, Loop.Scenes.Get<PopupMessage>()?.Desc!.Text),
            Is.EqualTo((true, $"{Lang.MSG("CONQUEST_EXIT_QUESTION")}\n{Lang.Format("CONQUEST_EXIT_CLASS", "E", 5)}")));
    }

    [Test]
    public async Task Player_elsewhere_is_told_of_the_start_of_the_conquest_and_of_the_reward()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        GameMaster.Instance.SceneToUIFlow(View.main, null);
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.5f);
        PopupManager.Instance.ClosePopup(); // The event board of the day, which couldn't open before.
        Hears("CONQUEST_BEGINS");
        UIViewManager.Instance.PushView(View.item, "");
        Seconds(5);
        // The news of the start keeps to the main view, whereas the news of the end, checked next,
        // must appear in the item view too.
        Assert.That(PopupAlarm.IsAnyShown, Is.False, "no message over other views");
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        Until(() => Loop.Scenes.Get<PopupAlarm>()?.DescText.Text == Lang.MSG("CONQUEST_SHARE_WAITS"),
            "a message about the end in the item view", step: 0.1f);
        UIViewManager.Instance.GoMain();
        Hears("CONQUEST_SHARE_WAITS");
        Ui.Click("PopupAlarm/Okbutton");
        AwaitRoom();
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup about the end of the conquest", step: 0.1f);
        Tap("Answers/Ok");
        Until(() => !Party.HasParty && UIViewManager.Instance.NowView() == View.WarIsland, "the war island view",
            step: 0.1f);
        GameMaster.Instance.SceneToUIFlow(View.main, null);
        Seconds(10);
        // The reward has been collected, so the reminder must not return. Having no popup at all
        // also passes, because null differs from the text.
        Assert.That(Loop.Scenes.Get<PopupAlarm>()?.DescText.Text, Is.Not.EqualTo(Lang.MSG("CONQUEST_SHARE_WAITS")));

        // Checks the text twice, 30 seconds apart, so a message that closes by itself fails.
        void Hears(string news)
        {
            Until(() => Loop.Scenes.Get<PopupAlarm>()?.DescText.Text == Lang.MSG(news), news, step: 0.1f);
            Seconds(30);
            Assert.That(Loop.Scenes.Get<PopupAlarm>()?.DescText.Text, Is.EqualTo(Lang.MSG(news)), "the message stays");
        }
    }

    [Test]
    public async Task Leaving_a_conquest_fight_needs_a_confirmation_and_counts_as_a_defeat()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.5f);
        // Each round gives up one fight and so uses up one action point; feet is the number left
        // afterwards. With three points at the start, it would run 2, 1, 0.
        for (int feet = ConquestRanks.StartActionPoints - 1; feet >= 0; feet--)
        {
            Until(() => Room.stagePanel.Active, "the map", step: 0.5f);
            SetOut(4);
            Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
            // Gives the heroes time to hurt the enemy. The check of Health after the loop relies
            // on this damage.
            Seconds(15);
            LeaveFight();
            // Waits for the stored number first, then compares the game's own, so both sides must
            // have counted the defeat.
            Until(() => ReadAccount().Conquest!.Feet == feet, "the request has arrived", step: 0.1f);
            Assert.That(March.ActionPoint, Is.EqualTo(feet));
        }
        Assert.That(March.GetStageData(4)!.Health, Is.InRange(1, 99), "the health of the enemy is kept");
        // No action point is left, so the start button must lead to the offer of a rest and not to
        // a battle.
        SetOut(1);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup that offers to rest", step: 0.1f);
        Assert.That(BattleContext.IsOpen, Is.False);
    }

    [Test]
    public async Task Conquest_map_reports_a_lost_server_and_starts_no_fight()
    {
        await Enter();
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
        // Opened on purpose, so that the start of the conquest has something to close.
        Room.RightPanel.Open(ConquestRightPanel.PanelDivision.Invite);
        Until(() => Party.NowState == ConquestPartyManager.State.Game && Room.stagePanel.Active, "the march",
            step: 0.5f);
        Assert.That((Room.Mask.Active, Room.RightPanel.Object.Active), Is.EqualTo((false, false)),
            "nothing covers the map");
        Tap("stagePanel/Stage1");
        Assert.That(Room.StageDetail.Object.Active);
        Assert.That(Room.StageDetail.Weather.GetBelow<Label>()!.Text,
            Is.EqualTo(StageDataScript.DescribeWeather(StageDataScript.ENV.HOT, 0.8f, "redL")));
        // The server stays away for the rest of this test. The detail of stage 1 is still open and
        // must give way to the message.
        await Server.DisposeAsync();
        Until(() => Room.Mask.Active, "the loss");
        Assert.That(Room.Mask.GetBelow<Label>()!.Key, Is.EqualTo("CONQUEST_CUT"));
        Assert.That((Room.StageDetail.Object.Active, Room.battleSignalPanel.Active), Is.EqualTo((false, false)),
            "nothing covers the message");
        Tap("stagePanel/Stage1");
        Assert.That(Room.StageDetail.Object.Active, Is.False);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("CONQUEST_CUT")));
    }

    [Test]
    public async Task Conquest_can_be_created_as_soon_as_the_server_is_back()
    {
        await Enter();
        // Must be read before the server is disposed of. The new one has to listen at the same
        // port, where the game keeps trying to connect.
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        Until(() => !Nets.CONQUEST.IsOpen, "the connection is lost");
        // Lets 40 seconds of game time pass with only about 10 ms of real time for each, enough
        // for the pauses between attempts to grow long.
        for (int i = 0; i < 40; i++)
        {
            Seconds(1);
            // The attempts to connect end in real time. The pauses between them become longer and longer.
            await Task.Delay(10);
        }
        await StartServer(Accounts, port);
        Tap("View/Create");
        Tap("Answers/Yes");
        double before = Loop.Clock.RealNow;
        Until(() =>
        {
            // The game's time mustn't run faster than that of the server.
            Thread.Sleep(TimeSpan.FromSeconds(FrameTime));
            return Party.HasParty;
        }, "a party", 20);
        // Measured in real time from the tap on Yes. Waiting out one of the long pauses would
        // exceed three seconds, so creating a party has to bring about a new attempt at once.
        Assert.That(Loop.Clock.RealNow - before, Is.LessThan(3));
    }
}
