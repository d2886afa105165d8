using System.Globalization;
using System.Text.Json;
using Fablemarch.Server;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>Somebody comes each day to a machine whose clock jumps and whose disk fails. A short day each time; <c>BAD=30
/// dotnet test tests/Lobby --filter BadMachineTests</c> lives through so many.</summary>
public sealed class BadMachineTests : HabitBed
{
    /// <summary>By how many hours the clock jumps from one day to the next.</summary>
    static readonly int[] jumps = [5, -3, 49, -25, -1, 30, -55, 12, 170, -170];

    /// <summary>By how many days it is wrong for one start: a battery is empty, or a finger has slipped.</summary>
    static readonly int[] slips = [-8766, 61, 400, -30];

    static readonly int days = int.TryParse(Environment.GetEnvironmentVariable("BAD"), CultureInfo.InvariantCulture, out int number) ? number : 1;

    [Test]
    public async Task A_clock_that_jumps_and_each_fiftieth_write_that_fails_cost_nothing()
    {
        await Arrive("eng", seed: 11, Accounts);
        Spoil("CREATE TRIGGER fails BEFORE UPDATE ON account WHEN random() % 50 = 0 BEGIN SELECT RAISE(ABORT, 'the disk fails'); END");
        Lose(int.MaxValue);
        string? held = null;
        for (; Day <= days; Sleep())
        {
            held = Hold(held);
            LookRound();
            VisitYarnHouse();
            Raise();
            Tell(pages: 4);
            Jump(jumps[(Day - 1) % jumps.Length]);
            LookRound();
            Fight(1, "League");
            Fight(1, "WarislandButton", "Entrances/Defence");
            OpenBoxes();
            BeginAnew();
        }
        GoHome();
        Spoil("DROP TRIGGER fails");
        if (held != null) Directory.Delete(held);
        await ServeFrom(Accounts);
        BeginAnew();
        Assert.That(Server.BackAt, Is.Null);
        Assert.That(ServerLog, Is.All.Contains("the disk fails"));
        ServerLog.Clear();
        Assert.That(Complaints.Keys.Where(static one => !one.StartsWith("the mark at", StringComparison.Ordinal)), Is.Empty); // What the disk refused still waits for him.
    }

    [Test]
    public async Task Starts_with_a_wrong_clock_cost_no_season_event_or_favour_and_pay_nothing_twice()
    {
        await Arrive("eng", seed: 12, Accounts);
        for (; Day <= Math.Max(2, days); Sleep())
        {
            LookRound();
            Tell(pages: 4);
            Fight(1, "League");
            LookRound();
            string before = Begun();
            int slip = slips[(Day - 1) % slips.Length] * 24;
            string[] paid = [.. Enumerable.Range(0, 3).Select(_ =>
            {
                Jump(slip);
                BeginAnew();
                LookRound();
                Jump(-slip);
                BeginAnew();
                return Paid();
            })];
            Assert.That((Begun(), paid[2]), Is.EqualTo((before, paid[1])), $"day {Day}, {slip} hours"); // Once he may have overlooked something.
        }
        Assert.That(Complaints, Is.Empty);
    }

    /// <summary>What he would lose who had to begin it anew.</summary>
    static string Begun()
    {
        var kept = Change("ada", static _ => { });
        return JsonSerializer.Serialize(new
        {
            Season = LeagueSeason.Points(kept), kept.Events.Running, kept.Events.JpnWords, kept.Events.RewardedStages, kept.Events.Bingo.Sewn,
            kept.Events.JoeTrade,
            kept.Today.WorldMissions, kept.Today.MissionsPaid,
        });
    }

    /// <summary>How often he was given something that is there once a day, or once an event.</summary>
    static string Paid() => string.Join(' ', RecordManager.Instance.History.CountBy(static entry => entry.place).Where(static one =>
        one.Key is RewardPlace.Attendance or RewardPlace.Mission or RewardPlace.JpnEventWorldClear or RewardPlace.JpnEventWord
            or RewardPlace.StageWeekMission));

    void Jump(int hours)
    {
        Time.Off += TimeSpan.FromHours(hours);
        ComeBack(Loop.Clock.Utc.AddHours(hours));
    }

    /// <summary>Each day another of the game's own files cannot be written.</summary>
    string Hold(string? last)
    {
        if (last != null) Directory.Delete(last);
        string[] files = [.. Directory.GetFiles(FileInOutput.Folder, "*.copy").Where(file => !file.StartsWith(Accounts, StringComparison.Ordinal)).Order()];
        string held = files[Day % files.Length].Replace(".copy", ".new", StringComparison.Ordinal);
        Directory.CreateDirectory(held);
        return held;
    }

    static void Spoil(string sql)
    {
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }
}
