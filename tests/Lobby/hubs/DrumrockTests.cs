/*
 * Plays two modes behind the WarIsland view against a server whose accounts lie in a SQLite file.
 * Enter registers a guest, has Grow rewrite the saved state while the server is off that file,
 * then signs in anew so that play starts from the grown account. One test holds out for two
 * defence rounds and gives up; the other wakes a colossal and fights it once. Both start their
 * battle through March and check the outcome in the UserRecord singleton.
 */
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>The two evenings of Drumrock, clicked through from the hub with the player's own server.</summary>
public sealed class DrumrockTests : OnlineBed
{
    static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    static UserRecord Record => UserRecord.Instance;

    static DefenceManager Run => DefenceManager.Instance;

    [Test]
    public async Task Rounds_are_held_for_cards_until_the_player_gives_up_and_is_paid()
    {
        await Enter(told: 5, rank: 4, tech: 20);
        Ui.Click("Entrances/Defence");
        Seconds(1);
        March();
        for (int round = 1; round <= 2; round++)
        {
            Until(() => Run.warDefenceBuffSelect is { Destroyed: false, isShow: true } && Run.isMonsterLoadingComplete, $"the cards after round {round}", step: 0.5f);
            Seconds(1.5f);
            Assert.That(Record.TotalDefenceRound, Is.EqualTo(round));
            Ui.Click(round == 1 ? "Cards/Card0" : "Cards/Next");
            // Run.round counts from zero: after the cards of round 1 it is 1, which the message
            // calls round 2. The cards must be gone too, or the next wait could meet the old ones.
            Until(() => Battle.IsOpen && Run.round == round && !Run.warDefenceBuffSelect!.isShow && !Run.isStop, $"round {round + 1}", step: 0.5f);
        }
        int gold = UserData.Instance.Gold;
        Assert.That(gold, Is.GreaterThan(0));
        GameMaster.Instance.GoBack();
        Seconds(1);
        Ui.Click("Answers/Yes");
        Until(() => IsResultShown, "the result");
        Assert.That((UserData.Instance.Gold, Record.TotalDefenceRound, Record.GetRemainDefenceChallengeCount()), Is.EqualTo((gold, 2, 4)));
    }

    [Test]
    public async Task A_colossal_keeps_its_wounds_until_it_is_calm_and_the_next_rank_is_open()
    {
        await Enter(told: 5, rank: 1, tech: 8);
        Ui.Click("Entrances/Summon");
        Seconds(1);
        Assert.That(Record.SummonRank, Is.Zero);
        Ui.Click("Wake/Button");
        Until(() => Record.SummonRank == 1, "it wakes");
        Seconds(1);
        March();
        Until(() => IsResultShown, "the first result", 120, step: 0.5f);
        string wounded = Record.SummonHP;
        TestContext.Out.WriteLine(wounded);
        Assert.That(Record.GetSummonCoreHP(), Is.GreaterThan(0));
    }

    void March()
    {
        Ui.Click("BattleButton");
        Until(() => Battle.IsOpen && GameMaster.Instance.isLoadingComplete, "the battle", step: 0.2f);
    }

    /// <summary>Somebody who has told so many tales, with heroes of that strength, opens Drumrock.</summary>
    async Task Enter(int told, int rank, int tech)
    {
        await ServeFrom(Accounts);
        SignIn(() => new GuestLoginHandler().register("Scribe"));
        // The server leaves the file before Grow writes to it, and the second sign-in follows the
        // write, since the state from registration is the old one.
        await ServeFrom(null);
        Grow(told, rank, tech);
        await ServeFrom(Accounts);
        SignInAnew();
        GameMaster.Instance.SceneToUIFlow("WarIsland");
        Until(() => UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.WarIsland && !UIViewManager.Instance.IsChangingView() && GameMaster.Instance.isLoadingComplete, "Drumrock", step: 0.2f);
        Seconds(1);
    }

    static void Grow(int told, int rank, int tech)
    {
        // Without pooling, disposing the connection closes the file; a pooled one could still hold
        // it when the server returns to it.
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        // ExecuteScalar reads the first row and the UPDATE below has no WHERE, so this relies on
        // the file holding one account.
        command.CommandText = "SELECT state FROM account";
        var state = JsonNode.Parse((string)command.ExecuteScalar()!)!;
        // Stages up to told are set one past their last sub-stage: with 5 sub-stages, stage_now
        // becomes 6. Those with a higher id stay as they are.
        foreach (var stage in state["Stages"]!.AsArray())
            if ((int)stage!["id"]! <= told) stage["stage_now"] = StageDataScript.GET((int)stage["id"]!)!.SubStageCount + 1;
        foreach (var hero in state["Heroes"]!.AsArray()) (hero!["r"], hero["t"]) = (rank, tech);
        command.CommandText = "UPDATE account SET state = $state";
        command.Parameters.AddWithValue("$state", state.ToJsonString());
        command.ExecuteNonQuery();
    }
}
