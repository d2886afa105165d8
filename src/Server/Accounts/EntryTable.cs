using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Table with entries that belong to accounts, such as letters. A player can have many of them, so each entry has a row
/// of its own, and a request reads and writes only those that it needs.
/// </summary>
/// <param name="table">Name of the table.</param>
/// <param name="numberOf">Returns the number of an entry. Newer entries of an account have higher ones.</param>
sealed class EntryTable<T>(SqliteConnection file, string table, Func<T, long> numberOf) where T : class
{
    /// <summary>
    /// Settings that keep rows short: members with their initial value are left out, and other letters than English
    /// ones aren't written as escape sequences.
    /// </summary>
    static readonly JsonSerializerOptions compactJson = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    public int Count(long account) =>
        (int)(long)file.Ask($"SELECT count(*) FROM {table} WHERE account = $account", ("account", account))!;

    public T? Find(long account, long number)
    {
        using var command = file.Command($"SELECT state FROM {table} WHERE account = $account AND seq = $number",
            ("account", account), ("number", number));
        return command.Rows(Read).FirstOrDefault();
    }

    /// <summary>Returns a page of entries, newest first.</summary>
    /// <param name="skip">Number of newer entries that are left out.</param>
    /// <param name="before">Only entries with a lower number are returned; 0 for all.</param>
    public List<T> Newest(long account, int most, int skip = 0, long before = 0)
    {
        using var command = file.Command($"""
            SELECT state FROM {table} WHERE account = $account AND ($before = 0 OR seq < $before)
                ORDER BY seq DESC LIMIT $most OFFSET $skip
            """, ("account", account), ("before", before), ("most", most), ("skip", skip));
        return command.Rows(Read);
    }

    public void Add(long account, T entry)
    {
        string state = JsonSerializer.Serialize(entry, compactJson);
        file.Run($"""
            INSERT INTO {table} (account, seq, state, mark)
                VALUES ($account, $number, $state, mark($account, $number, $state))
            """, ("account", account), ("number", numberOf(entry)), ("state", state));
    }

    public void Remove(long account, T entry)
    {
        file.Run($"DELETE FROM {table} WHERE account = $account AND seq = $number", ("account", account),
            ("number", numberOf(entry)));
    }

    /// <summary>Deletes the entries of an account in which a text comes before another one or is equal.</summary>
    /// <param name="member">Name of the member with the text.</param>
    public void RemoveUntil(long account, string member, string last)
    {
        file.Run($"DELETE FROM {table} WHERE account = $account AND json_extract(state, '$.{member}') <= $last",
            ("account", account), ("last", last));
    }

    /// <summary>Deletes all entries of an account.</summary>
    public void Clear(long account)
    {
        file.Run($"DELETE FROM {table} WHERE account = $account", ("account", account));
    }

    static T Read(SqliteDataReader row) => JsonSerializer.Deserialize<T>(row.GetString(0))!;
}
