using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A day that the clock has led away from. Who comes back to it goes on with it: nothing is lost, and nothing paid anew.</summary>
/// <param name="Matches">Begun on the Green.</param>
sealed record StoredDay(DailyProgress Day, RecordInfo Records, [property: JsonPropertyName("Stones")] TombstoneInfo Tombstone, ExpInfo Wins, int Matches,
    DateTime? PassEnd = null, int PassDays = 0)
{
    public static StoredDay Of(Account account)
    {
        var (records, tombstone) = (new RecordInfo(), new TombstoneInfo());
        records.BeginDay(account.Records);
        tombstone.BeginDay(account.Tombstone);
        return new(account.Today, records, tombstone, account.Wins, account.League.Tries, account.PassEnd, account.PassDays);
    }
}
