/*
 * Starts the server as a process of its own, kills it while it handles the end of a battle, and
 * starts it again on the same data, eleven times in all. After each restart the battle must have
 * been paid entirely or not at all, and telling it again must bring the total to exactly one
 * payment. The temporary folder carries the account from one life to the next.
 */
using System.Diagnostics;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>The server's process dies whenever it likes.</summary>
public sealed class DeathTests
{
    const int Pay = 36; // For a battle that was lost.

    string folder = "";

    [SetUp]
    public void Begin() => folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;

    [TearDown]
    public void End() => Directory.Delete(folder, recursive: true);

    [Test]
    public void A_battle_that_was_just_being_counted_is_paid_once()
    {
        var chance = new Random(1);
        int gold = 0;
        var content = GameContent.Find();
        string log = WorldBattleTests.Told(content, content.Starters.Select(id => new HeroInfo { id = id, r = 1, t = 1, i = content.Heroes[id].Item }),
            isWon: false, seconds: 1);
        for (int life = 0; life <= 10; life++)
        {
            using var process = Serve(out var address);
            using var player = new Player(address);
            var reply = life == 0 ? player.Begin("Phoenix") : player.Return();
            if (life == 0) player.LiveFirstDay(content);
            if (life > 0) Assert.That((int)reply["gold"]! - gold, Is.EqualTo(0).Or.EqualTo(Pay), "all of it or nothing");

            // What the last life may have missed is told again, and the next battle is fought.
            if (life > 0) Assert.That((int)player.EndBattle("Game/StageEnd", log)["t_gold"]!, Is.EqualTo(gold + Pay));
            // Holds the gold after the retold battle. Whether the last life had paid 36 or 0, the
            // total is now the old one plus 36.
            gold += life > 0 ? Pay : (int)reply["gold"]!;
            player.AskSecretly("Game/StageStart", new { stage_id = 1 });
            var ending = Task.Run(() => player.EndBattle("Game/StageEnd", log));
            // Waits 0 to 11 milliseconds, so that the kill hits different moments of the request.
            Thread.Sleep(chance.Next(12));
            process.Kill();
            process.WaitForExit();
            // WhenAny completes without throwing even if the request failed with the connection;
            // waiting for the request itself would throw.
            Task.WhenAny(ending).Wait(); // With or without an answer.
        }
    }

    Process Serve(out Uri address)
    {
        var start = new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Fablemarch.Server.dll")]) { RedirectStandardOutput = true };
        // Both variables lead the server's application data into the test's folder, whichever the
        // platform uses.
        start.Environment["XDG_CONFIG_HOME"] = start.Environment["APPDATA"] = folder;
        var process = Process.Start(start)!;
        // Blocks until the server has printed its first line, whose fifth word is the address.
        address = new Uri(process.StandardOutput.ReadLine()!.Split(' ')[4].TrimEnd(';'));
        return process;
    }
}
