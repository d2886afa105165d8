using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Copies changed rows from the accounts file to its backup. It sees the file as it was at <see cref="Begin"/>, while
/// requests go on.
/// </summary>
sealed class BackupUpdate : IDisposable
{
    readonly SqliteConnection file;

    public BackupUpdate(string path, string backupPath)
    {
        file = BackedUpDatabaseFile.Connect(path);
        file.Run($"ATTACH $copy AS copy; {ChangedRows.Table}", ("copy", backupPath));
    }

    /// <summary>Takes the state of the accounts file that will be copied. No transaction may be running.</summary>
    public void Begin() => file.Run("BEGIN; SELECT count(*) FROM main.identity");

    /// <summary>Copies rows, all together or none.</summary>
    /// <exception cref="InvalidDataException">One of them was damaged since it was written.</exception>
    public void Copy(List<(string Table, long Row)> rows)
    {
        foreach (var (table, row) in rows)
            file.Run("INSERT INTO changed VALUES ($table, $row)", ("table", table), ("row", row));
        if (RowChecksums.IsAnyChangedDamaged(file)) throw BackedUpDatabaseFile.Damaged();
        foreach (string table in rows.Select(row => row.Table).Distinct())
        {
            string columns = string.Join(", ", ColumnsOf(table)),
                changed = $"rowid IN (SELECT row FROM changed WHERE part = '{table}')";
            file.Run($"""
                DELETE FROM copy.{table} WHERE {changed};
                INSERT INTO copy.{table} ({columns}) SELECT {columns} FROM main.{table} WHERE {changed};
                """);
        }
        // The next IDs, so that none is used twice.
        file.Run("""
            DELETE FROM copy.sqlite_sequence;
            INSERT INTO copy.sqlite_sequence SELECT * FROM main.sqlite_sequence;
            COMMIT;
            """);
        // Writes SQLite's log into the accounts file. If the log was damaged, the file would be older than its backup.
        file.Run("PRAGMA main.wal_checkpoint(PASSIVE)");
    }

    public void Dispose() => file.Dispose();

    /// <summary>
    /// The columns of a table, with the row ID. A column that is another name for the row ID is left out.
    /// </summary>
    List<string> ColumnsOf(string table)
    {
        using var command = file.Command("""
            SELECT name FROM pragma_table_info($table)
                WHERE NOT (pk = 1 AND type = 'INTEGER' AND (SELECT max(pk) FROM pragma_table_info($table)) = 1)
            """, ("table", table));
        return ["rowid", .. command.Rows(static row => row.GetString(0))];
    }
}
