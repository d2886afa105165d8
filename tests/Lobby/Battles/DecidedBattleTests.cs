/*
 * Interrupts the game around the end of a battle and checks that experience and match counts come
 * out right after all. A typical test signs in, fights until the battle is decided, disturbs the
 * connection or closes the game, signs in again and waits for the numbers to rise. The database
 * file outlives each restart of server and game, and so does the file with a result that the
 * server hasn't confirmed. To lose replies, tests place a FakeServer between game and server,
 * whose callbacks decide by path what the game receives.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby.Tests;

/// <summary>A battle that is decided counts once, whatever happens before the player has seen its result.</summary>
public sealed class DecidedBattleTests : AccountBed
{
    static GameMaster Master => GameMaster.Instance;

    /// <summary>
    /// Looked up anew on each use, so that no test holds on to an instance from before a restart of
    /// the game.
    /// </summary>
    static UserRecord Record => UserRecord.Instance;

    /// <summary>
    /// Signs in ElZurdo where the base class registers Ada. A test may call this again after
    /// CloseAndStartAgain: the server opens the same file, so the account still has its earlier
    /// progress.
    /// </summary>
    protected override async Task Begin()
    {
        await StartServer(Accounts);
        SignInAs("ElZurdo");
    }

    /// <summary>
    /// It doesn't matter whether the result reaches the server before the game closes or after the
    /// next login. The last wait accepts both, as it only asks for more experience than before the
    /// battle.
    /// </summary>
    [TestCase(GameMaster.SceneType.STAGE)]
    [TestCase(GameMaster.SceneType.LEAGUE)]
    public async Task Game_that_is_closed_right_after_the_last_blow_has_counted_the_battle(GameMaster.SceneType mode)
    {
        await Begin();
        int before = UserData.Instance.Exp;
        Fight(mode);
        SecondsOnline(0.1f);
        CloseAndStartAgain();
        await Begin();
        Until(() => UserData.Instance.Exp > before, "the victory counts", 20);
    }

    /// <summary>
    /// A battle that was interrupted while still open must be announced at the next start, and a
    /// decided one must not. After the second restart, the announcement must be gone in all cases.
    /// </summary>
    [TestCase(GameMaster.SceneType.STAGE, false)]
    [TestCase(GameMaster.SceneType.LEAGUE, false)]
    [TestCase(GameMaster.SceneType.LEAGUE, true)]
    public async Task Player_is_told_once_that_the_game_was_closed_during_a_battle(GameMaster.SceneType mode,
        bool isDecided)
    {
        await Begin();
        Master.SetSelectedStage(1);
        Master.RequestBattle(mode, isStart: true);
        Until(() => BattleContext.IsOpen && BattleContext.Controller is { isStart: true }, "the first blow",
            step: 0.1f);
        if (isDecided) Until(() => BattleContext.IsOver, "the end of the battle", 120, step: 0.1f);
        SecondsOnline(0.1f);
        CloseAndStartAgain();
        Assert.That(await ReadFirstNews(), isDecided ? Is.Not.EqualTo(Told()) : Is.EqualTo(Told()));
        CloseAndStartAgain();
        Assert.That(await ReadFirstNews(), Is.Not.EqualTo(Told()));

        static string Told() => Lang.MSG("ALARM_BROKEN_BATTLE_COMPLETE_TITLE");

        // Some notification has to appear at each start, even when it isn't the one about the
        // battle, because the wait for it would otherwise run out before there is a title to
        // compare.
        async Task<string> ReadFirstNews()
        {
            await Begin();
            EnterView(View.main);
            CloseDailyPopups();
            Until(() => PopupAlarm.IsAnyShown, "a notification", step: 0.1f);
            return Loop.Scenes.Get<PopupAlarm>()!.TitleText.Text;
        }
    }

    [Test]
    public async Task Pause_ends_if_the_battle_is_decided_in_its_first_frame()
    {
        await Begin();
        Master.SetSelectedStage(1);
        Master.RequestBattle(GameMaster.SceneType.STAGE, isStart: true);
        Until(() => Ui.Reaches("Menu/Pause"), "the pause button", step: 0.1f);
        Ui.Click("Menu/Pause");
        Until(() => BattleContext.Clock.isPause, "the pause");
        // The test decides the battle itself as soon as the clock reports the pause. If the pause
        // stayed, the result below would not appear in time.
        BattleContext.Controller!.CheckGameEnd(immediatelyDefeat: true, isBlue: true);
        Until(() => IsResultShown, "the result", 20, step: 0.1f);
    }

    /// <summary>
    /// The number of victories from before the match is the measure: it can only be exceeded if the
    /// game finds the result in the old file at login and sends it.
    /// </summary>
    [Test]
    public async Task Result_that_an_older_version_has_stored_is_sent()
    {
        int won = await WinUnconfirmedMatch();
        StoreAsInOldVersion();
        await Begin();
        Until(() => Record.TotalLeagueWin > won, "the victory counts");
    }

    [Test]
    public async Task Next_battle_waits_until_the_last_victory_counts()
    {
        int won = await WinUnconfirmedMatch();
        // Server and login are started separately, because Begin would sign in before the road
        // exists, and the stored result could then get through at once.
        await StartServer(Accounts);
        await using var road = new FakeServer { ForwardTo = Server.Address };
        // The game gets an empty reply to the end of a match, while null leaves a request to the
        // real server.
        road.CreateReply = (path, _) => path == "/Game/LeagueEnd" ? "" : null;
        SignInAs("ElZurdo");
        Master.SetSelectedStage(1);
        Master.RequestBattle(GameMaster.SceneType.STAGE, isStart: true);
        Until(() => Ui.Reaches("Answers/No"), "the question whether to wait", step: 0.1f);
        Tap("Answers/Yes");
        Faults.Clear(); // The log contains the empty replies.
        road.CreateReply = (_, _) => null;
        Until(() => BattleContext.IsOpen, "the next battle", step: 0.1f);
        // Exactly one more: the victory is neither lost nor counted again by the repeated sending.
        Assert.That(Record.TotalLeagueWin, Is.EqualTo(won + 1));
    }

    [Test]
    public async Task Result_that_the_server_can_not_handle_does_not_block_the_next_battle()
    {
        await Begin();
        await using var road = new FakeServer { ForwardTo = Server.Address, FaultyPath = "/Game/LeagueEnd" };
        Fight(GameMaster.SceneType.LEAGUE);
        // The question shows that the game has noticed the failure. "No" gives the result up, and
        // only then may the next battle start without it.
        Until(() => Ui.Reaches("Answers/No"), "the question whether to send it again", step: 0.1f);
        Tap("Answers/No");
        AwaitLobby();
        Master.SetSelectedStage(1);
        Master.RequestBattle(GameMaster.SceneType.STAGE, isStart: true);
        Until(() => BattleContext.IsOpen, "the next battle", step: 0.1f);
    }

    [Test]
    public async Task Player_of_another_version_is_told_why_his_victory_does_not_count()
    {
        await Begin();
        await using var road = new FakeServer { ForwardTo = Server.Address };
        road.CreateReply = (path, _) => path == "/Game/StageEnd" ? """{"E":"57"}""" : null;
        Fight(GameMaster.SceneType.STAGE);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the reason", step: 0.1f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Does.Contain(GameVersion.Short));
        Tap("Answers/Ok");
        AwaitLobby();
        // The refused result must also be gone from storage, or it would still be waiting to be
        // sent.
        Assert.That(UnsentResult.Exists, Is.False);
    }

    /// <summary>
    /// In the first round, each player wins a battle whose result stays unconfirmed, so two results
    /// wait on the device. In the second round, both sign in without a road, and each must gain
    /// experience from his own result.
    /// </summary>
    [Test]
    public async Task Results_of_two_players_on_one_device_both_count_when_the_connection_returns()
    {
        string[] players = ["ElZurdo", "GatoGris"];
        var before = new Dictionary<string, int>();
        foreach (string player in players)
        {
            await StartServer(Accounts);
            SignInAs(player);
            before[player] = UserData.Instance.Exp;
            await using var road = new FakeServer { ForwardTo = Server.Address };
            road.CreateReply = (path, _) => path == "/Game/StageEnd" ? "" : null;
            Fight(GameMaster.SceneType.STAGE);
            Until(() => Ui.Reaches("Answers/No"), "the question whether to send it again", step: 0.1f);
            // The game closes while the road still withholds the reply; the road itself is only
            // disposed at the end of the round.
            CloseAndStartAgain();
        }
        foreach (string player in players)
        {
            await StartServer(Accounts);
            SignInAs(player);
            Until(() => UserData.Instance.Exp > before[player], $"the victory of {player} counts", 20);
            CloseAndStartAgain();
        }
    }

    [Test]
    public async Task Victory_whose_reply_was_lost_counts_during_a_conquest_without_a_question()
    {
        await Begin();
        // Declared before the road, so that it is disposed after it and the road's callback
        // doesn't meet a disposed event.
        using var reply = new ManualResetEventSlim();
        await using var road = new FakeServer { ForwardTo = Server.Address };
        road.CreateReply = (path, _) =>
        {
            if (path != "/Game/LeagueEnd") return null;
            // Holds the reply until the player has left for the party room, so that the loss only
            // shows when he is already there.
            reply.Wait();
            return "";
        };
        int won = Record.TotalLeagueWin;
        Fight(GameMaster.SceneType.LEAGUE);
        Seconds(0.1f);
        _ = Loop.TakeExpected(); // Otherwise the next frame would wait for the reply, which the test holds back.
        Master.ToConquestPartyRoom(); // As when he accepts an invitation.
        for (; Master.LoadedScene != GameMaster.SceneType.UIFLOW || !Master.isLoadingComplete; WaitForBackground())
            Seconds(FrameTime);
        reply.Set();
        // Long enough for a question to appear, if the game were to ask one after the empty reply.
        // A notice that the network is slow is allowed.
        Seconds(20);
        Assert.That(Loop.Scenes.Get<PopupMessage>().OrNull()?.Desc!.Text,
            Is.Null.Or.EqualTo(Lang.MSG("NetworkSlow")), "the player isn't asked anything");

        Nets.CONQUEST.Close(); // The server would refuse the result, because the player is in no party.
        ConquestGameManager.Instance.ConquestStart();
        ConquestGameManager.Instance.SelectStageId = 1;
        Master.RequestBattle(GameMaster.SceneType.CONQUEST, isStart: true);
        Until(() => BattleContext.IsOpen, "the battle of the conquest", step: 0.1f);
        Faults.Clear(); // The log contains the empty replies.
        road.CreateReply = (_, _) => null;
        Until(() => Record.TotalLeagueWin > won, "the victory counts", 20, step: 0.1f);
    }

    [Test]
    public async Task Match_of_a_series_whose_reply_was_lost_is_paid_once()
    {
        await Begin();
        await using var road = new FakeServer { ForwardTo = Server.Address };
        int started = 0;
        // The server has already handled the request when ChangeReply sees its answer, so the
        // second match has started there although the game never hears of it. The path is tested
        // first, so only starts of matches are counted.
        road.ChangeReply = (path, answer) => path == "/Game/LeagueStart" && ++started == 2 ? null : answer;
        var (tries, matches) = (Record.LeagueTry, Record.TotalLeague);
        Master.IncRetry(LineupManager.KIND.LEAGUE);
        Fight(GameMaster.SceneType.LEAGUE);
        // The first match is already over here, so an open battle that isn't over must be the
        // second.
        Until(() => !BattleContext.IsOver && BattleContext.IsOpen, "the second match", step: 0.1f);
        Until(() => BattleContext.IsOver, "its end", 120, step: 0.1f);
        SecondsOnline(0.5f);
        // Two matches need three requests, because the second start is repeated. Tries and matches
        // must still rise by only 2.
        Assert.That((Record.LeagueTry - tries, Record.TotalLeague - matches, started), Is.EqualTo((2, 2, 3)));
    }

    [Test]
    public async Task Match_that_the_player_has_never_seen_is_not_lost([Values] bool closesTheGame)
    {
        await Begin();
        await using var road = new FakeServer { ForwardTo = Server.Address };
        // Each answer to the start of a match is dropped, so the server may know of a match that
        // the player can't see.
        road.ChangeReply = (path, answer) => path == "/Game/LeagueStart" ? null : answer;
        var (gold, matches) = (UserData.Instance.Gold, Record.TotalLeague);
        Master.RequestBattle(GameMaster.SceneType.LEAGUE, isStart: true);
        Until(() => Ui.Reaches("Answers/No"), "the question whether to wait", step: 0.1f);
        if (closesTheGame) CloseAndStartAgain();
        else
        {
            Ui.Click("Answers/No");
            Until(() => Loop.Scenes.Current.Name == "StartFlow", "the first page", step: 0.1f);
        }
        road.ChangeReply = (_, answer) => answer;
        await Begin();
        Fight(GameMaster.SceneType.STAGE);
        SecondsOnline(0.5f);
        // The unseen match may not count, nor may it have cost gold. More gold than before is
        // accepted, because a battle of a tale is won in between.
        Assert.That((Record.TotalLeague, UserData.Instance.Gold >= gold), Is.EqualTo((matches, true)));

        EnterView(View.main);
        Fight(GameMaster.SceneType.LEAGUE);
        SecondsOnline(0.5f);
        Assert.That(Record.TotalLeague, Is.EqualTo(matches + 1), "the next match counts");
    }

    /// <summary>
    /// The moments are seconds from the touch that starts the chain attack to the back key, so the
    /// question opens at the very beginning, shortly after it, or late in the film.
    /// </summary>
    [TestCase(0.05f)]
    [TestCase(0.3f)]
    [TestCase(6)]
    public async Task Film_waits_for_the_question_whether_to_leave_and_decides_the_battle_afterwards(float moment)
    {
        const int Tale = 5;
        await Begin();
        // The last page of a tale, after which the heroes listen to the boss before they cheer.
        Change("elzurdo", static account => account.Stages.Find(static stage => stage.id == Tale)!.stage_now = 3);
        // The change was made only in the database, so a new login is needed before the game knows
        // of it.
        await Begin();
        Loop.View.HasWindow = true; // Otherwise, the interface isn't hidden during the film.
        int exp = UserData.Instance.Exp;
        Master.SetSelectedStage(Tale);
        Master.RequestBattle(GameMaster.SceneType.STAGE, isStart: true);
        Until(() => BattleContext.IsOpen && BattleContext.Units.boss != null
            && BattleContext.Display!.RaisedChainButton != null, "the boss lies on the ground", step: 0.1f);
        Seconds(0.3f);
        Ui.Click(BattleContext.Display!.RaisedChainButton!.Object);
        Seconds(moment);
        Ui.Press(Key.Back);
        Seconds(0.5f);
        Seconds(20);
        // After more than 20 seconds with the question open, the battle must still be undecided.
        // "No" then keeps the player in the battle, and the film can finish.
        Assert.That((BattleContext.IsOver, Ui.Reaches("Answers/No")), Is.EqualTo((false, true)));
        Tap("Answers/No");
        Until(() => BattleContext.IsOver, "the end of the film", step: 0.1f);
        SecondsOnline(0.5f);
        Assert.That((BattleContext.IsOver, Loop.Scenes.Get<PopupMessage>()), Is.EqualTo((true, (PopupMessage?)null)));
        Assert.That(UserData.Instance.Exp, Is.GreaterThan(exp));
        Until(() => IsResultShown, "the result", step: 0.1f);
    }

    /// <summary>Stores the unsent result in the file that older versions had for all accounts.</summary>
    static void StoreAsInOldVersion()
    {
        const string Name = nameof(UnsentResult);
        string file = Directory.GetFiles(FileInOutput.Folder, $"{Name}*.json").Single();
        // The account is the part of the file name after the prefix: "UnsentResult42.json" gives
        // "42".
        string account = Path.GetFileNameWithoutExtension(file)[Name.Length..];
        // Inserting at index 1 puts the property right after the opening brace, so {"A":1} becomes
        // {"Account":"42","A":1}. The comma requires that the object already has a property.
        File.WriteAllText(FileInOutput.pathForDocumentsFile($"{Name}.json"),
            File.ReadAllText(file).Insert(1, $"\"Account\":\"{account}\","));
        // If the new file stayed, the result could be sent from there, and the test would pass
        // without the old one being read.
        File.Delete(file);
    }

    /// <summary>Wins a match, and closes the game before the server has confirmed the result.</summary>
    /// <returns>Number of matches that the player has won before.</returns>
    async Task<int> WinUnconfirmedMatch()
    {
        await Begin();
        await using var road = new FakeServer { ForwardTo = Server.Address };
        road.CreateReply = (path, _) => path == "/Game/LeagueEnd" ? "" : null;
        int won = Record.TotalLeagueWin;
        Fight(GameMaster.SceneType.LEAGUE);
        // Once this question is open, the game has received the empty reply and still keeps the
        // result. Closing it earlier would leave open which of the two happened first.
        Until(() => Ui.Reaches("Answers/No"), "the question whether to wait", step: 0.1f);
        Faults.Clear(); // The log contains the empty replies.
        CloseAndStartAgain();
        return won;
    }

    /// <summary>
    /// Both conditions are needed, because the scene can already be the lobby's while it is still
    /// loading.
    /// </summary>
    void AwaitLobby() =>
        Until(() => Master.LoadedScene == GameMaster.SceneType.UIFLOW && Master.isLoadingComplete, "the lobby",
            step: 0.1f);

    /// <summary>Fights a battle until it is decided.</summary>
    void Fight(GameMaster.SceneType mode)
    {
        Master.SetSelectedStage(1);
        Master.RequestBattle(mode, isStart: true);
        // Returns at the decision and not when the result is shown, which leaves callers the gap
        // in which they close the game or lose a reply.
        Until(() => BattleContext.IsOpen && BattleContext.IsOver, "the end of the battle", 120, step: 0.1f);
    }
}
