using System.Globalization;
using System.Text.Json;
using Fablemarch.Server;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A player who comes each day to a device whose clock jumps and whose disk fails. A normal run plays one short day;
/// <c>BAD=30 dotnet test tests/Lobby --filter BadMachineTests</c> plays 30.
/// </summary>
public sealed class BadMachineTests : RoutineBed
{
    /// <summary>By how many hours the clock jumps on each day.</summary>
    static readonly int[] jumps = [5, -3, 49, -25, -1, 30, -55, 12, 170, -170];

    /// <summary>
    /// By how many days the clock is wrong during one start, as after an empty battery or a mistyped date.
    /// </summary>
    static readonly int[] slips = [-8766, 61, 400, -30];

    static readonly int days = int.TryParse(Environment.GetEnvironmentVariable("BAD"), CultureInfo.InvariantCulture,
        out int number) ? number : 1;

    [Test]
    public async Task Jumping_clock_and_occasional_write_errors_lose_nothing()
    {
        await StartTutorial("eng", seed: 11, Accounts);
        ExecuteSql(
            "CREATE TRIGGER fails BEFORE UPDATE ON account WHEN random() % 50 = 0 BEGIN SELECT RAISE(ABORT, 'the disk fails'); END");
        DisturbRequests(int.MaxValue);
        string? held = null;
        for (; Day <= days; ContinueNextDay())
        {
            held = BlockNextFile(held);
            FollowBadges();
            BuyHeroAndOpenBalls();
            UpgradeHeroes();
            PlayStages(pages: 4);
            Jump(jumps[(Day - 1) % jumps.Length]);
            FollowBadges();
            Fight(1, "League");
            Fight(1, "WarislandButton", "Entrances/Defence");
            OpenTimeBoxes();
            RestartGame();
        }
        ReturnToMainView();
        ExecuteSql("DROP TRIGGER fails");
        if (held != null) Directory.Delete(held);
        await StartServer(Accounts);
        RestartGame();
        Assert.That(Server.RestoredFrom, Is.Null);
        Assert.That(ServerLog, Is.All.Contains("the disk fails"));
        ServerLog.Clear();
        // The disk hasn't stored that the player has seen some new things, so their badges appear again.
        Assert.That(
            ReportedFaults.Keys.Where(static text => !text.StartsWith("the badge at", StringComparison.Ordinal)),
            Is.Empty);
    }

    [Test]
    public async Task Starts_with_a_wrong_clock_lose_no_progress_and_pay_nothing_twice()
    {
        await StartTutorial("eng", seed: 12, Accounts);
        for (; Day <= Math.Max(2, days); ContinueNextDay())
        {
            FollowBadges();
            PlayStages(pages: 4);
            Fight(1, "League");
            FollowBadges();
            string before = DescribeProgress();
            int slip = slips[(Day - 1) % slips.Length] * 24;
            string[] paid = [.. Enumerable.Range(0, 3).Select(_ =>
            {
                Jump(slip);
                RestartGame();
                FollowBadges();
                Jump(-slip);
                RestartGame();
                return CountRewards();
            })];
            // The first start is not compared: it may collect rewards that the player had overlooked.
            Assert.That((DescribeProgress(), paid[2]), Is.EqualTo((before, paid[1])), $"day {Day}, {slip} hours");
        }
        Assert.That(ReportedFaults, Is.Empty);
    }

    /// <summary>The progress that a wrong clock must not reset.</summary>
    static string DescribeProgress()
    {
        var kept = Change("ada", static _ => { });
        return JsonSerializer.Serialize(new
        {
            Season = LeagueSeason.Points(kept), kept.Events.Running, kept.Events.JpnWords, kept.Events.RewardedStages,
            kept.Events.Bingo.Sewn,
            kept.Events.JoeTrade,
            kept.Today.WorldMissions, kept.Today.MissionsPaid,
        });
    }

    /// <summary>How often the player got each reward that exists once a day or once per event.</summary>
    static string CountRewards() =>
        string.Join(' ', RecordManager.Instance.History.CountBy(static entry => entry.place).Where(static pair =>
            pair.Key is RewardPlace.Attendance or RewardPlace.Mission or RewardPlace.JpnEventWorldClear
                or RewardPlace.JpnEventWord
                or RewardPlace.StageWeekMission));

    void Jump(int hours)
    {
        Time.Off += TimeSpan.FromHours(hours);
        ContinueAt(Loop.Clock.Utc.AddHours(hours));
    }

    /// <summary>
    /// Makes another of the game's own files unwritable each day: a folder takes the name of its temporary file.
    /// </summary>
    string BlockNextFile(string? last)
    {
        if (last != null) Directory.Delete(last);
        string[] files = [.. Directory.GetFiles(FileInOutput.Folder, "*.copy")
            .Where(file => !file.StartsWith(Accounts, StringComparison.Ordinal)).Order()];
        string held = files[Day % files.Length].Replace(".copy", ".new", StringComparison.Ordinal);
        Directory.CreateDirectory(held);
        return held;
    }

    static void ExecuteSql(string sql)
    {
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }
}
