/*
 * Plays the first stage over the network and checks that the game and the server's database hold
 * the same account. Known reads the values in the game's memory and Kept those in the database
 * file. Both hand them to Told in the same order, so one text comparison covers them together. The
 * server must run before the sign-in, and the missions must be fetched before Known reads them.
 * Two tests put a FakeServer in between, which forwards requests and damages some of the replies.
 */
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Game.Tests;

/// <summary>A new player plays the first stage with a server.</summary>
public sealed class FirstStageTests : OnlineBed
{
    const int MostBattles = 12; // Heroes who are never upgraded lose some battles.

    static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    [Test]
    public async Task First_stage_can_be_completed_and_game_and_server_agree_after_each_battle()
    {
        await StartServer(Accounts, dice: new(1));
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        AskForMissions();

        GameMaster.Instance.SetSelectedStage(1);
        GameMaster.Instance.SceneToWorldWithQuestion();
        // Battle 12 may still complete the stage. If it doesn't, the limit below fails the test,
        // so the loop can't go on forever.
        for (int battles = 1; ; battles++)
        {
            Until(() => IsResultShown, $"the result of battle {battles}", 60, step: 0.5f);
            Assert.That(Known(), Is.EqualTo(Kept()));
            Assert.That(UserRecord.Instance.TotalWorld, Is.EqualTo(battles));
            if (UserData.Instance.IsCompletedStage(1)) break;
            Assert.That(battles, Is.LessThan(MostBattles), "the first heroes are strong enough for the first stage");
            Seconds(1.5f);
            // After a defeat the advice is shown first.
            Ui.Click(
                BattleContext.Field.ResultUIManager!.Object.Find("Campfire")!.Active
                    ? "Advice/Buttons/RetryButton"
                    : "Start");
            // Without this wait, the next pass would take the old result for that of the new
            // battle.
            Until(() => !IsResultShown, "the next battle");
        }
        Assert.That((UserData.Instance.BallSuper, UserData.Instance.IsOwnSpray(1)), Is.EqualTo((4, true)));

        // The game's copy is thrown away, so equal texts show that the server's data is enough to
        // restore the account.
        string before = Known();
        DiscardDataAndSignIn();
        AskForMissions();
        Assert.That(Known(), Is.EqualTo(before));
    }

    [Test]
    public async Task Battle_counts_once_however_often_its_reply_is_damaged()
    {
        await StartServer(Accounts);
        int torn = 0;
        await using var road = new FakeServer { ForwardTo = Server.Address };
        // Cuts the first five replies to StageEnd at 0, 1/5, 2/5, 3/5 and 4/5 of their length, for
        // example after 0, 20, 40, 60 and 80 of 100 characters. The sixth passes whole, because
        // torn is 5 by then.
        road.ChangeReply = (path, answer) =>
            path.EndsWith("StageEnd", StringComparison.Ordinal) && torn < 5
                ? answer[..(answer.Length * torn++ / 5)]
                : answer;
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        AskForMissions();

        GameMaster.Instance.SetSelectedStage(1);
        GameMaster.Instance.SceneToWorldWithQuestion();
        Until(() => IsResultShown, "the result");
        Assert.That((Known(), UserRecord.Instance.TotalWorld, torn), Is.EqualTo((Kept(), 1, 5)));
    }

    [Test]
    public async Task Damaged_replies_never_stop_a_battle_and_game_and_server_agree_afterwards()
    {
        await StartServer(Accounts);
        await using var road = new FakeServer { ForwardTo = Server.Address };
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        AskForMissions();
        var chance = new Random(5);
        int spoilt = 0;
        road.ChangeReply = (path, answer) =>
        {
            // Of six equally likely draws, 0 to 3 replace or shorten the reply, and 4 and 5 let it
            // through. Replies to paths with other endings stay whole.
            string arrives = !path.EndsWith("Start", StringComparison.Ordinal)
                && !path.EndsWith("End", StringComparison.Ordinal) ? answer
                : chance.Next(6) switch
                {
                    0 => "",
                    1 => answer[..chance.Next(answer.Length)],
                    2 => """{"E":"51"}""",
                    3 => "<html>busy</html>",
                    _ => answer,
                };
            if (arrives != answer) spoilt++;
            return arrives;
        };

        double next = 0;
        for (int battle = 1; battle <= 6; battle++)
        {
            Until(() => GoOn(battle), $"the result of battle {battle}", 120, step: 0.5f);
            Assert.That(Known(), Is.EqualTo(Kept()));
        }
        Assert.That(spoilt, Is.GreaterThan(4));
        Faults.Clear();

        // Takes at most one action per call, since Until polls it. An open message is answered
        // first, because it would otherwise stay in the way. While the count of battles is still
        // short of the wanted one and nothing is loading or being fought, the stage is started
        // again, so a battle whose start failed is simply retried.
        bool GoOn(int battle)
        {
            if (Loop.Scenes.Get<PopupMessage>() != null)
                Ui.Click(Loop.Scenes.Find("Answers/Yes") is { ActiveInScene: true } ? "Answers/Yes" : "Answers/Ok");
            else if (UserRecord.Instance.TotalWorld == battle) return IsResultShown;
            else if (GameMaster.Instance.isLoadingComplete
                && (IsResultShown || GameMaster.Instance.LoadedScene != GameMaster.SceneType.STAGE)
                && Loop.Clock.RealNow > next)
            {
                next = Loop.Clock.RealNow + 8; // Requests within a few seconds would be refused.
                GameMaster.Instance.SetSelectedStage(1);
                GameMaster.Instance.SceneToWorldWithQuestion();
            }
            return false;
        }
    }

    void AskForMissions()
    {
        TimeUpdate.isLoginUpdateComplete = false; // The first update after a login isn't treated as a new day.
        TimeUpdate.Request(null);
        Until(() => UserRecord.Instance.WorldMissionList is [not null, ..], "the missions of the week");
    }

    /// <summary>Account data in the game.</summary>
    static string Known()
    {
        var (user, record) = (UserData.Instance, UserRecord.Instance);
        return Told(
            [user.Gold, user.Chip, user.Ball, user.BallSuper, user.Exp, user.GetStageNow(1)],
            [record.TotalWorld, record.TotalWorldWin, record.TotalWorldKill, record.TotalWorldDeath, record.DailyWorld,
                record.DailyWorldWin,
                record.ExpWorldWin],
            record.WorldMissionList.Select(mission => mission!.c), user.GetAllItems(), user.GetAllMods(),
            user.GetAllSprays());
    }

    /// <summary>Account data in the database of the server.</summary>
    static string Kept()
    {
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        // ExecuteScalar reads only the first row, so the database has to hold a single account.
        command.CommandText = "SELECT state FROM account";
        var state = JsonNode.Parse((string)command.ExecuteScalar()!)!;
        // Numbers in a path are positions in an array: "Stages/0/stage_now" reads
        // state["Stages"][0]["stage_now"].
        int Of(string path) =>
            (int)path.Split('/')
                .Aggregate(state, (node, name) => int.TryParse(name, out int at) ? node[at]! : node[name]!);
        Dictionary<int, int> Stock(string name) =>
            state[name]!.AsObject().ToDictionary(pair => int.Parse(pair.Key), pair => (int)pair.Value!);
        return Told(
            [Of("Gold"), Of("Chip"), Of("Ball"), Of("BallSuper"), Of("Exp"), Of("Stages/0/stage_now")],
            [Of("Records/t_w"), Of("Records/t_w_w"), Of("Records/t_w_k"), Of("Records/t_w_d"), Of("Records/d_w"),
                Of("Records/d_w_w"), Of("Wins/w_n_w")],
            state["Today"]!["WorldMissions"]!.AsArray().Select(mission => (int)mission!["c"]!), Stock("Items"),
            Stock("Mods"), Stock("Sprays"));
    }

    /// <summary>
    /// Stocks are sorted by key, because the game and the database may list them in different
    /// orders: 2→1, 1→4 becomes "[1, 4] [2, 1]". Missions keep their order, so a different order
    /// counts as a difference.
    /// </summary>
    static string Told(int[] account, int[] records, IEnumerable<int> missions, params Dictionary<int, int>[] things) =>
        $"account {string.Join(' ', account)}; records {string.Join(' ', records)}; missions {string.Join(' ', missions)}; things {string.Join(" | ", things.Select(stock => string.Join(' ', stock.OrderBy(pair => pair.Key))))}";
}
