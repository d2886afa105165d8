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
    static readonly PlayerPoints noPoints = new();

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

    /// <summary>Finds a player by nickname, which must have the same capitals.</summary>
    public AccountSummary? Find(string nickname) =>
        known.Names.TryGetValue(nickname, out long id) ? known.All[id] : null;

    /// <summary>Points of all players in a ranking table.</summary>
    /// <param name="table">Key in <see cref="Account.Points"/>. It is a stage ID only for some tables.</param>
    public PlayerPoints PointsIn(int table) => known.Tables.GetValueOrDefault(table) ?? noPoints;

    /// <summary>Returns the given accounts without those that have muted this player today.</summary>
    public HashSet<long> WithoutThoseWhoMuted(string nickname, IEnumerable<long> accounts) =>
        [.. accounts.Where(id => Find(id)?.Today.Unheard.Contains(nickname) != true)];

    /// <summary>Replaces the summary of an account that was saved.</summary>
    /// <param name="state">The account as JSON.</param>
    public void Update(long id, string state) => known.Set(id, JsonSerializer.Deserialize<AccountSummary>(state)!);

    public void Remove(long id) => known.Remove(id);

    /// <summary>
    /// Reads all accounts. Call this at the beginning of a transaction: later, the file contains changes that may still
    /// be undone.
    /// </summary>
    public void Reload()
    {
        var all = file.RowsInParallel("account", "SELECT id, state FROM account WHERE true",
            static row => (row.GetInt64(0), Of(row.GetFieldValue<byte[]>(1))));
        var lists = new Lists();
        foreach (var (id, summary) in all) lists.Append(id, summary);
        foreach (var table in lists.Tables.Values) table.Sort();
        known = lists;
    }

    /// <param name="state">The account as JSON. PERF: bytes needn't be converted to a string and back.</param>
    static AccountSummary Of(byte[] state) => JsonSerializer.Deserialize<AccountSummary>(state)!;

    sealed class Lists
    {
        public Dictionary<long, AccountSummary> All { get; } = [];

        public Dictionary<string, long> Names { get; } = [];

        /// <summary>
        /// The players in each ranking table. PERF: a request then needn't look through all accounts, most of which
        /// have no points this week.
        /// </summary>
        public Dictionary<int, PlayerPoints> Tables { get; } = [];

        public void Set(long id, AccountSummary summary)
        {
            var last = All.GetValueOrDefault(id);
            if (last != null && last.Nickname != summary.Nickname) Names.Remove(last.Nickname);
            (int, int)[] before = last?.Points ?? [];
            foreach (var (table, points) in before.Except(summary.Points)) Tables[table].Remove(id, points);
            foreach (var (table, points) in summary.Points.Except(before)) TableOf(table).Add(id, points);
            (All[id], Names[summary.Nickname]) = (summary, id);
        }

        /// <summary>Adds a new account. The ranking tables must be sorted afterwards.</summary>
        public void Append(long id, AccountSummary summary)
        {
            foreach (var (table, points) in summary.Points) TableOf(table).Append(id, points);
            (All[id], Names[summary.Nickname]) = (summary, id);
        }

        public void Remove(long id)
        {
            if (!All.Remove(id, out var last)) return;
            Names.Remove(last.Nickname);
            foreach (var (table, points) in last.Points) Tables[table].Remove(id, points);
        }

        PlayerPoints TableOf(int table)
        {
            if (!Tables.TryGetValue(table, out var points)) Tables.Add(table, points = new());
            return points;
        }
    }
}
