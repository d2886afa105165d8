using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Stores chat entries in the accounts file for some time, for players who connect later. An entry belongs to the chat
/// of a clan, or to that of all players, whose ID is 0.
/// </summary>
sealed class ChatStore(SqliteConnection file)
{
    /// <summary>Selects the entries of a chat in a period. More conditions can follow.</summary>
    const string Select = """
        SELECT time, nickname, kind, body FROM saying WHERE company = $company AND time > $after AND time < $before
        """;

    /// <summary>Saves an entry, and deletes those that are older than <see cref="ChatEntry.Lasts"/>.</summary>
    public void Add(ChatEntry entry, long clan = 0)
    {
        // Entries with a future date were written while the clock was ahead.
        file.Run("DELETE FROM saying WHERE time < $now - $lasts OR time > $now + $lasts", ("now", entry.Time.Ticks),
            ("lasts", ChatEntry.Lasts.Ticks));
        file.Run("INSERT INTO saying VALUES ($time, $company, $nickname, $kind, $body)",
            ("time", entry.Time.Ticks), ("company", clan), ("nickname", entry.Nickname), ("kind", (int)entry.Kind),
            ("body", entry.Body));
    }

    /// <summary>
    /// Returns the entries after a given time, oldest first. Entries more than a day later are left out, because they
    /// were written while the clock was wrong.
    /// </summary>
    public List<ChatEntry> GetSince(DateTime after, long clan = 0) => GetBetween(after, after.AddDays(1), clan);

    /// <summary>Returns the entries after one moment and before another, oldest first.</summary>
    public List<ChatEntry> GetBetween(DateTime after, DateTime before, long clan = 0)
    {
        using var command = file.Command($"{Select} ORDER BY time, rowid", ("company", clan), ("after", after.Ticks),
            ("before", before.Ticks));
        return command.Rows(Read);
    }

    /// <summary>
    /// Returns the latest entries in the chat of all players, oldest first. PERF: on a busy evening there are 30,000 in
    /// two hours, and reading all takes 40 ms.
    /// </summary>
    /// <param name="muted">Nicknames of players whose entries are left out.</param>
    public List<ChatEntry> GetLatest(DateTime after, int most, IEnumerable<string> muted)
    {
        using var command = file.Command($"""
            {Select} AND nickname NOT IN (SELECT value FROM json_each($muted)) ORDER BY time DESC, rowid DESC
                LIMIT $most
            """, ("company", 0), ("after", after.Ticks), ("before", after.AddDays(1).Ticks),
            ("muted", JsonSerializer.Serialize(muted)), ("most", most));
        var entries = command.Rows(Read);
        entries.Reverse();
        return entries;
    }

    /// <summary>Whether a player has written a line or a phrase since a given time.</summary>
    public bool HasWritten(string nickname, DateTime after, long clan = 0) =>
        file.Ask($"{Select} AND nickname = $nickname AND kind <= $phrase LIMIT 1", ("company", clan),
            ("after", after.Ticks), ("before", after.AddDays(1).Ticks), ("nickname", nickname),
            ("phrase", (int)ChatEntry.ChatEntryKind.Phrase)) != null;

    static ChatEntry Read(SqliteDataReader row)
    {
        var time = new DateTime(row.GetInt64(0), DateTimeKind.Utc);
        return new(time, row.GetString(1), (ChatEntry.ChatEntryKind)row.GetInt32(2), row.GetString(3));
    }
}
