using System.Security.Cryptography;
using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;
using SQLitePCL;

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
        // PERF: SqliteConnection.CreateFunction would first make a string of each cell, which takes longer.
        raw.sqlite3_create_function(file.Handle, "mark", -1, raw.SQLITE_UTF8 | raw.SQLITE_DETERMINISTIC, null,
            static (context, _, cells) => raw.sqlite3_result_text(context, Compute(cells)));
        foreach (var table in tables) file.CreateFunction($"reads_{table.Name}", table.CanRead, isDeterministic: true);
    }

    /// <summary>Hash of the texts of all cells, with a line break between two.</summary>
    static string Compute(sqlite3_value[] cells)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        for (int i = 0; i < cells.Length; i++)
        {
            if (i > 0) hash.AppendData("\n"u8);
            bool isText = raw.sqlite3_value_type(cells[i]) != raw.SQLITE_BLOB;
            hash.AppendData(isText ? raw.sqlite3_value_blob(cells[i]) : "no text"u8);
        }
        return Convert.ToHexString(hash.GetHashAndReset());
    }

    /// <summary>Reads all rows, to find out whether the file ends too early.</summary>
    /// <exception cref="SqliteException">The file ends too early.</exception>
    public static void ReadAll(SqliteConnection file)
    {
        foreach (var table in tables) file.Ask($"SELECT count(*) FROM {table.Name} WHERE state = ''");
    }

    /// <summary>Finds rows whose checksum is wrong.</summary>
    /// <param name="isInParallel">See <see cref="SqliteExtensions.RowsInParallel"/>.</param>
    /// <returns>IDs of the damaged rows, by table. A row without a checksum counts as undamaged if it can be
    /// read.</returns>
    public static Dictionary<string, List<long>> FindDamaged(SqliteConnection file, bool isInParallel = false)
    {
        var damaged = new Dictionary<string, List<long>>();
        foreach (var table in tables)
        {
            string query = $"SELECT id FROM {table.Name} WHERE NOT {table.IsUndamaged}";
            using var command = file.Command(query);
            var rows = isInParallel ? file.RowsInParallel(table.Name, query, IdOf) : command.Rows(IdOf);
            if (rows.Count > 0) damaged.Add(table.Name, rows);
        }
        return damaged;

        static long IdOf(SqliteDataReader row) => row.GetInt64(0);
    }

    /// <summary>Whether a row in the table of <see cref="ChangedRows"/> has a wrong checksum.</summary>
    public static bool IsAnyChangedDamaged(SqliteConnection file) =>
        Array.Exists(tables, table => file.Ask($"""
            SELECT 1 FROM main.{table.Name}
                WHERE id IN (SELECT row FROM changed WHERE part = '{table.Name}') AND NOT {table.IsUndamaged}
            """) != null);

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
