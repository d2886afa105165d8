using System.Text.Json.Nodes;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests in which a player takes part in conquests.</summary>
public abstract class ConquestBed : AccountBed
{
    protected const int Price = 2000;

    /// <summary>Both ends of the game's conquest connection.</summary>
    (TextSocket Game, TextSocket Server)? ends;

    /// <summary>Gold for each battle won.</summary>
    protected static int Share { get; } =
        GameContent.Find().Economy.conquest.gold_by_rank[0] / ConquestRanks.WinsForFullReward;

    private protected static ConquestPartyManager Party => ConquestPartyManager.Instance;

    protected static ConquestGameManager March => ConquestGameManager.Instance;

    protected static ConquestMainView Room =>
        UIViewManager.Instance.GetUIView(View.conquest_main)!.Object.Get<ConquestMainView>()!;

    /// <summary>Whether all messages arrive. Otherwise nobody can wait for them.</summary>
    protected virtual bool IsLineGood => true;

    /// <summary>
    /// Waits also for the messages of the conquest. Otherwise the time of the game would run ahead of them on a busy
    /// machine.
    /// </summary>
    protected override void WaitForReplies()
    {
        base.WaitForReplies();
        if (!IsLineGood || !Nets.IsOpenConquest) return;
        if (Nets.CONQUEST.Socket is not { Sent: > 0 } socket) return; // The login comes first.
        SpinWait.SpinUntil(() => socket.IsClosed || AreHandled(), TimeSpan.FromSeconds(5));

        bool AreHandled()
        {
            if (ends?.Game != socket)
            {
                if (FindOtherEnd() is not { } found) return false;
                ends = (socket, found);
            }
            var other = ends.Value.Server;
            return other.Handled == socket.Sent && socket.Handled == other.Sent;
        }

        TextSocket? FindOtherEnd()
        {
            try
            {
                return Server.Dispatcher.WebSocketEndpoint.FindSocket(ChannelKind.Party, "ada");
            }
            catch (InvalidOperationException)
            {
                return null; // The server has just ended. The game notices this at any moment.
            }
        }
    }

    /// <summary>Restarts the server at the same address.</summary>
    protected async Task Restart()
    {
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        Until(() => !Nets.CONQUEST.IsOpen, "the connection is lost");
        await StartServer(Accounts, port);
    }

    private protected static int Place(string nickname) =>
        Party.UserList.FindIndex(member => member.nickname == nickname);

    /// <summary>Connects another player of the own clan who may join the lowest rank.</summary>
    private protected async Task<TestConnection> Come(Player player, string nickname = "Momo")
    {
        player.Register(nickname);
        Change(nickname.ToLowerInvariant(), Grow);
        JoinClan(nickname);
        var connection = await TestConnection.Open(player.SignIn(), "ConquestLogin");
        await connection.Receive("ConquestLogin");
        return connection;
    }

    /// <summary>Puts a player into the own clan. Only its members can be invited.</summary>
    protected void JoinClan(string nickname)
    {
        using var store = new AccountStore(Accounts);
        store.RunTransaction(() =>
        {
            var clan = store.Clans.Find(clan => clan.Name == "OddSocks");
            if (clan == null)
                store.Clans.Add(clan = new()
                {
                    Name = "OddSocks", Founded = Loop.Clock.Utc,
                    Members = [new() { Id = store.FindSummary("ada")!.Id, Grade = Grade.Captain }],
                });
            clan.Members.Add(new() { Id = store.FindSummary(nickname)!.Id });
            return true;
        });
    }

    private protected static async Task<JsonNode> Ask(TestConnection ear, string message, object? payload = null)
    {
        await ear.SendMessage(message, payload ?? new { });
        return await ear.Receive(message);
    }

    private protected static void Grow(Account account)
    {
        account.Gold = 10_000;
        account.Heroes.ForEach(hero => (hero.r, hero.t) = (80, 80));
        account.Lineups[5].line_up[0] = string.Join(',', account.Heroes.Take(5).Select(hero => hero.id));
        for (int tale = 1; tale <= SummonRanks.UnlockStage; tale++)
            account.Stages[tale - 1].stage_now = StageDataScript.GET(tale)!.SubStageCount + 1;
    }

    protected void SetOut(int place)
    {
        Seconds(0.5f);
        if (place > 1) // A look at a completed stage must not disable the start button of the next one.
        {
            Tap($"stagePanel/Stage{place - 1}");
            Tap("StageDetail/Close");
        }
        Tap($"stagePanel/Stage{place}");
        Tap("StageDetail/HeroLineupController/BattlePanel/BattleButton");
    }

    protected void OpenInvitation()
    {
        Until(() => Loop.Scenes.Get<PopupAlarm>() != null, "the invitation", step: 0.1f);
        Seconds(1);
        Tap("PopupAlarm/Okbutton");
    }

    protected void Invite(string nickname)
    {
        Party.InviteUser(nickname);
        Tap("Answers/Yes");
    }

    /// <summary>
    /// Does the next thing that a player does who wants to win as many fights as possible: chooses a place, fights, and
    /// confirms what he is told.
    /// </summary>
    protected void PlayOn()
    {
        if (IgnoreClicks.isOn || !GameMaster.Instance.isLoadingComplete) return;
        if (Loop.Scenes.Get<PopupMessage>() != null) Press("Answers/Ok");
        else if (BattleContext.IsOpen) Press(IsResultShown ? "Exit" : "Next");
        else if (!UIViewManager.IsOpen || UIViewManager.Instance.IsChangingView()) return;
        else if (UIViewManager.Instance.NowView() != View.conquest_main) Press("PopupAlarm/Okbutton");
        else if (Room.StageDetail.Object.Active) Press("StageDetail/HeroLineupController/BattlePanel/BattleButton");
        else if (Room.stagePanel.Active && !Room.Mask.Active && !March.IsOver
            && Array.Find(March.StageData, place => !place.IsComplete) is { } next)
        {
            Press($"stagePanel/Stage{next.id}");
        }

        void Press(string button)
        {
            if (Loop.Scenes.Find(button) is { ActiveInScene: true } && Ui.Reaches(button)) Ui.Click(button);
        }
    }

    /// <summary>Opens the stage, fights, and returns to the map.</summary>
    protected void Fight(int place)
    {
        Until(() => Room.stagePanel.Active, "the map", step: 0.5f);
        SetOut(place);
        Until(() =>
        {
            var run = DefenceManager.Instance;
            if (run.isMonsterLoadingComplete && run.selectedIndex < 0
                && run.warDefenceBuffSelect is { Destroyed: false, isShow: true, Cards.Active: true })
            {
                Ui.Click("Next");
            }
            return IsResultShown;
        }, $"the result of stage {place}", 120, step: 0.5f);
        Seconds(9);
        Ui.Click("Exit");
        AwaitRoom();
    }

    /// <summary>Leaves a fight before its end, which counts as a defeat.</summary>
    protected void LeaveFight()
    {
        Until(() =>
        {
            if (Ui.Reaches("Answers/Yes")) return true;
            GameMaster.Instance.GoBack(); // The first call may only close a message.
            return false;
        }, "the question", step: 0.5f);
        Ui.Click("Answers/Yes");
        AwaitRoom();
    }

    protected void AwaitRoom()
    {
        Until(() =>
            UIViewManager.IsOpen
                && GameMaster.Instance.isLoadingComplete
                && UIViewManager.Instance.NowView() == View.conquest_main
                && !UIViewManager.Instance.IsChangingView(),
            "the conquest view", step: 0.2f);
        Seconds(0.5f);
    }

    /// <summary>Opens the conquest view with five strong heroes and the first stages completed.</summary>
    protected async Task Enter()
    {
        await Begin();
        Change("ada", Grow);
        EnterAgain();
    }

    /// <summary>Signs in to the changed account, and opens the conquest view.</summary>
    protected void EnterAgain()
    {
        DiscardDataAndSignIn();
        EnterView(View.WarIsland);
        Ui.Click("Scenes/ConquestPlace");
        Until(() => Nets.IsOpenConquest, "the connection", step: 0.1f);
        SecondsOnline(1);
    }
}
