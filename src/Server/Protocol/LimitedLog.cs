using System.Globalization;
using System.Text;

namespace Fablemarch.Server;

/// <summary>
/// The server's log. Much of what it contains comes from clients, so it limits the number and length of the entries.
/// Each entry begins in the first column, and only there.
/// </summary>
/// <param name="write">Prints an entry; null for no log.</param>
sealed class LimitedLog(Action<string>? write, TimeProvider time)
{
    /// <summary>
    /// Maximum number of entries in a minute, of all and of a single player. A game reports at most eleven errors in
    /// each run.
    /// </summary>
    internal const int MostEntriesAMinute = 60, MostOfPlayer = 12;

    const int LongestEntry = 8_000; // Longer entries are cut to this number of characters.

    static readonly TimeSpan minute = TimeSpan.FromMinutes(1);

    readonly Lock turn = new();
    readonly RateLimit all = new(MostEntriesAMinute, minute);
    readonly Dictionary<string, RateLimit> players = [];
    readonly HashSet<string> missingContent = [];
    int skipped;

    public void Write(string text) => Write(text, limit: null);

    /// <summary>Writes what a player has reported or done. The entry begins with the nickname.</summary>
    public void Write(string nickname, string text) => Write($"{nickname} {text}", LimitOf(nickname));

    /// <summary>
    /// Writes a fault of the server. It counts towards the limit of the player whose request has caused it. Missing
    /// content is reported only once, because it makes every request fail.
    /// </summary>
    /// <param name="about">What has failed, such as the path of the request.</param>
    /// <param name="account">ID of the player's account; null for a timer. All strangers share 0.</param>
    public void WriteFault(string about, Exception fault, long? account)
    {
        if (fault is ContentMissingException)
        {
            lock (turn)
                if (!missingContent.Add(fault.Message)) return;
            Write(fault.Message);
            return;
        }
        // No nickname contains this sign.
        var limit = account == null ? null : LimitOf(string.Create(CultureInfo.InvariantCulture, $"#{account}"));
        Write($"{about}: {fault}", limit);
    }

    RateLimit LimitOf(string player)
    {
        lock (turn)
        {
            if (players.TryGetValue(player, out var known)) return known;
            var now = time.GetUtcNow().UtcDateTime;
            foreach (var (other, old) in players.ToList())
                if (old.CountAt(now) == 0) players.Remove(other);
            return players[player] = new(MostOfPlayer, minute);
        }
    }

    void Write(string text, RateLimit? limit)
    {
        if (write == null) return;
        lock (turn)
        {
            var now = time.GetUtcNow().UtcDateTime;
            if (limit?.TryCount(now) == false || !all.TryCount(now))
            {
                skipped++;
                return;
            }
            if (skipped > 0) write($"{skipped} entries are missing here, because there were too many in a minute.");
            skipped = 0;
            write(Escape(text.Length > LongestEntry ? text[..LongestEntry] + "…" : text));
        }
    }

    /// <summary>
    /// Indents all lines but the first, and escapes characters that could control the terminal or change the order of
    /// letters.
    /// </summary>
    static string Escape(string text)
    {
        var escaped = new StringBuilder(text.Length);
        foreach (char sign in text.TrimEnd().ReplaceLineEndings("\n"))
        {
            bool isInvisible = char.GetUnicodeCategory(sign) is UnicodeCategory.Control or UnicodeCategory.Format;
            if (sign == '\n') escaped.Append("\n    ");
            else if (isInvisible && sign != '\t') escaped.Append(CultureInfo.InvariantCulture, $"\\x{(int)sign:x2}");
            else escaped.Append(sign);
        }
        return escaped.ToString();
    }
}
