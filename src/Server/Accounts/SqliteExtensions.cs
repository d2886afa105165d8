using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>Short forms for running SQL commands.</summary>
static class SqliteExtensions
{
    /// <summary>A table whose last row has this ID or a higher one is read in several parts.</summary>
    const int LongTable = 10_000;

    const int ReadOnly = 8; // SQLite error code: the file is read-only.
    const int CannotWrite = 10; // SQLite error code: reading or writing has failed.
    const int Full = 13; // SQLite error code: the disk is full.
    const int CannotOpen = 14; // SQLite error code: the file can't be opened.

    /// <summary>Whether an exception means that the disk is full or the file is read-only.</summary>
    public static bool IsUnwritable(Exception fault) =>
        fault is IOException or UnauthorizedAccessException
            or SqliteException { SqliteErrorCode: ReadOnly or CannotWrite or Full or CannotOpen };

    public static void Run(this SqliteConnection file, string sql,
        params ReadOnlySpan<(string Name, object Value)> values)
    {
        using var command = file.Command(sql, values);
        command.ExecuteNonQuery();
    }

    /// <summary>The first value of the result; null if it has no rows.</summary>
    public static object? Ask(this SqliteConnection file, string sql,
        params ReadOnlySpan<(string Name, object Value)> values)
    {
        using var command = file.Command(sql, values);
        return command.ExecuteScalar();
    }

    /// <summary>All rows of the result. Rows that can't be read because of damage are left out.</summary>
    public static List<T> Rows<T>(this SqliteCommand command, Func<SqliteDataReader, T> read)
    {
        using var rows = command.ExecuteReader();
        var all = new List<T>();
        while (rows.Read())
            try
            {
                all.Add(read(rows));
            }
            catch (Exception fault) when (fault is JsonException or ArgumentException or OverflowException
                or InvalidCastException)
            {
                continue;
            }
        return all;
    }

    /// <summary>
    /// All rows of a query about one table, in any order. All cores of the processor read a long table together, so
    /// call this only while the server starts: it would delay the requests of players.
    /// </summary>
    /// <param name="table">Name of the table, whose column "id" is the row ID.</param>
    /// <param name="query">Ends with its conditions. More are added to them.</param>
    public static List<T> RowsInParallel<T>(this SqliteConnection file, string table, string query,
        Func<SqliteDataReader, T> read)
    {
        long last = file.Ask($"SELECT max(id) FROM {table}") as long? ?? 0;
        if (last < LongTable || file.DataSource is "" or ":memory:")
        {
            using var command = file.Command(query);
            return command.Rows(read);
        }
        var parts = new List<T>[Environment.ProcessorCount];
        long size = last / parts.Length + 1;
        Parallel.For(0, parts.Length, part =>
        {
            using var reader = BackedUpDatabaseFile.Connect(file.DataSource);
            using var command = reader.Command($"{query} AND id > $after AND id <= $after + $size",
                ("after", part * size), ("size", size));
            parts[part] = command.Rows(read);
        });
        return [.. parts.SelectMany(part => part)];
    }

    public static SqliteCommand Command(this SqliteConnection file, string sql,
        params ReadOnlySpan<(string Name, object Value)> values)
    {
        var command = file.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values) command.Parameters.AddWithValue("$" + name, value);
        return command;
    }
}
