using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Stores chat entries in the accounts file for some time, for players who connect later. An entry belongs to the chat
/// of a clan, or to that of all players, whose ID is 0.
/// </summary>
sealed class ChatStore(SqliteConnection file)
{
    /// <summary>Saves an entry, and deletes those that are older than <see cref="ChatEntry.Lasts"/>.</summary>
    public void Add(ChatEntry entry, long clan = 0)
    {
        // The condition also deletes entries with a future date, which were written while the clock was ahead.
        file.Run("DELETE FROM saying WHERE abs(time - $now) > $lasts", ("now", entry.Time.Ticks),
            ("lasts", ChatEntry.Lasts.Ticks));
        file.Run("INSERT INTO saying VALUES ($time, $company, $nickname, $kind, $body)",
            ("time", entry.Time.Ticks), ("company", clan), ("nickname", entry.Nickname), ("kind", (int)entry.Kind),
            ("body", entry.Body));
    }

    /// <summary>
    /// Returns the entries after a given time, oldest first. Entries more than a day later are left out, because they
    /// were written while the clock was wrong.
    /// </summary>
    public List<ChatEntry> GetSince(DateTime after, long clan = 0)
    {
        using var command = file.Command("""
            SELECT time, nickname, kind, body FROM saying
                WHERE time > $after AND time < $after + $day AND company = $company ORDER BY time
            """, ("after", after.Ticks), ("day", TimeSpan.TicksPerDay), ("company", clan));
        return command.Rows(static row =>
        {
            var time = new DateTime(row.GetInt64(0), DateTimeKind.Utc);
            return new ChatEntry(time, row.GetString(1), (ChatEntry.ChatEntryKind)row.GetInt32(2), row.GetString(3));
        });
    }
}
