using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Remembers which rows of a database have changed, so that only these are copied to the backup. SQLite itself keeps
/// the list: a transaction that is undone leaves nothing in it.
/// </summary>
sealed class ChangedRows
{
    /// <summary>SQL that creates the table with the changed rows.</summary>
    public const string Table =
        "CREATE TEMP TABLE changed (part TEXT, row INTEGER, PRIMARY KEY (part, row)) WITHOUT ROWID";

    static readonly (string Change, string Row)[] triggers =
        [("INSERT", "new"), ("UPDATE", "old"), ("UPDATE", "new"), ("DELETE", "old")];

    readonly SqliteConnection file;

    /// <param name="file">The connection that makes all changes.</param>
    public ChangedRows(SqliteConnection file)
    {
        this.file = file;
        // Otherwise a row that INSERT OR REPLACE deletes would be missing.
        file.Run($"PRAGMA recursive_triggers = ON; PRAGMA temp_store = MEMORY; {Table}");
        using var tables =
            file.Command("SELECT name FROM main.sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'");
        foreach (string table in tables.Rows(static row => row.GetString(0)))
            foreach (var (change, row) in triggers)
                // INSERT OR IGNORE wouldn't do: in a trigger, the rule of the statement that has fired it is used.
                file.Run($"""
                    CREATE TEMP TRIGGER {change}_{row}_{table} AFTER {change} ON main.{table} BEGIN
                        INSERT INTO changed SELECT '{table}', {row}.rowid
                            WHERE NOT EXISTS (SELECT * FROM changed WHERE part = '{table}' AND row = {row}.rowid);
                    END
                    """);
    }

    /// <summary>Returns the rows that have changed since the last call.</summary>
    public List<(string Table, long Row)> Take()
    {
        using var command = file.Command("SELECT part, row FROM changed");
        var rows = command.Rows(static row => (row.GetString(0), row.GetInt64(1)));
        file.Run("DELETE FROM changed");
        return rows;
    }
}
