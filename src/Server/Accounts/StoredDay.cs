using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// A day that the server's clock has jumped away from. When the clock returns to it, the player continues with the same
/// counts, so that nothing is lost or paid twice.
/// </summary>
/// <param name="Matches">League matches started on that day.</param>
sealed record StoredDay(DailyProgress Day, RecordInfo Records,
    [property: JsonPropertyName("Stones")] TombstoneInfo Tombstone, ExpInfo Wins, int Matches, DateTime? PassEnd = null,
    int PassDays = 0)
{
    public static StoredDay Of(Account account)
    {
        var (records, tombstone) = (new RecordInfo(), new TombstoneInfo());
        records.BeginDay(account.Records);
        tombstone.BeginDay(account.Tombstone);
        return new(account.Today, records, tombstone, account.Wins, account.League.Tries, account.PassEnd,
            account.PassDays);
    }
}
