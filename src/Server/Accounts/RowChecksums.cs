using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Checksums for the rows of accounts and their entries, clans and parties. They detect data that a failing disk has
/// changed.
/// </summary>
static class RowChecksums
{
    static readonly Table[] tables = [new("account", "id, nickname, guest, machine, state", CanRead<Account>),
        new("company", "id, state", CanRead<Clan>),
        new("party", "id, state", CanRead<ConquestParty>),
        new("letter", "account, seq, state", CanRead<MessageData>) { BelongsToAccount = true },
        new("question", "account, seq, state", CanRead<Question>) { BelongsToAccount = true }];

    /// <summary>
    /// Registers the SQL function <c>mark(id, state)</c>, which calculates the checksum of a row from its cells in
    /// column order.
    /// </summary>
    public static void RegisterFunctions(SqliteConnection file)
    {
        file.CreateFunction("mark",
            static (object?[] cells) =>
                TextHash.Compute(string.Join('\n', cells.Select(cell => cell is byte[] ? "no text" : $"{cell}"))),
                isDeterministic: true);
        foreach (var table in tables) file.CreateFunction($"reads_{table.Name}", table.CanRead, isDeterministic: true);
    }

    /// <summary>Finds rows whose checksum is wrong.</summary>
    /// <param name="onlyChanged">Whether to check only the rows in the table of <see cref="ChangedRows"/>.</param>
    /// <returns>IDs of the damaged rows, by table. A row without a checksum counts as undamaged if it can be
    /// read.</returns>
    public static Dictionary<string, List<long>> FindDamaged(SqliteConnection file, bool onlyChanged = false)
    {
        var damaged = new Dictionary<string, List<long>>();
        foreach (var table in tables)
        {
            string among = onlyChanged ? $"id IN (SELECT row FROM changed WHERE part = '{table.Name}') AND" : "";
            using var command =
                file.Command($"SELECT id FROM main.{table.Name} WHERE {among} NOT {table.IsUndamaged}");
            var rows = command.Rows(static row => row.GetInt64(0));
            if (rows.Count > 0) damaged.Add(table.Name, rows);
        }
        return damaged;
    }

    /// <summary>Writes the checksum of all rows that have none.</summary>
    public static void Set(SqliteConnection file)
    {
        foreach (var table in tables) file.Run($"UPDATE {table.Name} SET mark = mark({table.Cells}) WHERE mark = ''");
    }

    /// <summary>Deletes damaged rows from a table and copies them from the backup file, if there is one.</summary>
    /// <param name="from">Name under which the other file is attached; null if there is none.</param>
    /// <returns>Whether all rows were found in the other file.</returns>
    public static bool Replace(SqliteConnection file, string table, List<long> rows, string? from)
    {
        var damaged = Array.Find(tables, one => one.Name == table)!;
        foreach (long row in rows) file.Run($"DELETE FROM main.{table} WHERE id = $row", ("row", row));
        if (table == "account") ReplaceEntries(file, rows, from);
        if (from == null) return false;
        long before = Count();
        if (damaged.BelongsToAccount) CopyEntries(file, damaged, from, "id", rows);
        else
            file.Run($"""
                INSERT OR IGNORE INTO main.{table} ({damaged.Cells}, mark)
                    SELECT {damaged.Cells}, mark FROM {from}.{table} WHERE {damaged.IsUndamaged}
                """);
        return Count() - before >= rows.Count;

        long Count() => (long)file.Ask($"SELECT count(*) FROM main.{table}")!;
    }

    /// <summary>
    /// Replaces the letters and questions of accounts by those in the backup. The accounts come from there, too: a
    /// reward must be either in the mail or in the account.
    /// </summary>
    static void ReplaceEntries(SqliteConnection file, List<long> accounts, string? from)
    {
        foreach (var table in tables.Where(table => table.BelongsToAccount))
        {
            foreach (long account in accounts)
                file.Run($"DELETE FROM main.{table.Name} WHERE account = $account", ("account", account));
            if (from != null) CopyEntries(file, table, from, "account", accounts);
        }
    }

    /// <summary>
    /// Copies only the given rows. Others that are missing may be letters whose rewards were taken since the backup. A
    /// row gets a new ID if its own now belongs to another account's entry.
    /// </summary>
    static void CopyEntries(SqliteConnection file, Table table, string from, string column, List<long> values)
    {
        foreach (long value in values)
            file.Run($"""
                INSERT OR IGNORE INTO main.{table.Name} (id, {table.Cells}, mark)
                    SELECT CASE WHEN id IN (SELECT id FROM main.{table.Name}) THEN NULL ELSE id END, {table.Cells}, mark
                        FROM {from}.{table.Name} WHERE {column} = $value AND {table.IsUndamaged}
                """, ("value", value));
    }

    static bool CanRead<T>(string state)
    {
        try
        {
            return JsonSerializer.Deserialize<T>(state) != null;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <param name="Cells">The columns for which the checksum is calculated.</param>
    /// <param name="CanRead">Whether the column "state" contains valid JSON for the type of the rows.</param>
    sealed record Table(string Name, string Cells, Func<string, bool> CanRead)
    {
        /// <summary>Whether the rows are entries of accounts, see <see cref="EntryTable{T}"/>.</summary>
        public bool BelongsToAccount { get; init; }

        /// <summary>SQL condition for undamaged rows. A row without a checksum must be readable.</summary>
        public string IsUndamaged => $"CASE mark WHEN '' THEN reads_{Name}(state) ELSE mark = mark({Cells}) END";
    }
}
