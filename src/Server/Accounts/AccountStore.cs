using System.Globalization;
using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Fablemarch.Server;

/// <summary>
/// Database of all accounts. Transactions run one after another, so the same gold can't be spent twice, and the changes
/// of a request are saved together or not at all.
/// </summary>
sealed class AccountStore : IDisposable
{
    const int MostViewed = 500; // Number of accounts that are kept in memory for other players. Each takes up to 70 KB.

    readonly Lock transactionLock = new();
    readonly SqliteConnection file;
    readonly BackedUpDatabaseFile? backedUpFile;

    /// <summary>
    /// Accounts that the current transaction has read, each with the JSON that is stored in the file.
    /// </summary>
    readonly Dictionary<long, (Account Account, string State)> loaded = [];

    /// <summary>
    /// The accounts that were read last to look at them, by ID. PERF: the list of a clan's members shows 30 accounts,
    /// which would take 6 ms to deserialize.
    /// </summary>
    readonly RecentCache<(Account Account, string State)> viewed = new(MostViewed);

    readonly List<Action> commitActions = [], afterCommitActions = [];

    /// <summary>A number of SQLite that changes whenever another connection has written to the file.</summary>
    long dataVersion;

    /// <param name="path">Path of the file. Null keeps the accounts in memory, until the server ends.</param>
    /// <param name="canBeginAnew">See <see cref="BackedUpDatabaseFile"/>.</param>
    public AccountStore(string? path, bool canBeginAnew = true)
    {
        if (path != null) backedUpFile = new BackedUpDatabaseFile(path, canBeginAnew);
        file = BackedUpDatabaseFile.Connect(path ?? ":memory:");
        file.Run("PRAGMA journal_mode = WAL");
        AccountMigrations.Upgrade(file);
        try
        {
            backedUpFile?.RestoreRows(file);
        }
        catch
        {
            file.Dispose();
            throw;
        }
        if (backedUpFile != null) Backup = new(backedUpFile, file, transactionLock);
        Chat = new(file);
        Reviews = new(file);
        LineupStatistics = new(file);
        Letters = new(file, "letter", static letter => letter.seq);
        Questions = new(file, "question", static question => question.seq);
        Sessions = new(file);
        Summaries = new(file);
        Clans = new(file, "company", static clan => clan.Members.Concat(clan.Waiting).Select(member => member.Id));
        Parties = new(file, "party", static party => party.Members.Select(member => member.Id));
        Id = file.Ask("SELECT id FROM identity GROUP BY id ORDER BY count(*) DESC LIMIT 1") as string ?? "";
        ReloadAfterForeignChange(); // Otherwise the first player would wait for it.
    }

    /// <summary>
    /// Random ID of these accounts, by which games recognize them when the server has moved to another address. It is
    /// no secret: every game that connects gets it.
    /// </summary>
    public string Id { get; }

    /// <summary>Whether the last transaction has changed anything.</summary>
    public bool HasChanged { get; private set; }

    /// <summary>Null for accounts that are only kept in memory.</summary>
    public AccountBackup? Backup { get; }

    /// <summary>Short summaries of all accounts, for requests of other players.</summary>
    public AccountSummaries Summaries { get; }

    /// <summary>Clans. They are read and saved in the same transactions as accounts.</summary>
    public SharedTable<Clan> Clans { get; }

    /// <summary>Parties that gather for a Conquest or fight in one.</summary>
    public SharedTable<ConquestParty> Parties { get; }

    /// <summary>
    /// Players' mail. Letters that <see cref="MailWriter"/> has written in this transaction are stored at its end.
    /// </summary>
    public EntryTable<MessageData> Letters { get; }

    /// <summary>Players' questions to customer service.</summary>
    public EntryTable<Question> Questions { get; }

    /// <summary>Recent chat entries.</summary>
    public ChatStore Chat { get; }

    /// <summary>Players' reviews of heroes and lineups, and the votes on them.</summary>
    public ReviewStore Reviews { get; }

    /// <summary>Battles and victories of players, by lineup and place.</summary>
    public LineupStatisticsStore LineupStatistics { get; }

    /// <summary>Sessions that go on after the server was restarted.</summary>
    public SavedSessions Sessions { get; }

    /// <summary>Time of the backup that replaced a damaged file or account. Null if nothing was damaged.</summary>
    public DateTime? RestoredFrom => backedUpFile?.RestoredFrom;

    /// <inheritdoc cref="BackedUpDatabaseFile.Repairs"/>
    public IReadOnlyList<string> Repairs => backedUpFile?.Repairs ?? [];

    /// <summary>
    /// Adds new letters to the table. This happens at the end of each transaction, or earlier if it reads the letters.
    /// </summary>
    public void StoreLetters(Account account)
    {
        account.NewLetters.ForEach(letter => Letters.Add(account.Id, letter));
        account.NewLetters.Clear();
    }

    /// <summary>
    /// Runs a function as a transaction: saves all accounts that it has read here, unless it throws. Every request runs
    /// in one, and timers must do the same.
    /// </summary>
    public T RunTransaction<T>(Func<T> change)
    {
        using var turn = transactionLock.EnterScope();
        using var transaction = file.BeginTransaction(deferred: true);
        int rowsBefore = RowsWritten;
        bool isSaved = false;
        ReloadAfterForeignChange();
        try
        {
            var result = change();
            foreach (var (account, storedState) in loaded.Values)
            {
                StoreLetters(account);
                string state = JsonSerializer.Serialize(account);
                if (state != storedState) Save(account, state);
            }
            Clans.Save();
            Parties.Save();
            HasChanged = RowsWritten != rowsBefore;
            if (HasChanged) Backup?.NoteChange();
            if (HasChanged) commitActions.ForEach(write => write());
            transaction.Commit();
            isSaved = true;
            foreach (var action in afterCommitActions) action();
            return result;
        }
        finally
        {
            loaded.Clear();
            Clans.Close(isSaved);
            Parties.Close(isSaved);
            commitActions.Clear();
            afterCommitActions.Clear();
        }
    }

    /// <summary>Adds a write to the current transaction. It runs only if the transaction changes something.</summary>
    public void OnCommit(Action write) => commitActions.Add(write);

    /// <summary>
    /// Registers an action that runs after the current transaction was saved, such as sending messages. It doesn't run
    /// if the request is refused.
    /// </summary>
    public void AfterCommit(Action action) => afterCommitActions.Add(action);

    public bool Exists(long id) =>
        loaded.ContainsKey(id) || file.Ask("SELECT 1 FROM account WHERE id = $id", ("id", id)) != null;

    public Account? Find(long id) => Find("id", id);

    /// <summary>
    /// Reads an account only to look at it. Never change it: changes aren't saved, unless the transaction has also
    /// found the account in another way, and other requests may get the same object.
    /// </summary>
    public Account? Read(long id)
    {
        if (loaded.TryGetValue(id, out var one)) return one.Account;
        if (file.Ask("SELECT state FROM account WHERE id = $id", ("id", id)) is not string state) return null;
        string key = id.ToString(CultureInfo.InvariantCulture);
        if (viewed.TryGet(key, out var last) && last.State == state) return last.Account;
        var account = JsonSerializer.Deserialize<Account>(state)!;
        viewed.Remove(key);
        viewed.Add(key, (account, state));
        return account;
    }

    /// <summary>Summary of the player with a nickname; null if there is none.</summary>
    public AccountSummary? FindSummary(string nickname) =>
        file.Ask("SELECT id FROM account WHERE nickname = $nickname", ("nickname", nickname)) is long id
            ? Summaries.Find(id)
            : null;

    public Account Get(long id) => Find(id) ?? throw new RequestRefusedException(ErrorCode.NoAccount);

    public Account? ByGuest(string guest) => Find("guest", guest);

    public Account? ByNickname(string nickname) => Find("nickname", nickname);

    /// <summary>
    /// Finds the account that was created on a device, unless the device was separated from it. Of several accounts, it
    /// returns the one that was played longest. Returns null for an empty device ID.
    /// </summary>
    public Account? ByMachine(string machine) =>
        machine == "" ? null : Find("machine", machine, "json_extract(state, '$.Exp') DESC, id DESC");

    /// <summary>Whether an account was created on a device.</summary>
    public bool IsFrom(string machine, Account account)
    {
        if (machine == "") return false;
        return file.Ask("SELECT 1 FROM account WHERE id = $id AND machine = $machine", ("id", account.Id),
            ("machine", machine)) != null;
    }

    /// <summary>Assigns all accounts of a device to its new ID.</summary>
    public void ReplaceMachine(string old, string machine)
    {
        if (old == "") return;
        file.Run("""
            UPDATE account SET machine = $machine, mark = mark(id, nickname, guest, $machine, state)
                WHERE machine = $old
            """, ("machine", machine), ("old", old));
    }

    /// <summary>Assigns an account to the device on which its player now plays.</summary>
    public void SetMachine(Account account, string machine)
    {
        if (machine == "" || IsFrom(machine, account)) return;
        file.Run(
            "UPDATE account SET machine = $machine, mark = mark(id, nickname, guest, $machine, state) WHERE id = $id",
            ("machine", machine), ("id", account.Id));
    }

    /// <summary>The account that is linked to an ID on a platform.</summary>
    public Account? ByPlatform(string platform, string id) =>
        Summaries.FindByPlatform(platform, id) is { } account ? Find(account.Id) : null;

    /// <summary>
    /// Separates an account from its device, so that the device can create a new one. The player can still sign in
    /// through a platform.
    /// </summary>
    public void DetachFromDevice(long id) =>
        file.Run("UPDATE account SET machine = '', mark = mark(id, nickname, guest, '', state) WHERE id = $id",
            ("id", id));

    /// <summary>
    /// Deletes an account with its mail, questions and reviews. Its name can be used again.
    /// </summary>
    public void Delete(long id)
    {
        loaded.Remove(id);
        Letters.Clear(id);
        Questions.Clear(id);
        Reviews.Forget(id);
        file.Run("DELETE FROM account WHERE id = $id", ("id", id));
        AfterCommit(() => Summaries.Remove(id));
    }

    /// <summary>Deletes the letters of an account that have expired before its current day.</summary>
    public void DeleteOldLetters(Account account) =>
        Letters.RemoveUntil(account.Id, nameof(MessageData.delete_date),
            MessageTime.Write(account.Today.Date.ToDateTime(default)));

    /// <summary>
    /// Finds abandoned accounts: without a finished tutorial, without a linked platform, and with a last visit before a
    /// given time.
    /// </summary>
    /// <param name="after">Only accounts with a higher ID are checked.</param>
    /// <param name="most">Number of accounts to check.</param>
    /// <param name="before">Time for players who have done nothing: they are still at the first step, and have fought
    /// no battle.</param>
    /// <param name="longBefore">Time for all others.</param>
    /// <returns>IDs of the unused accounts, and that of the last checked one; 0 after the end of the table.</returns>
    public (List<long> Unused, long Last) FindUnused(long after, int most, DateTime before, DateTime longBefore,
        int firstStep)
    {
        using var command = file.Command("""
            SELECT id, coalesce(json_extract(state, '$.DueStep') > 0 AND json_extract(state, '$.Platforms') = '{}'
                AND max(json_extract(state, '$.Begun'), json_extract(state, '$.LastLogin'))
                    < iif(json_extract(state, '$.DueStep') = $step AND json_extract(state, '$.Battle') IS NULL, $before, $longBefore), 0)
                FROM account WHERE id > $after ORDER BY id LIMIT $most
            """, ("after", after), ("most", most), ("step", firstStep), ("before", Text(before)),
            ("longBefore", Text(longBefore)));
        var all = command.Rows(static row => (Id: row.GetInt64(0), IsUnused: row.GetBoolean(1)));
        return ([.. all.Where(one => one.IsUnused).Select(one => one.Id)], all.Count == most ? all[^1].Id : 0);

        static string Text(DateTime time) => time.ToString("s", CultureInfo.InvariantCulture);
    }

    public void Add(Account account, string machine)
    {
        account.Id = (long)file.Ask("""
            INSERT INTO account (nickname, guest, machine, state) VALUES ($nickname, $guest, $machine, '{}')
                RETURNING id
            """, ("nickname", account.Nickname), ("guest", account.Guest), ("machine", machine))!;
        loaded.Add(account.Id, (account, ""));
    }

    public void Dispose()
    {
        Backup?.Stop();
        lock (transactionLock) file.Dispose();
    }

    /// <summary>
    /// Replaces what is kept in memory if another connection has changed the file, such as a developer's tool.
    /// </summary>
    void ReloadAfterForeignChange()
    {
        long now = (long)file.Ask("PRAGMA data_version")!;
        if (now == dataVersion) return;
        Summaries.Reload();
        Clans.Reload();
        Parties.Reload();
        LineupStatistics.Reload();
        Backup?.NoteForeignChange();
        dataVersion = now;
    }

    /// <summary>Number of rows written since the file was opened.</summary>
    int RowsWritten => raw.sqlite3_total_changes(file.Handle);

    void Save(Account account, string state)
    {
        file.Run("""
            UPDATE account SET nickname = $nickname, guest = $guest, state = $state,
                mark = mark(id, $nickname, $guest, machine, $state) WHERE id = $id
            """, ("id", account.Id), ("nickname", account.Nickname), ("guest", account.Guest), ("state", state));
        AfterCommit(() => Summaries.Update(account.Id, state));
    }

    Account? Find(string column, object value, string order = "id DESC")
    {
        if (file.Ask($"SELECT id FROM account WHERE {column} = $value ORDER BY {order} LIMIT 1",
            ("value", value)) is not long id)
        {
            return null;
        }
        if (loaded.TryGetValue(id, out var one)) return one.Account;
        string state = (string)file.Ask("SELECT state FROM account WHERE id = $id", ("id", id))!;
        var account = JsonSerializer.Deserialize<Account>(state)!;
        loaded.Add(id, (account, state));
        return account;
    }
}
