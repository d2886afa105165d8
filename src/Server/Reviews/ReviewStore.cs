using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>Stores players' reviews, and all votes, in the accounts file.</summary>
sealed class ReviewStore(SqliteConnection file)
{
    /// <summary>Highest number for a bot's review. Players' reviews have higher ones.</summary>
    public const int LastBotReview = 10_000;

    /// <summary>
    /// Time for which the results of <see cref="CountVotesFor"/> are kept. PERF: for a ranking of all heroes, counting
    /// 500,000 votes takes 0.1 s.
    /// </summary>
    static readonly TimeSpan kept = TimeSpan.FromMinutes(1);

    readonly Dictionary<string, int> counts = [];
    DateTime counted;

    /// <summary>Votes on a review. Own is the reader's vote: 0 for none, 1 in favour, 2 against.</summary>
    public readonly record struct Votes(int Up, int Down, int Own);

    /// <summary>A review without its text, for sorting. PERF: reading 3,000 whole reviews takes 0.1 s.</summary>
    /// <param name="Up">Votes in favour. <paramref name="Down"/> are those against.</param>
    public readonly record struct ListedReview(int Seq, long Writer, DateTime Time, int Up, int Down);

    /// <summary>Returns the reviews by players of a hero or a lineup, the oldest first.</summary>
    /// <param name="heroes">Hero IDs, see <see cref="StoredReview.About"/>.</param>
    public List<ListedReview> About(string heroes)
    {
        using var command = file.Command("""
            SELECT seq, account, time, (SELECT count(*) FROM vote WHERE vote.seq = note.seq AND vote = 1),
                (SELECT count(*) FROM vote WHERE vote.seq = note.seq AND vote = 2)
                FROM note WHERE about = $about ORDER BY seq
            """, ("about", heroes));
        return command.Rows(static row => new ListedReview(row.GetInt32(0), row.GetInt64(1),
            new DateTime(row.GetInt64(2), DateTimeKind.Utc), row.GetInt32(3), row.GetInt32(4)));
    }

    /// <summary>
    /// Number of votes in favour of all reviews by players of a hero or a lineup. Votes of the last minute may be
    /// missing.
    /// </summary>
    /// <param name="heroes">Hero IDs, see <see cref="StoredReview.About"/>.</param>
    public int CountVotesFor(string heroes, DateTime now)
    {
        if ((now - counted).Duration() >= kept)
        {
            counts.Clear();
            counted = now;
        }
        if (counts.TryGetValue(heroes, out int known)) return known;
        return counts[heroes] = (int)(long)file.Ask("""
            SELECT count(*) FROM note JOIN vote ON vote.seq = note.seq AND vote = 1 WHERE about = $about
            """, ("about", heroes))!;
    }

    public List<StoredReview> Of(long writer) => Read("account = $value", writer);

    public StoredReview? Find(int seq) => Read("seq = $value", seq).FirstOrDefault();

    /// <summary>Saves a review. Earlier reviews by the player about the same heroes stay.</summary>
    /// <returns>Number of the review.</returns>
    public int Write(StoredReview review)
    {
        return (int)(long)file.Ask("""
            INSERT INTO note (account, about, time, text, heroes, formation, chain)
                VALUES ($writer, $about, $time, $text, $heroes, $formation, $chain) RETURNING seq
            """, ("writer", review.Writer), ("about", review.About), ("time", review.Time.Ticks),
            ("text", review.Text), ("heroes", JsonSerializer.Serialize(review.Heroes)),
            ("formation", review.Formation), ("chain", review.Chain))!;
    }

    public void Delete(StoredReview review)
    {
        file.Run("DELETE FROM vote WHERE seq = $seq", ("seq", review.Seq));
        file.Run("DELETE FROM note WHERE seq = $seq", ("seq", review.Seq));
    }

    /// <summary>Stores a player's vote, which replaces an earlier one.</summary>
    /// <param name="vote">1 in favour, 2 against; 0 removes the vote.</param>
    public void Vote(StoredReview review, long reader, int vote, DateTime now)
    {
        file.Run("DELETE FROM vote WHERE seq = $seq AND account = $reader", ("seq", review.Seq), ("reader", reader));
        if (vote != 0)
            file.Run("INSERT INTO vote VALUES ($seq, $reader, $time, $vote)", ("seq", review.Seq), ("reader", reader),
                ("time", now.Ticks), ("vote", vote));
    }

    /// <summary>
    /// Counts the votes on a review. A bot's review is published again and again: older votes belong to an earlier
    /// publication.
    /// </summary>
    public Votes VotesOn(StoredReview review, long reader)
    {
        using var command = file.Command("""
            SELECT (SELECT count(*) FROM vote WHERE seq = $seq AND vote = 1 AND time >= $since),
                (SELECT count(*) FROM vote WHERE seq = $seq AND vote = 2 AND time >= $since),
                (SELECT TOTAL(vote) FROM vote WHERE seq = $seq AND account = $reader AND time >= $since)
            """, ("seq", review.Seq), ("reader", reader), ("since", review.Writer < 0 ? review.Time.Ticks : 0));
        using var row = command.ExecuteReader();
        row.Read();
        return new(review.Up + row.GetInt32(0), review.Down + row.GetInt32(1), row.GetInt32(2));
    }

    /// <summary>Deletes all reviews and votes of a player.</summary>
    public void Forget(long account)
    {
        foreach (var review in Of(account)) Delete(review);
        file.Run("DELETE FROM vote WHERE account = $account", ("account", account));
    }

    List<StoredReview> Read(string which, object value)
    {
        using var command = file.Command(
            $"SELECT seq, account, time, text, heroes, formation, chain FROM note WHERE {which} ORDER BY seq",
            ("value", value));
        return command.Rows(static row =>
        {
            var time = new DateTime(row.GetInt64(2), DateTimeKind.Utc);
            var heroes = JsonSerializer.Deserialize<HeroInfo[]>(row.GetString(4))!;
            return new StoredReview(row.GetInt32(0), row.GetInt64(1), time, row.GetString(3), heroes, row.GetInt32(5),
                row.GetString(6));
        });
    }
}
