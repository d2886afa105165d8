/*
 * Tests the SQL in docs/hosting.md by running the guide's own text against a real account
 * database. The test seeds a saying, a note and some points, then hands the fenced blocks to
 * ErrorAfter, which stops the server, runs them over a plain SQLite connection, starts the server
 * again and returns the sign-in result. Blocks are picked by position, so their order in the guide
 * matters.
 */
using System.Text.RegularExpressions;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server.Tests;

/// <summary>What docs/hosting.md tells the operator to do about a player has the effect that it names.</summary>
public sealed partial class HostingGuideTests : ServerBed
{
    [Test]
    public async Task Operator_can_lock_a_player_out_and_undo_it_and_remove_what_he_has_done()
    {
        // Group 1 is the text between the fences, and the guide's placeholder NAME becomes the
        // nickname of the test player.
        string[] statements = [.. Statements().Matches(await File.ReadAllTextAsync(FindGuide()))
            .Select(match => match.Groups[1].Value.Replace("NAME", "Aladdin", StringComparison.Ordinal))];
        Sql("""
            INSERT INTO saying VALUES (1, 0, 'Aladdin', 0, 'Open!');
            INSERT INTO note (account, about, time, text, heroes) SELECT id, '7', 1, 'He sleeps.', '7' FROM account
            """);
        Change(account => account.Points[1] = 500);

        Assert.That(await ErrorAfter(statements[0]), Is.EqualTo(ErrorCode.NoAccount));
        Assert.That(await ErrorAfter(statements[1]), Is.EqualTo(ErrorCode.None));
        // These three blocks run in one stop of the server; their effect is read from the database
        // below, not from the sign-in result.
        await ErrorAfter(statements[2] + statements[3] + statements[4]);
        using var store = new AccountStore(Path);
        store.RunTransaction(() =>
        {
            var account = store.ByNickname("Momo")!;
            Assert.That((account.Nickname, account.Points.Count, store.RestoredFrom),
                Is.EqualTo(("Momo", 0, (DateTime?)null)));
            return true;
        });
        using var file = BackedUpDatabaseFile.Connect(Path);
        Assert.That(file.Ask("SELECT (SELECT count(*) FROM saying) + (SELECT count(*) FROM note)"), Is.Zero);
    }

    /// <summary>Runs statements as the program sqlite3 does, without the functions of the server.</summary>
    /// <returns>Why the player can't sign in afterwards.</returns>
    async Task<ErrorCode> ErrorAfter(string statements)
    {
        // The server lets go of the database first, and Pooling=False closes the connection's file
        // handle at the end of the block, before the restart.
        Player.Dispose();
        await Server.DisposeAsync();
        using (var file = new SqliteConnection($"Data Source={Path};Pooling=False"))
        {
            file.Open();
            file.Run(statements);
        }
        await StartServer();
        Player.ExchangeKeys();
        return Player.Refusal("Auth/CheckAccount");
    }

    static string FindGuide()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(System.IO.Path.Combine(folder.FullName, "docs", "hosting.md"))) folder = folder.Parent!;
        return System.IO.Path.Combine(folder.FullName, "docs", "hosting.md");
    }

    /// <summary>
    /// Singleline lets the dot cross line ends, and the lazy group stops at the first closing
    /// fence, so each block is its own match.
    /// </summary>
    [GeneratedRegex("```sql\n(.*?)```", RegexOptions.Singleline)]
    private static partial Regex Statements();
}
