using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Summaries of all accounts as they were saved last. They stay in memory, because reading all accounts for a ranking would take most of the
/// server's time.
/// </summary>
sealed class AccountSummaries(SqliteConnection file)
{
    /// <summary>All summaries by the ID of the account. Null if they must be read from the file.</summary>
    SortedDictionary<long, AccountSummary>? all;

    SortedDictionary<long, AccountSummary> All => all ??= Read();

    public AccountSummary? Find(long id) => All.GetValueOrDefault(id);

    /// <summary>The account that is linked to an ID on a platform; null if there is none.</summary>
    public AccountSummary? FindByPlatform(string platform, string id) =>
        All.Values.LastOrDefault(account => account.Platforms.GetValueOrDefault(platform) == id);

    /// <summary>
    /// Points of all players in one ranking table, unsorted. The parameter is a key of the players' Points, which is a stage ID only
    /// for some tables.
    /// </summary>
    /// <param name="highest">Highest possible number of points. Players with more are left out.</param>
    public List<(AccountSummary Player, int Points)> Ranking(int table, int highest = int.MaxValue) =>
        [.. All.Values.Select(account => (account, account.Points.GetValueOrDefault(table))).Where(one => one.Item2 > 0 && one.Item2 <= highest)];

    /// <summary>Returns the given accounts without those that have muted this player today.</summary>
    public HashSet<long> WithoutThoseWhoMuted(string nickname, IEnumerable<long> accounts) =>
        [.. accounts.Where(id => Find(id)?.Today.Unheard.Contains(nickname) != true)];

    /// <summary>Replaces the summary of an account that was saved.</summary>
    /// <param name="state">The account as JSON.</param>
    public void Update(long id, string state)
    {
        if (all != null) all[id] = Of(state);
    }

    public void Remove(long id) => all?.Remove(id);

    /// <summary>Reads all accounts again when they are needed, because the file was changed from outside.</summary>
    public void Reload() => all = null;

    static AccountSummary Of(string state) => JsonSerializer.Deserialize<AccountSummary>(state)!;

    SortedDictionary<long, AccountSummary> Read()
    {
        using var command = file.Command("SELECT id, state FROM account");
        return new(command.Rows(static row => (Id: row.GetInt64(0), Summary: Of(row.GetString(1)))).ToDictionary(one => one.Id, one => one.Summary));
    }
}
