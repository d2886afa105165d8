/*
 * Plays conquests through a ConnectionProxy between game and server, and checks that victories,
 * gold and parties come out right after the proxy has cut the line, fallen silent or lost
 * messages. A test enters the conquests, sets out alone or with a friend, spoils the line at a
 * chosen moment and repairs it. It then compares what the game shows with the account that the
 * server has stored. The friend is a second player with a line of his own; he exists only after
 * MeetFriend and is advanced in Frame together with the player.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Conquests over a line that breaks. Everything counts once, and the screen shows what the server knows.
/// </summary>
public sealed class BrokenMarchTests : ConquestBed
{
    /// <summary>
    /// Set in Begin, after the server has started, and replaced in CloseAndSignIn.
    /// </summary>
    ConnectionProxy line = null!;
    /// <summary>
    /// Null until MeetFriend, so tests without a friend run with one player.
    /// </summary>
    OtherPlayer? friend;

    /// <summary>
    /// Covers the faults that keep the server's answers from the game, a silent line and lost
    /// replies.
    /// </summary>
    protected override bool IsLineGood => !line.IsSilent && !line.LosesReplies;

    /// <summary>
    /// The friend ends first, while the server can still be reached. The field is cleared because
    /// the fixture object is shared by the tests, and Frame would go on advancing a player who has
    /// ended.
    /// </summary>
    [TearDown]
    public async Task EndLine()
    {
        if (friend != null) await friend.End();
        friend = null;
        await line.DisposeAsync();
    }

    /// <summary>
    /// The seconds are added after the game has announced the end. The server removes players
    /// without a connection two minutes after it, so with 300 the player comes back when he has
    /// been removed. Both victories must be paid in either case.
    /// </summary>
    [TestCase(20)]
    [TestCase(300)]
    public async Task Victory_counts_although_the_line_was_away_until_after_the_end(int seconds)
    {
        await Enter();
        SetOutAlone();
        // This victory is won over a good line and the next one without any, so a reward for two
        // shows that both have counted.
        Fight(1);
        SetOut(1);
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
        LoseLine();
        Until(() => Loop.Scenes.Get<PopupAlarm>() is { } toast && toast.DescText.Text == Lang.MSG("CONQUEST_CUT"),
            "the player is told", step: 0.1f);
        // Moves the clock past the end of the conquest while the fight is still open.
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(1200);
        LeaveResult();
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup about the end of the conquest", step: 0.1f);
        Tap("Answers/Ok");
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(seconds);
        // Setting the clock only makes a jump. Here, frames run as well, so that game and server
        // can act on the new time before the line is back.
        Pass(5);
        RestoreLine();
        AwaitReward(2);
    }

    /// <summary>The server removes players without a connection two minutes after the end of the conquest.</summary>
    [Test]
    public async Task Victory_counts_although_the_line_breaks_during_a_fight_that_ends_after_the_conquest()
    {
        await Enter();
        SetOutAlone();
        Fight(1);
        SetOut(1);
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
        // At least 150 seconds after the end, which is beyond the two minutes that the server
        // waits for a lost player.
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(ConquestRanks.Length + 150);
        // The jump above concerns only the game's clock, and the server must be told of it.
        MoveServerClock();
        // No fault was set before. The break in this test is the cut that RestoreLine makes, after
        // which the game connects again.
        RestoreLine();
        LeaveResult();
        Confirm(Lang.MSG("CONQUEST_END"));
        AwaitReward(2);
    }

    /// <summary>The line is cut, or silent while the connection still seems open.</summary>
    [TestCase(true)]
    [TestCase(false)]
    public async Task Player_sees_that_a_new_party_waits_for_the_server(bool isCut)
    {
        await Enter();
        Tap("View/Create");
        // The fault comes between opening the question and answering it, so the request for the
        // party meets the bad line.
        if (isCut) LoseLine();
        else line.IsSilent = true;
        Tap("Answers/Yes");
        Until(() => Loop.Scenes.Get<HttpWating>() != null, "the loading circle", 2, step: 0.1f);
        // Without a cut, ending the silence is enough, and the same connection goes on.
        line.IsSilent = false;
        if (isCut) RestoreLine();
        AwaitRoom();
        Assert.That(Loop.Scenes.Get<HttpWating>() == null);
    }

    /// <summary>
    /// After 60 seconds, the conquest still runs, and the victory must appear on the map. After
    /// 3600, it is over, and only the reward can show that the victory has counted.
    /// </summary>
    [TestCase(60)]
    [TestCase(3600)]
    public async Task Victory_counts_although_the_game_was_closed_before_the_server_had_it(int seconds)
    {
        await Enter();
        SetOutAlone();
        SetOut(1);
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
        // The line goes before the result is left, so the server can't know of the victory when
        // the game closes. It can learn of it only from what the game has kept over the restart.
        LoseLine();
        LeaveResult();
        await CloseAndSignIn(seconds);
        EnterView(View.main);
        if (seconds < ConquestRanks.Length)
        {
            // The pattern matches a list with just one entry of 1, so a victory that is counted
            // twice would not pass.
            Until(() => ReadAccount().Conquest!.Wins is [1], "the server knows the victory", step: 0.1f);
            Until(() => March.Won == 1, "the victory on the map", step: 0.1f);
        }
        else Until(() => UserData.Instance.Gold == 10_000 - Price + Share, "the reward", step: 0.1f);
    }

    /// <summary>The leader expels the player while the line is away, after the fight or during it.</summary>
    [TestCase(true)]
    [TestCase(false)]
    public async Task Expelled_player_is_paid_for_what_he_has_won_before(bool isAfterFight)
    {
        await Enter();
        SetOutWithFriend();
        Fight(1);
        SetOut(1);
        Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
        // The connection still seems open, so the game goes on without hearing that the player is
        // expelled.
        line.IsSilent = true;
        if (isAfterFight) LeaveResult();
        // Do and Read run their code in the friend's game, where Party is the friend's view of the
        // party.
        friend!.Do(() => ConquestExile.REQ("Ada"));
        Until(() => friend.Read(() => Party.UserList.Count) == 1, "the player is expelled", step: 0.1f);
        if (!isAfterFight) LeaveResult();
        // On both paths, the fight is over by now, so the player's own map shows two victories,
        // although nothing has been paid yet.
        Assert.That((March.Won, ReadAccount().Gold), Is.EqualTo((2, 10_000 - Price)));
        line.IsSilent = false;
        // The cut makes the game connect anew, and so learn what it has missed.
        line.Cut();
        // A victory counts if it was won before the expulsion. If the fight ends after it, only
        // the first one is paid, although the map showed two.
        int won = isAfterFight ? 2 : 1;
        Until(() => UserData.Instance.Gold == 10_000 - Price + won * Share, "the reward", step: 0.1f);
        Confirm($"{Lang.MSG("CONQUEST_BANISH_OK")}\n{Lang.Format("CONQUEST_PAID_EARLY", won, won * Share)}");
        Assert.That(ReadAccount().Gold, Is.EqualTo(10_000 - Price + won * Share));
    }

    [Test]
    public async Task Victory_counts_although_the_server_could_not_store_it_at_first()
    {
        await Enter();
        SetOutAlone();
        using (var file = BackedUpDatabaseFile.Connect(Accounts))
        {
            // With the table gone under its name, the server fails when it stores the fight. The
            // old name returns once the fault is in the log.
            file.Run("ALTER TABLE march RENAME TO gone"); // The statistics of all fights.
            Fight(1);
            Until(() => !ServerLog.IsEmpty, "the fault", step: 0.1f);
            file.Run("ALTER TABLE gone RENAME TO march");
        }
        ServerLog.Clear();
        // There is no new fight, so the stored victory must come from a repeated attempt. A single
        // 1 shows that the attempts together count once.
        Until(() => ReadAccount().Conquest!.Wins is [1], "the server knows the victory", step: 1);
    }

    [Test]
    public async Task Wounds_of_a_boss_remain_although_the_line_breaks_during_the_next_fight()
    {
        // Places are counted from 1, so this one has index 3 in a list.
        const int Boss = 4;
        await Enter();
        SetOutAlone();
        Attack();
        int first = March.GetStageData(Boss)!.Health;
        Assert.That(first, Is.InRange(1, 99));
        // LoseLine runs after the fight has opened, so the wounds of this fight arise without a
        // connection.
        Attack(LoseLine);
        int second = March.GetStageData(Boss)!.Health;
        Assert.That(second, Is.LessThan(first));
        RestoreLine();
        Until(() => ReadAccount().Conquest!.Feet == 1, "the server knows the defeat", step: 0.1f);
        // Left holds what the boss has lost, not what remains: if his health is 70, the entry is
        // 30, and 100 - 30 gives 70 again.
        Assert.That((Healths(), 100 - ReadAccount().Conquest!.Left[Boss - 1][0]),
            Is.EqualTo((Expected(second), second)));
        await CloseAndSignIn(10);
        EnterView(View.main);
        // The map may not have the server's data at once, so the wait includes a wounded boss.
        Until(() => March.IsOnConquest && March.GetStageData(Boss)!.Health < 100, "the map", step: 0.1f);
        Assert.That(Healths(), Is.EqualTo(Expected(second)), "the wounds belong to the same place after a restart");

        void Attack(Action? during = null)
        {
            Until(() => Room.stagePanel.Active, "the map", step: 0.5f);
            int before = March.GetStageData(Boss)!.Health;
            SetOut(Boss);
            Until(() => BattleContext.IsOpen && GameMaster.Instance.isLoadingComplete, "the fight", step: 0.2f);
            during?.Invoke();
            // Health is in percent, so each attack must take more than ten points. From 100 and a
            // base of 5000, it waits for less than 4500. The boss may not be there yet, and then
            // the condition is false. It needs a health above 10 at the start.
            Until(() =>
                BattleContext.Units.GetSuperMonster().OrNull()?.Get<StageUnitStatus>() is { } boss
                && boss.GetCurrentHP() < boss.GetBaseHP() * (before - 10) / 100, "the boss is hurt", step: 0.5f);
            LeaveFight();
        }

        static IEnumerable<int> Healths() => March.StageData.Select(place => place.Health);

        // Six places, of which only the fourth is wounded. Wounds at a wrong place would fail the
        // comparison.
        static IEnumerable<int> Expected(int boss) => [100, 100, 100, boss, 100, 100];
    }

    /// <summary>The first bot joins 20 seconds after the party was founded, the countdown takes 6.</summary>
    [Test]
    public async Task No_game_sets_out_before_the_server([Range(13.4f, 14.6f, 0.3f)] float ready)
    {
        await Enter();
        MeetFriend();
        Tap("View/Create");
        Tap("Box/Secret");
        Tap("Answers/Yes");
        AwaitRoom();
        var founded = Loop.Clock.Utc;
        Invite("Momo");
        friend!.AcceptInvitation();
        // With a countdown of 6 seconds, pressing at 14 would end it at 20, just when the first
        // bot joins. The five values from 13.4 to 14.6 put the end between 19.4 and 20.6, on both
        // sides of that moment.
        Until(() => (Loop.Clock.Utc - founded).TotalSeconds > ready, "the moment");
        friend.Do(() => Party.OnClickReady());
        var games = new HashSet<(ConquestPartyManager.State, ConquestPartyManager.State)>();
        Until(() =>
        {
            // The server is asked first, so the states are only noted while the conquest hasn't
            // begun there.
            if (HasBegun()) return true;
            games.Add((Party.NowState, friend.Read(() => Party.NowState)));
            return false;
        }, "the start", step: 0.1f);
        const ConquestPartyManager.State Waiting = ConquestPartyManager.State.PartyIn;
        // The set must hold a single pair. If one game had left PartyIn before the server began, a
        // second pair would be in it.
        Assert.That(games, Is.EqualTo(new[] { (Waiting, Waiting) }));
        Until(() =>
            Party.NowState == ConquestPartyManager.State.Game
            && friend.Read(() => Party.NowState) == ConquestPartyManager.State.Game, "both games set out", 5, 0.1f);

        // A change that does nothing serves to read the account.
        bool HasBegun() => Change("ada", _ => { }).Conquest!.End != null;
    }

    /// <summary>
    /// Both players fight for twenty minutes. About once a minute, the line of one of them loses what is sent, is cut,
    /// or falls silent.
    /// </summary>
    [Test]
    public async Task Two_players_are_paid_for_all_victories_over_a_bad_line([Values(1, 2)] int seed)
    {
        await Enter();
        SetOutWithFriend();
        // The friend's listener is added inside his own game, so it hears the messages to him and
        // not those to the player.
        var (own, other) = (ListenForReward(), friend!.Read(ListenForReward));
        // A fixed seed gives the same faults and pauses in the same order, so a failure can be
        // repeated.
        var dice = new Random(seed);
        var bad = line;
        // Lies in the past, so the first poll already brings a fault.
        double next = 0;
        Until(() =>
        {
            if (Loop.Clock.RealNow >= next)
            {
                // Faults and good times take turns. If the line was bad, it is only repaired, and
                // a line is drawn that stays good until the next turn. A mere cut leaves no fault
                // behind, so another fault can follow it directly.
                bool wasBad = Repair(bad);
                bad = dice.Next(2) == 0 ? line : friend.Line;
                if (!wasBad) Spoil(bad, dice.Next(4));
                // Between 10 and 39 seconds, as Next excludes its upper limit.
                next = Loop.Clock.RealNow + dice.Next(10, 40);
            }
            PlayOn();
            friend.Continue();
            // The highest number is kept, since the map may show less, or nothing, when the
            // conquest has ended.
            own.Won = Math.Max(own.Won, March.Won);
            other.Won = Math.Max(other.Won, friend.Read(() => March.Won));
            return !Party.HasParty && !friend.Read(() => Party.HasParty);
        }, "the end of the conquest", 600, step: 0.5f);
        // The last fault may still be there, and the rewards couldn't arrive.
        Repair(bad);
        Until(() => own.Paid != null && other.Paid != null, "both rewards", step: 0.1f);
        TestContext.Out.WriteLine($"{own.Won} and {other.Won} victories");
        Assert.That((own.Paid, other.Paid), Is.EqualTo(((int?)own.Won, (int?)other.Won)));
        // Without enough victories, equal numbers would prove little.
        Assert.That(Math.Min(own.Won, other.Won), Is.GreaterThan(ConquestRanks.WinsForClass));
        Assert.That((UserData.Instance.Gold, ReadAccount().Gold), Is.EqualTo((GoldAfter(own.Won), GoldAfter(own.Won))));
        Assert.That((friend.Read(() => UserData.Instance.Gold), Change("momo", _ => { }).Gold),
            Is.EqualTo((GoldAfter(other.Won), GoldAfter(other.Won))));

        // Victories beyond WinsForFullReward bring no more gold, though they still count in the
        // number that is compared above.
        static int GoldAfter(int won) => 10_000 - Price + Math.Min(won, ConquestRanks.WinsForFullReward) * Share;

        static Victories ListenForReward()
        {
            var victories = new Victories();
            // Only the first payment is kept. A second one would show in the gold, which is
            // compared with GoldAfter.
            ConquestExit.Received += said => victories.Paid ??= said.won;
            return victories;
        }
    }

    /// <summary>Ends the fault of a line. Returns whether it had one.</summary>
    static bool Repair(ConnectionProxy line)
    {
        bool wasBad = line.IsSilent || line.LosesReplies || line.LosesRequests;
        line.IsSilent = line.LosesReplies = line.LosesRequests = false;
        // A message lost during the fault would still be awaited on the old connection, so the
        // game has to connect again.
        if (wasBad) line.Cut();
        return wasBad;
    }

    /// <summary>
    /// Takes 0 to 3. A cut is over at once, while the other faults last until Repair ends them.
    /// </summary>
    static void Spoil(ConnectionProxy line, int fault)
    {
        switch (fault)
        {
            case 0: line.Cut(); break;
            case 1: line.LosesReplies = true; break;
            case 2: line.LosesRequests = true; break;
            default: line.IsSilent = true; break;
        }
    }

    [Test]
    public async Task Invitation_and_its_answer_survive_a_broken_line()
    {
        await Enter();
        MeetFriend();
        friend!.FoundSecretParty();
        // The player's line still carries requests, and the friend has his own, so the server can
        // invite while the player hears nothing.
        LoseReplies();
        friend.InviteToParty("Ada");
        Until(() => friend.Read(() => Party.Asked.Count) == 1, "the server has invited the player", step: 0.1f);
        Assert.That(Loop.Scenes.Get<PopupAlarm>(), Is.Null);
        RestoreLine();
        OpenInvitation();
        LoseReplies();
        Tap("Answers/Yes");
        Pass(3);
        // His yes may have reached the server, but without its reply the game must neither enter
        // the party nor show the price as paid.
        Assert.That((Party.HasParty, UserData.Instance.Gold), Is.EqualTo((false, 10_000)));
        RestoreLine();
        AwaitRoom();
        // The price is taken once, although the answer may have been sent again.
        Assert.That((Party.UserList.Count, UserData.Instance.Gold), Is.EqualTo((2, 10_000 - Price)));
    }

    /// <summary>Otherwise the friend would be invited again and again, and the player told of each refusal.</summary>
    [Test]
    public async Task Friend_cannot_be_invited_twice_while_the_line_is_silent()
    {
        await Enter();
        MeetFriend();
        EnterAgain(); // The player is in the clan now.
        Create();
        Room.RightPanel.Open(ConquestRightPanel.PanelDivision.Invite);
        Until(() => Ui.Reaches("InvitePanel/Invite0"), "the friend can be invited", step: 0.1f);
        line.IsSilent = true;
        Tap("InvitePanel/Invite0");
        Tap("Answers/Yes");
        Pass(2);
        // The button must stay locked while the server's answer is missing.
        Assert.That(Loop.Scenes.Find("InvitePanel/Invite0")!.Get<Button>()!.Usable, Is.False);
        line.IsSilent = false;
        // The friend can only accept what has reached him, so the invitation sent into the silence
        // must arrive in the end.
        friend!.AcceptInvitation();
    }

    [Test]
    public async Task Friends_phrase_is_heard_once_although_the_line_was_away_and_the_notice_about_the_line_closes()
    {
        await Enter();
        SetOutWithFriend();
        Until(() => Room.stagePanel.Active, "the map", step: 0.1f);
        Say(1);
        Until(() => Heard() == MacroScript.GET(1)!.desc, "the first phrase", step: 0.1f);
        Say(1);
        // The same text twice can only be told apart by the gap between, which is short, hence the
        // finer steps.
        Until(() => Heard() == "", "the bubble closes for a moment", step: 0.05f);
        Until(() => Heard() == MacroScript.GET(1)!.desc, "the same phrase again", step: 0.05f);
        Until(() => Heard() == "", "the bubble closes", step: 0.1f);
        LoseLine();
        Tap("stagePanel/Stage1");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("CONQUEST_CUT")));
        // The friend speaks over his own line. Say waits until the server has the phrase, so it is
        // surely spoken before the player is back.
        Say(2);
        RestoreLine();
        Until(() => Heard() == MacroScript.GET(2)!.desc, "the phrase that was said meanwhile", step: 0.1f);
        Until(() => Loop.Scenes.Get<PopupMessage>() == null && !Room.Mask.Active, "the notice closes");
        Until(() => Heard() == "", "the bubble closes", step: 0.1f);
        // A second break, with nothing new said. The game must not take the phrase it has already
        // shown for a new one.
        LoseLine();
        RestoreLine();
        Pass(1);
        Assert.That(Heard(), Is.Empty, "a phrase isn't repeated");

        void Say(int phrase)
        {
            friend!.Do(() => ConquestMacroChat.REQ(phrase));
            Until(() => ReadParty().Phrases.Exists(said => said.Number == phrase), "the server knows the phrase",
                step: 0.1f);
        }

        static string Heard()
        {
            // The bubble belongs to the friend's place in the party. When it is closed, its text
            // doesn't count, and the result is empty.
            var bubble = Room.Members.Children[Place("Momo")].Part("MacroPanel");
            return bubble.Active ? bubble.Part<Label>("MacroText").Text : "";
        }
    }

    [Test]
    public async Task Declined_invitation_is_answered_although_the_line_is_away()
    {
        await Enter();
        MeetFriend();
        friend!.FoundSecretParty();
        friend.InviteToParty("Ada");
        OpenInvitation();
        LoseLine();
        Tap("Answers/No");
        // The server doesn't know of the refusal yet, so the friend still has an open invitation.
        Until(() => friend.Read(() => Party.Asked.Count) == 1, "the friend waits", step: 0.1f);
        RestoreLine();
        Until(() => friend.Read(() => Party.Asked.Count) == 0, "the answer", step: 0.1f);
        Pass(3);
        Assert.That(Loop.Scenes.Get<PopupAlarm>(), Is.Null, "the invitation doesn't appear again");
    }

    [Test]
    public async Task Player_is_told_that_the_line_is_gone_while_he_founds_or_searches_a_party()
    {
        await Enter();
        // The request is lost on a line that still looks open, before LoseLine cuts it. The room
        // can only open if the game asks again after the repair.
        line.LosesRequests = true;
        Tap("View/Create");
        Tap("Answers/Yes");
        LoseLine();
        Confirm(Lang.MSG("CONQUEST_CUT"));
        RestoreLine();
        AwaitRoom();
        // The party hasn't set out, so the price is repaid, and the search below starts with full
        // gold.
        Party.ExitParty();
        Confirm(Lang.Format("CONQUEST_REPAID", Price));
        Tap("View/Search");
        Tap("Answers/Yes");
        var search = Loop.Scenes.Get<ConquestPartySearchPopup>()!;
        Until(() => search.AverageTimeText.Text != "", "the search");
        LoseLine();
        // Kept to notice when the notice about the line gives way to another text.
        string told = search.AverageTimeText.Text;
        Assert.That(told, Is.EqualTo(Lang.MSG("CONQUEST_SEARCH_CUT")));
        RestoreLine();
        Until(() => search.AverageTimeText.Text != told, "the search goes on", step: 0.1f);
    }

    [Test]
    public async Task Party_that_is_left_without_a_line_does_not_end_the_next_one()
    {
        await Enter();
        Create();
        LoseLine();
        // The server can't hear this now. It is told after the repair, when a late exit could hit
        // the party that is founded next.
        Party.ExitParty();
        Until(() => UIViewManager.Instance.NowView() == View.WarIsland && !UIViewManager.Instance.IsChangingView(),
            "the war island view", step: 0.1f);
        RestoreLine();
        Confirm(Lang.Format("CONQUEST_REPAID", Price));
        Create();
        Pass(5);
        // Two parties were paid for and one was repaid, so the price is missing once.
        Assert.That((Party.HasParty, UserData.Instance.Gold, ReadAccount().Gold),
            Is.EqualTo((true, 10_000 - Price, 10_000 - Price)));
    }

    [Test]
    public async Task Cancelled_search_ends_in_no_party_and_costs_nothing()
    {
        await Enter();
        Tap("View/Search");
        Tap("Answers/Yes");
        Until(() => Party.NowState == ConquestPartyManager.State.Search, "the search");
        // The server hears the search and finds a party, but the game doesn't learn of it before
        // the player cancels.
        LoseReplies();
        Until(() =>
        {
            ConquestJoin.REQ(0); // As the game does when it has heard that the search goes on.
            return ReadAccount().Conquest != null;
        }, "the server has found a party", step: 1);
        Party.searchCancel();
        RestoreLine();
        // The server has given him a place, which it must take back when the game reports the
        // cancelled search.
        Until(() => ReadAccount().Conquest == null, "the server knows that the player doesn't come", step: 0.1f);
        Pass(3);
        Assert.That((Party.HasParty, UserData.Instance.Gold, ReadAccount().Gold), Is.EqualTo((false, 10_000, 10_000)));
    }

    protected override async Task Begin()
    {
        await StartServer(Accounts);
        // The server must run first, because the proxy needs its address.
        line = new ConnectionProxy(Server.Address);
        SignIn(() => new GuestLoginHandler().register("Ada"));
    }

    protected override void Frame()
    {
        base.Frame();
        friend?.Advance();
    }

    void MeetFriend()
    {
        // Gets base.Frame instead of Frame, which would advance the friend again from within. The
        // field is set last, so Frame leaves him alone until he has entered the conquests.
        var other = new OtherPlayer(Server.Address, "Momo", base.Frame, MoveServerClock);
        Change("momo", Grow);
        JoinClan("Momo");
        other.EnterConquests();
        friend = other;
    }

    void Create()
    {
        Tap("View/Create");
        Tap("Answers/Yes");
        AwaitRoom();
    }

    void SetOutAlone()
    {
        Create();
        // Nobody presses ready here; the party sets out by itself.
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.5f);
    }

    /// <summary>Begins a conquest in the party of a friend.</summary>
    void SetOutWithFriend()
    {
        MeetFriend();
        friend!.FoundSecretParty();
        friend.InviteToParty("Ada");
        OpenInvitation();
        Tap("Answers/Yes");
        AwaitRoom();
        Party.OnClickReady();
        Until(() => Party.NowState == ConquestPartyManager.State.Game, "the start of the conquest", step: 0.1f);
    }

    void LeaveResult()
    {
        Until(() => IsResultShown, "the result", 120, step: 0.5f);
        Seconds(9);
        Ui.Click("Exit");
        AwaitRoom();
    }

    /// <summary>
    /// Both directions are blocked before the cut, otherwise the game could connect again at once.
    /// </summary>
    void LoseLine()
    {
        (line.LosesRequests, line.LosesReplies) = (true, true);
        line.Cut();
        Until(() => !Nets.IsOpenConquest, "the connection is lost");
    }

    static ConquestParty ReadParty()
    {
        using var store = new AccountStore(Accounts);
        // Takes whichever party is found, so it suits tests in which just one exists.
        return store.RunTransaction(() => store.Parties.Find(static _ => true)!);
    }

    /// <summary>
    /// Requests still arrive, so the server acts while the game doesn't hear of it.
    /// </summary>
    void LoseReplies() => line.LosesReplies = true;

    /// <summary>
    /// Doesn't end a silence; tests that set IsSilent clear it themselves.
    /// </summary>
    void RestoreLine()
    {
        (line.LosesRequests, line.LosesReplies) = (false, false);
        line.Cut(); // Otherwise, an attempt to connect would wait for a lost reply.
        // Both waits are needed: the old connection may still look open and would satisfy the
        // second one at once.
        Until(() => !Nets.IsOpenConquest, "the old connection has ended");
        Until(() => Nets.IsOpenConquest, "a new connection", step: 0.1f);
    }

    /// <summary>Lets time pass for game and server.</summary>
    void Pass(float seconds)
    {
        var end = Loop.Clock.Utc.AddSeconds(seconds);
        Until(() => Loop.Clock.Utc >= end, "later", step: 0.1f);
    }

    async Task CloseAndSignIn(int later)
    {
        CloseAndStartAgain();
        Loop.Clock.Utc = Loop.Clock.Utc.AddSeconds(later);
        MoveServerClock();
        await line.DisposeAsync();
        // The new proxy starts without faults, so a line that was lost before the restart is good
        // again.
        line = new ConnectionProxy(Server.Address);
        SignIn(() => new GuestLoginHandler().login("", null, false));
    }

    /// <summary>Waits for a message, and closes it.</summary>
    void Confirm(string text)
    {
        // The whole text must match. Another message stays open, and the wait fails.
        Until(() => Loop.Scenes.Get<PopupMessage>() is { Desc: { } told } && told.Text == text, text, step: 0.1f);
        Tap("Answers/Ok");
    }

    void AwaitReward(int won)
    {
        // The game must show the gold first, then the message with the number of victories, and
        // the stored account must agree. Two victories give 10_000 - Price + 2 * Share.
        Until(() => UserData.Instance.Gold == 10_000 - Price + won * Share, "the reward", step: 0.1f);
        Confirm(Lang.Format("CONQUEST_PAID", won, won * Share));
        Assert.That(ReadAccount().Gold, Is.EqualTo(10_000 - Price + won * Share));
    }

    /// <summary>Victories of a player.</summary>
    sealed class Victories
    {
        /// <summary>Highest number on his map.</summary>
        public int Won { get; set; }

        /// <summary>Number for which the server has paid; null before.</summary>
        public int? Paid { get; set; }
    }
}
