using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A day that the clock has led away from. Who comes back to it goes on with it: nothing is lost, and nothing paid anew.</summary>
/// <param name="Matches">Begun on the Green.</param>
sealed record LeftDay(Day Day, RecordInfo Records, TombstoneInfo Stones, ExpInfo Wins, int Matches, DateTime? PassEnd = null, int PassDays = 0)
{
    public static LeftDay Of(Account account)
    {
        var (records, stones) = (new RecordInfo(), new TombstoneInfo());
        records.BeginDay(account.Records);
        stones.BeginDay(account.Tombstone);
        return new(account.Today, records, stones, account.Wins, account.Green.Tries, account.PassEnd, account.PassDays);
    }
}
