using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>All accounts in one file. Each is kept whole, so an account is as it was before a request or as it is after.</summary>
sealed class AccountStore : IDisposable
{
    readonly SqliteConnection file;

    /// <param name="path">None keeps them only as long as the server runs.</param>
    public AccountStore(string? path)
    {
        if (path != null) Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        file = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path ?? ":memory:", Pooling = false }.ToString());
        file.Open();
        Run("""
            PRAGMA journal_mode = WAL;
            CREATE TABLE IF NOT EXISTS account (
                id INTEGER PRIMARY KEY AUTOINCREMENT,
                nickname TEXT NOT NULL UNIQUE COLLATE NOCASE,
                guest TEXT NOT NULL UNIQUE,
                machine TEXT NOT NULL,
                state TEXT NOT NULL);
            CREATE INDEX IF NOT EXISTS account_machine ON account (machine);
            """);
    }

    public Account Get(long id) => Find("id", id) ?? throw new Refusal(ErrorCode.NoAccount);

    public Account? ByGuest(string guest) => Find("guest", guest);

    public Account? ByNickname(string nickname) => Find("nickname", nickname);

    /// <summary>The account last made on a machine.</summary>
    public Account? ByMachine(string machine) => Find("machine", machine);

    public void Add(Account account, string machine)
    {
        using var command = Command("INSERT INTO account (nickname, guest, machine, state) VALUES ($nickname, $guest, $machine, '{}') RETURNING id",
            ("nickname", account.Nickname), ("guest", account.Guest), ("machine", machine));
        account.Id = (long)command.ExecuteScalar()!;
        Save(account);
    }

    public void Save(Account account) => Run("UPDATE account SET nickname = $nickname, state = $state WHERE id = $id",
        ("id", account.Id), ("nickname", account.Nickname), ("state", JsonSerializer.Serialize(account)));

    /// <summary>The best points of everybody in a stage, in no order.</summary>
    public List<(long Id, string Nickname, int Points)> Ranking(int stage)
    {
        using var command = Command("""SELECT id, nickname, json_extract(state, '$.Points."' || $stage || '"') AS points FROM account WHERE points > 0""", ("stage", stage));
        using var rows = command.ExecuteReader();
        var all = new List<(long, string, int)>();
        while (rows.Read()) all.Add((rows.GetInt64(0), rows.GetString(1), rows.GetInt32(2)));
        return all;
    }

    public void Dispose() => file.Dispose();

    Account? Find(string column, object value)
    {
        using var command = Command($"SELECT state FROM account WHERE {column} = $value ORDER BY id DESC LIMIT 1", ("value", value));
        return command.ExecuteScalar() is string state ? JsonSerializer.Deserialize<Account>(state) : null;
    }

    void Run(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        using var command = Command(sql, values);
        command.ExecuteNonQuery();
    }

    SqliteCommand Command(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        var command = file.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values) command.Parameters.AddWithValue("$" + name, value);
        return command;
    }
}
