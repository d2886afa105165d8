using System.Globalization;
using System.Security.Cryptography;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Stores sessions in the database, so that players stay signed in when the server is restarted. Session IDs are hashed
/// and keys are encrypted with the ID, so only the game that knows the ID can use its row.
/// </summary>
sealed class SavedSessions(SqliteConnection file)
{
    /// <summary>Number of old replies that are deleted at a time, so that no request waits long.</summary>
    const int DeletionBatch = 1_000;

    /// <summary>
    /// Time for which a reply is kept. A game can stay open without a connection for some days, and then repeat its
    /// last request.
    /// </summary>
    internal static readonly TimeSpan ReplyLifetime = TimeSpan.FromDays(7);

    /// <summary>
    /// Saves a session. An older session of the same account is kept under the negative account ID, so that its game
    /// can be told that the account is used on another device.
    /// </summary>
    public void Save(Session session) => file.Run("""
        DELETE FROM answer
            WHERE session IN (SELECT mark FROM session WHERE account IN ($account, -$account) AND mark <> $mark);
        UPDATE OR REPLACE session SET account = -account WHERE account = $account AND mark <> $mark;
        INSERT OR REPLACE INTO session (account, mark, sealed) VALUES ($account, $mark, $sealed);
        """, ("account", session.Account), ("mark", TextHash.Compute(session.Id)),
        ("sealed", FieldCipher.Encipher($"{session.PacketBaseText} {session.Key} {session.Account}", session.Id)));

    /// <summary>
    /// Stores the session's recent replies, including this one. If a reply gets lost and the game repeats the request,
    /// it gets the stored reply. Does nothing before the login.
    /// </summary>
    public void SaveReply(Session session, string order, string reply, DateTime now) => file.Run("""
        INSERT INTO answer (session, asked, reply, time)
            SELECT mark, $order, $reply, $time FROM session WHERE mark = $mark;
        DELETE FROM answer WHERE session = $mark AND id NOT IN (SELECT id FROM answer WHERE session = $mark ORDER BY id DESC LIMIT $most)
        """, ("order", order), ("reply", reply), ("mark", TextHash.Compute(session.Id)),
        ("time", ToSeconds(now)), ("most", Session.MostStoredReplies));

    /// <summary>
    /// Deletes some of the replies that are older than <see cref="ReplyLifetime"/>. No game repeats these requests any
    /// more, and most of them belong to players who never came back.
    /// </summary>
    public void DeleteOldReplies(DateTime now) =>
        file.Run("DELETE FROM answer WHERE id IN (SELECT id FROM answer WHERE time < $time LIMIT $most)",
            ("time", ToSeconds(now - ReplyLifetime)), ("most", DeletionBatch));

    /// <summary>Finds a stored session.</summary>
    /// <param name="isLast">Whether no other device has signed in to the account since.</param>
    /// <returns>Null if there is no such session or its row is damaged. The player has to sign in again.</returns>
    public Session? Find(string id, out bool isLast)
    {
        isLast = false;
        using var command =
            file.Command("SELECT account, sealed FROM session WHERE mark = $mark", ("mark", TextHash.Compute(id)));
        using var answers = file.Command("SELECT asked, reply FROM answer WHERE session = $mark ORDER BY id",
            ("mark", TextHash.Compute(id)));
        using var rows = command.ExecuteReader();
        if (!rows.Read()) return null;
        try
        {
            long account = rows.GetInt64(0);
            isLast = account > 0;
            string[] known = FieldCipher.Decipher(rows.GetString(1), id).Split(' ');
            var session = new Session { Id = id, PacketBase = int.Parse(known[0], CultureInfo.InvariantCulture),
                Key = known[1], Account = Math.Abs(account) };
            // The row was changed from outside.
            if (long.Parse(known[2], CultureInfo.InvariantCulture) != session.Account) return null;
            foreach (var (order, reply) in answers.Rows(static row => (row.GetString(0), row.GetString(1))))
                session.StoreReply(order, reply);
            return session;
        }
        catch (Exception fault) when (fault is FormatException or CryptographicException or IndexOutOfRangeException)
        {
            return null;
        }
    }

    /// <summary>Deletes all sessions of an account, with their replies.</summary>
    public void Delete(long account) => file.Run("""
        DELETE FROM answer WHERE session IN (SELECT mark FROM session WHERE account IN ($account, -$account));
        DELETE FROM session WHERE account IN ($account, -$account);
        """, ("account", account));

    static long ToSeconds(DateTime time) => new DateTimeOffset(time).ToUnixTimeSeconds();
}
