using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>The notes of players and everybody's votes, beside the accounts.</summary>
/// <param name="changed">There is something new to be kept.</param>
sealed class ReviewStore(SqliteConnection file, Action changed)
{
    /// <summary>The invented players have the numbers up to this one.</summary>
    public const int Before = 10_000;

    /// <summary>Of all players, and of the one who reads: 0 none, 1 for, 2 against.</summary>
    public readonly record struct Votes(int Up, int Down, int Own);

    /// <param name="heroes">See <see cref="StoredReview.About"/>.</param>
    public List<StoredReview> About(string heroes) => Read("about = $value", heroes);

    public List<StoredReview> Of(long writer) => Read("account = $value", writer);

    public StoredReview? Find(int seq) => Read("seq = $value", seq).FirstOrDefault();

    /// <summary>One note a person for each hero or five: a new one takes the place of the old, and nobody has voted on it yet.</summary>
    /// <returns>Its number.</returns>
    public int Write(StoredReview review)
    {
        foreach (var old in About(review.About))
            if (old.Writer == review.Writer) Delete(old);
        changed();
        return (int)(long)file.Ask("INSERT INTO note (account, about, time, text, heroes, formation, chain) VALUES ($writer, $about, $time, $text, $heroes, $formation, $chain) RETURNING seq",
            ("writer", review.Writer), ("about", review.About), ("time", review.Time.Ticks), ("text", review.Text),
            ("heroes", JsonSerializer.Serialize(review.Heroes)), ("formation", review.Formation), ("chain", review.Chain))!;
    }

    public void Delete(StoredReview review)
    {
        file.Run("DELETE FROM vote WHERE seq = $seq", ("seq", review.Seq));
        file.Run("DELETE FROM note WHERE seq = $seq", ("seq", review.Seq));
        changed();
    }

    /// <param name="vote">0 takes it back.</param>
    public void Vote(StoredReview review, long reader, int vote, DateTime now)
    {
        file.Run("DELETE FROM vote WHERE seq = $seq AND account = $reader", ("seq", review.Seq), ("reader", reader));
        if (vote != 0)
            file.Run("INSERT INTO vote VALUES ($seq, $reader, $time, $vote)", ("seq", review.Seq), ("reader", reader), ("time", now.Ticks), ("vote", vote));
        changed();
    }

    /// <summary>Since it was written: a note that comes again has its old votes no longer.</summary>
    public Votes VotesOn(StoredReview review, long reader)
    {
        using var command = file.Command("SELECT TOTAL(vote = 1), TOTAL(vote = 2), TOTAL(CASE WHEN account = $reader THEN vote END) FROM vote WHERE seq = $seq AND time >= $time",
            ("seq", review.Seq), ("reader", reader), ("time", review.Time.Ticks));
        using var row = command.ExecuteReader();
        row.Read();
        return new(review.Up + (int)row.GetDouble(0), review.Down + (int)row.GetDouble(1), (int)row.GetDouble(2));
    }

    /// <summary>All that a player has written and thought of others goes with him.</summary>
    public void Forget(long account)
    {
        foreach (var review in Of(account)) Delete(review);
        file.Run("DELETE FROM vote WHERE account = $account", ("account", account));
        changed();
    }

    List<StoredReview> Read(string which, object value)
    {
        using var command = file.Command($"SELECT seq, account, time, text, heroes, formation, chain FROM note WHERE {which}", ("value", value));
        return command.Rows(static row => new StoredReview(row.GetInt32(0), row.GetInt64(1), new(row.GetInt64(2), DateTimeKind.Utc), row.GetString(3),
            JsonSerializer.Deserialize<HeroInfo[]>(row.GetString(4))!, row.GetInt32(5), row.GetString(6)));
    }
}
