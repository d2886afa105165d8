using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Summaries of all accounts as they were saved last. They stay in memory, because reading all accounts for a ranking
/// would take most of the server's time.
/// </summary>
sealed class AccountSummaries(SqliteConnection file)
{
    Lists known = new();

    public AccountSummary? Find(long id) => known.All.GetValueOrDefault(id);

    /// <summary>The account that is linked to an ID on a platform; null if there is none.</summary>
    public AccountSummary? FindByPlatform(string platform, string id) =>
        known.All.Values.Where(account => account.Platforms.GetValueOrDefault(platform) == id)
            .MaxBy(account => account.Id);

    /// <summary>Whether a player has a nickname that looks like another one.</summary>
    public bool HasAlike(string nickname)
    {
        string shape = NameLetters.ShapeOf(nickname);
        return known.All.Values.Any(account => account.NameShape == shape);
    }

    /// <summary>Points of all players in one ranking table, in the order of their IDs.</summary>
    /// <param name="table">Key in <see cref="Account.Points"/>. It is a stage ID only for some tables.</param>
    /// <param name="highest">Highest possible number of points. Players with more are left out.</param>
    public List<(AccountSummary Player, int Points)> Ranking(int table, int highest = int.MaxValue)
    {
        var ranking = new List<(AccountSummary, int)>();
        foreach (var player in known.Ranked.Values)
            if (player.Points.TryGetValue(table, out int points) && points > 0 && points <= highest)
                ranking.Add((player, points));
        return ranking;
    }

    /// <summary>Returns the given accounts without those that have muted this player today.</summary>
    public HashSet<long> WithoutThoseWhoMuted(string nickname, IEnumerable<long> accounts) =>
        [.. accounts.Where(id => Find(id)?.Today.Unheard.Contains(nickname) != true)];

    /// <summary>Replaces the summary of an account that was saved.</summary>
    /// <param name="state">The account as JSON.</param>
    public void Update(long id, string state) => known.Set(id, Of(state));

    public void Remove(long id) => known.Remove(id);

    /// <summary>
    /// Reads all accounts. Call this at the beginning of a transaction: later, the file contains changes that may still
    /// be undone.
    /// </summary>
    public void Reload()
    {
        using var command = file.Command("SELECT id, state FROM account");
        var lists = new Lists();
        foreach (var (id, summary) in command.Rows(static row => (row.GetInt64(0), Of(row.GetString(1)))))
            lists.Set(id, summary);
        known = lists;
    }

    static AccountSummary Of(string state) => JsonSerializer.Deserialize<AccountSummary>(state)!;

    sealed class Lists
    {
        public Dictionary<long, AccountSummary> All { get; } = [];

        /// <summary>
        /// The accounts that have points, by ID. PERF: strangers can create thousands of accounts without any.
        /// </summary>
        public SortedDictionary<long, AccountSummary> Ranked { get; } = [];

        public void Set(long id, AccountSummary summary)
        {
            All[id] = summary;
            if (summary.Points.Count > 0) Ranked[id] = summary;
            else Ranked.Remove(id);
        }

        public void Remove(long id)
        {
            All.Remove(id);
            Ranked.Remove(id);
        }
    }
}
