using System.Diagnostics;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>The process of the server is killed at random moments.</summary>
public sealed class ServerCrashTests
{
    const int Pay = 36; // Gold for a lost battle.

    string folder = "";

    [SetUp]
    public void Begin() => folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;

    [TearDown]
    public void End() => Directory.Delete(folder, recursive: true);

    [Test]
    public void Battle_interrupted_by_a_server_crash_is_paid_once()
    {
        var chance = new Random(1);
        int gold = 0;
        var content = GameContent.Find();
        string log = WorldBattleTests.Told(content,
            content.Starters.Select(id => new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item }),
            isWon: false, seconds: 1);
        for (int life = 0; life <= 10; life++)
        {
            using var process = Serve(out var address);
            using var player = new Player(address);
            var reply = life == 0 ? player.Register("Phoenix") : player.SignIn();
            if (life == 0) player.CompleteTutorial(content);
            if (life > 0)
                Assert.That((int)reply["gold"]! - gold, Is.EqualTo(0).Or.EqualTo(Pay),
                    "the battle is counted completely or not at all");

            // Sends the last battle again, in case the killed server didn't count it, and starts the next one.
            if (life > 0)
            {
                bool isCounted = (int)reply["gold"]! > gold;
                Assert.That((int?)player.EndBattle("Game/StageEnd", log)["t_gold"],
                    Is.EqualTo(isCounted ? null : gold + Pay));
            }
            gold += life > 0 ? Pay : (int)reply["gold"]!;
            player.AskEncrypted("Game/StageStart", new { stage_id = 1 });
            // The server would refuse the result of a battle that has just begun.
            using (var store = new AccountStore(Path.Combine(folder, "fablemarch", GameServer.AccountsFile)))
                store.RunTransaction(() => store.ByNickname("Phoenix")!.Battle!.Begun -= TimeSpan.FromMinutes(1));
            var ending = Task.Run(() => player.EndBattle("Game/StageEnd", log));
            Thread.Sleep(chance.Next(12));
            process.Kill();
            process.WaitForExit();
            Task.WhenAny(ending).Wait(); // The request ends with a reply or with an exception.
        }
    }

    Process Serve(out Uri address)
    {
        var start = new ProcessStartInfo("dotnet",
            [Path.Combine(AppContext.BaseDirectory, "Fablemarch.Server.dll")]) { RedirectStandardOutput = true };
        start.Environment["XDG_CONFIG_HOME"] = start.Environment["APPDATA"] = folder;
        var process = Process.Start(start)!;
        address = new Uri(process.StandardOutput.ReadLine()!.Split(' ')[4].TrimEnd(';'));
        return process;
    }
}
