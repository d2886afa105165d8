using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>All accounts in one file. They are changed one request after another, so no two can spend the same gold,
/// and what one changes in any of them is kept together or not at all.</summary>
sealed class AccountStore : IDisposable
{
    readonly Lock turn = new();
    readonly SqliteConnection file;
    readonly BackedUpDatabaseFile? safe;

    /// <summary>Those that the present request has asked for, with what is kept of them.</summary>
    readonly Dictionary<long, (Account Account, string State)> known = [];

    readonly List<Action> withChange = [], whenKept = [];

    /// <summary>Something may be kept that the second copy lacks.</summary>
    bool isAhead;

    /// <param name="path">None keeps them only as long as the server runs.</param>
    public AccountStore(string? path)
    {
        if (path != null) safe = new BackedUpDatabaseFile(path);
        file = BackedUpDatabaseFile.Connect(path ?? ":memory:");
        file.Run("PRAGMA journal_mode = WAL");
        AccountMigrations.Upgrade(file);
        safe?.RestoreRows(file);
        isAhead = safe?.HasCopy == false;
        Reviews = new(file, () => isAhead = true);
        LineupStatistics = new(file, () => isAhead = true);
        Sessions = new(file);
        Clans = new(file, "company");
        Parties = new(file, "party");
    }

    /// <summary>Whether the last turn has changed anything, for those who hear that it was kept.</summary>
    public bool HasChanged { get; private set; }

    /// <summary>They are read and kept in the same turns.</summary>
    public SharedTable<Clan> Clans { get; }

    /// <summary>Those who meet for a march, or are on it.</summary>
    public SharedTable<ConquestParty> Parties { get; }

    /// <summary>What players have written about heroes.</summary>
    public ReviewStore Reviews { get; }

    /// <summary>With whom players have marched, and where.</summary>
    public LineupStatisticsStore LineupStatistics { get; }

    /// <summary>Who plays now.</summary>
    public SavedSessions Sessions { get; }

    /// <summary>The day from which a copy had to step in for a spoilt file.</summary>
    public DateTime? RestoredFrom => safe?.RestoredFrom;

    /// <summary>Keeps what <paramref name="change"/> does to the accounts that it asks for here,
    /// unless it throws. An answer runs in one; so must an alarm.</summary>
    public T RunTransaction<T>(Func<T> change)
    {
        using var mine = turn.EnterScope();
        using var all = file.BeginTransaction(deferred: true);
        long written = Written;
        try
        {
            var result = change();
            foreach (var (account, before) in known.Values)
                if (JsonSerializer.Serialize(account) is var state && state != before) Save(account, state);
            isAhead |= Clans.Save() | Parties.Save();
            HasChanged = Written != written;
            if (HasChanged) withChange.ForEach(also => also());
            all.Commit();
            foreach (var tell in whenKept) tell();
            return result;
        }
        finally
        {
            known.Clear();
            Clans.ClearCache();
            Parties.ClearCache();
            withChange.Clear();
            whenKept.Clear();
        }
    }

    /// <summary>What is kept beside whatever the present turn changes, if it changes anything.</summary>
    public void OnCommit(Action also) => withChange.Add(also);

    /// <summary>What others hear of the present turn. They never hear of one that was refused.</summary>
    public void AfterCommit(Action tell) => whenKept.Add(tell);

    public Account? Find(long id) => Find("id", id);

    public Account Get(long id) => Find(id) ?? throw new RequestRefusedException(ErrorCode.NoAccount);

    public Account? ByGuest(string guest) => Find("guest", guest);

    public Account? ByNickname(string nickname) => Find("nickname", nickname);

    /// <summary>The account last made on a machine. Those that were left have none: nobody finds them by saying nothing.</summary>
    public Account? ByMachine(string machine) => machine == "" ? null : Find("machine", machine);

    /// <summary>Whoever a platform knows by that id.</summary>
    public Account? ByPlatform(string platform, string id) => Find($"json_extract(state, '$.Platforms.{platform}')", id);

    /// <summary>The machine may begin anew: whoever played on it comes back by another way.</summary>
    public void Leave(long id) => file.Run("UPDATE account SET machine = '', mark = mark(id, nickname, guest, '', state) WHERE id = $id", ("id", id));

    /// <summary>He is gone, and his name is free.</summary>
    public void Delete(long id)
    {
        known.Remove(id);
        Reviews.Forget(id);
        file.Run("DELETE FROM account WHERE id = $id", ("id", id));
        isAhead = true;
    }

    public void Add(Account account, string machine)
    {
        account.Id = (long)file.Ask("INSERT INTO account (nickname, guest, machine, state) VALUES ($nickname, $guest, $machine, '{}') RETURNING id",
            ("nickname", account.Nickname), ("guest", account.Guest), ("machine", machine))!;
        known.Add(account.Id, (account, ""));
    }

    /// <summary>The best points of everybody in a stage, in no order.</summary>
    public List<(long Id, string Nickname, int Points)> Ranking(int stage)
    {
        using var command = file.Command("""SELECT id, nickname, json_extract(state, '$.Points."' || $stage || '"') AS points FROM account WHERE points > 0""",
            ("stage", stage));
        return command.Rows(static row => (row.GetInt64(0), row.GetString(1), row.GetInt32(2)));
    }

    /// <summary>Keeps what players say for as long as newcomers are told of it.</summary>
    /// <param name="clan">0 for what everybody hears.</param>
    public void Keep(ChatEntry entry, long clan = 0)
    {
        // Also what was said while the clock was ahead.
        file.Run("DELETE FROM saying WHERE abs(time - $now) > $lasts", ("now", entry.Time.Ticks), ("lasts", ChatEntry.Lasts.Ticks));
        file.Run("INSERT INTO saying VALUES ($time, $company, $nickname, $kind, $body)",
            ("time", entry.Time.Ticks), ("company", clan), ("nickname", entry.Nickname), ("kind", (int)entry.Kind), ("body", entry.Body));
        isAhead = true;
    }

    /// <summary>What was said after a moment, in its order. A day later is no time at all.</summary>
    public List<ChatEntry> ChatSince(DateTime after, long clan = 0)
    {
        using var command = file.Command("SELECT time, nickname, kind, body FROM saying WHERE time > $after AND time < $after + $day AND company = $company ORDER BY time",
            ("after", after.Ticks), ("day", TimeSpan.TicksPerDay), ("company", clan));
        return command.Rows(static row =>
            new ChatEntry(new(row.GetInt64(0), DateTimeKind.Utc), row.GetString(1), (ChatEntry.ChatEntryKind)row.GetInt32(2), row.GetString(3)));
    }

    /// <summary>Brings the second copy up to date.</summary>
    public void Copy()
    {
        lock (turn)
        {
            if (isAhead) safe?.Copy(file);
            isAhead = false;
        }
    }

    public void Dispose()
    {
        lock (turn) file.Dispose();
    }

    /// <summary>So many rows since the server's start.</summary>
    long Written => (long)file.Ask("SELECT total_changes()")!;

    void Save(Account account, string state)
    {
        file.Run("UPDATE account SET nickname = $nickname, guest = $guest, state = $state, mark = mark(id, $nickname, $guest, machine, $state) WHERE id = $id",
            ("id", account.Id), ("nickname", account.Nickname), ("guest", account.Guest), ("state", state));
        isAhead = true;
    }

    Account? Find(string column, object value)
    {
        if (file.Ask($"SELECT id FROM account WHERE {column} = $value ORDER BY id DESC LIMIT 1", ("value", value)) is not long id) return null;
        if (known.TryGetValue(id, out var one)) return one.Account;
        string state = (string)file.Ask("SELECT state FROM account WHERE id = $id", ("id", id))!;
        var account = JsonSerializer.Deserialize<Account>(state)!;
        known.Add(id, (account, state));
        return account;
    }
}
