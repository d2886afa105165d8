using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>A record that several players share, such as a clan.</summary>
interface ISharedRecord
{
    long Id { get; set; }
}

/// <summary>
/// Table of records that several players share, stored in the accounts file. All records stay in memory, so that every
/// request can look for those of its player. Only records that a transaction has opened with <see cref="Find"/> or
/// <see cref="FindAll(Func{T, bool})"/> can be changed: they are saved at its end.
/// </summary>
/// <param name="table">Name of the table.</param>
/// <param name="membersOf">Returns the accounts that a record concerns, for <see cref="FindAll(long)"/>.</param>
sealed class SharedTable<T>(SqliteConnection file, string table, Func<T, IEnumerable<long>> membersOf)
    where T : class, ISharedRecord
{
    readonly HashSet<Row> opened = [];

    /// <summary>
    /// Saved records by the accounts that they concern. PERF: with 3,000 clans, a request would look through 100,000
    /// members several times.
    /// </summary>
    readonly Dictionary<long, List<Row>> byMember = [];

    /// <summary>All records in the order of their IDs. Null if they must be read from the file.</summary>
    List<Row>? rows;

    /// <summary>Whether the current transaction has written to the table.</summary>
    bool isWritten;

    List<Row> Rows => rows ??= Load();

    /// <summary>
    /// Whether somebody has made sure that the table contains the records that must always exist. It becomes false when
    /// the table is read again, or when a record is removed.
    /// </summary>
    public bool IsComplete { get; set; }

    /// <summary>Opens the first record that fulfils a condition.</summary>
    /// <returns>Null if there is none.</returns>
    public T? Find(Func<T, bool> condition) => Rows.Find(row => condition(row.Record)) is { } row ? Open(row) : null;

    /// <summary>Opens all records that fulfil a condition.</summary>
    public List<T> FindAll(Func<T, bool> condition) => [.. Rows.FindAll(row => condition(row.Record)).Select(Open)];

    /// <summary>Opens all records that concern an account.</summary>
    public List<T> FindAll(long account) =>
        [.. RowsOf(account).OrderBy(row => row.Record.Id).ToList().Select(Open)];

    /// <summary>Whether any record concerns an account.</summary>
    public bool HasAny(long account) => RowsOf(account).Any();

    /// <summary>Reads a value of each record without opening the records.</summary>
    public List<TValue> Read<TValue>(Func<T, TValue> value) => Rows.ConvertAll(row => value(row.Record));

    public void Add(T record)
    {
        var row = new Row(record, "");
        Rows.Add(row);
        isWritten = true;
        record.Id = (long)file.Ask($"INSERT INTO {table} (state) VALUES ('{{}}') RETURNING id")!;
        opened.Add(row);
    }

    public void Remove(T record)
    {
        isWritten = true;
        IsComplete = false;
        opened.RemoveWhere(row => row.Record == record);
        var removed = Rows.Find(row => row.Record == record)!;
        Rows.Remove(removed);
        SetMembers(removed, []);
        file.Run($"DELETE FROM {table} WHERE id = $id", ("id", record.Id));
    }

    /// <summary>Writes all changed records.</summary>
    public void Save()
    {
        foreach (var row in opened)
        {
            string state = JsonSerializer.Serialize(row.Record);
            if (state == row.State) continue;
            isWritten = true;
            file.Run($"UPDATE {table} SET state = $state, mark = mark(id, $state) WHERE id = $id",
                ("id", row.Record.Id), ("state", state));
            row.State = state;
        }
    }

    /// <summary>Ends the access of a transaction. If it wasn't saved, its changes are undone.</summary>
    public void Close(bool isSaved)
    {
        if (!isSaved && isWritten) Forget();
        else if (!isSaved)
            foreach (var row in opened) row.Reset();
        else
            foreach (var row in opened) SetMembers(row, [.. membersOf(row.Record)]);
        opened.Clear();
        isWritten = false;
    }

    /// <summary>Reads all records. Call this at the start, and when the file was changed from outside.</summary>
    public void Reload()
    {
        Forget();
        rows = Load();
    }

    /// <summary>Lets the next transaction read all records again.</summary>
    void Forget()
    {
        rows = null;
        IsComplete = false;
    }

    IEnumerable<Row> RowsOf(long account)
    {
        var saved = Rows.Count > 0 ? byMember.GetValueOrDefault(account) : null;
        // This transaction may have changed the members of records that it has opened.
        return opened.Union(saved ?? []).Where(row => membersOf(row.Record).Contains(account));
    }

    T Open(Row row)
    {
        opened.Add(row);
        return row.Record;
    }

    List<Row> Load()
    {
        using var command = file.Command($"SELECT state FROM {table} ORDER BY id");
        var all = command.Rows(static row =>
            new Row(JsonSerializer.Deserialize<T>(row.GetString(0))!, row.GetString(0)));
        byMember.Clear();
        foreach (var row in all) SetMembers(row, [.. membersOf(row.Record)]);
        return all;
    }

    void SetMembers(Row row, long[] members)
    {
        if (members.AsSpan().SequenceEqual(row.Members)) return;
        foreach (long member in row.Members) byMember[member].Remove(row);
        foreach (long member in members)
        {
            if (!byMember.TryGetValue(member, out var its)) byMember.Add(member, its = []);
            its.Add(row);
        }
        row.Members = members;
    }

    /// <param name="state">The JSON that is stored in the file.</param>
    sealed class Row(T record, string state)
    {
        public T Record { get; private set; } = record;

        public string State { get; set; } = state;

        /// <summary>The accounts under which the record is found.</summary>
        public long[] Members { get; set; } = [];

        public void Reset() => Record = JsonSerializer.Deserialize<T>(State)!;
    }
}
