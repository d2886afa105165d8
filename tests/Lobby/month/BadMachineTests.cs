using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>Somebody comes each day to a machine whose clock jumps and whose disk fails. A short day each time; <c>BAD=30
/// dotnet test tests/Lobby --filter BadMachineTests</c> lives through so many.</summary>
public sealed class BadMachineTests : HabitBed
{
    /// <summary>By how many hours the clock jumps from one day to the next.</summary>
    static readonly int[] jumps = [5, -3, 49, -25, -1, 30, -55, 12, 170, -170];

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
        Assert.That(Complaints, Is.Empty);
    }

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
