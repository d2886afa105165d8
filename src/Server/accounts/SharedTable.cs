using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>Something that several players share, kept under a number of its own.</summary>
interface ISharedRecord
{
    long Id { get; set; }
}

/// <summary>All things of one kind that players share, in the file of the accounts. A turn that asks
/// for one reads them all: that is how nobody gets into two.</summary>
/// <param name="table">Its name in the file.</param>
sealed class SharedTable<T>(SqliteConnection file, string table) where T : class, ISharedRecord
{
    /// <summary>Those of the present turn, with what is kept of them.</summary>
    Dictionary<T, string>? known;

    public IEnumerable<T> All => Known.Keys;

    Dictionary<T, string> Known => known ??= Read();

    public void Add(T one)
    {
        one.Id = (long)file.Ask($"INSERT INTO {table} (state) VALUES ('{{}}') RETURNING id")!;
        Known.Add(one, "");
    }

    public void Remove(T one)
    {
        Known.Remove(one);
        file.Run($"DELETE FROM {table} WHERE id = $id", ("id", one.Id));
    }

    /// <returns>Whether anything has changed.</returns>
    public bool Save()
    {
        bool isChanged = false;
        foreach (var (one, before) in known ?? [])
        {
            string state = JsonSerializer.Serialize(one);
            if (state == before) continue;
            file.Run($"UPDATE {table} SET state = $state, mark = mark(id, $state) WHERE id = $id", ("id", one.Id), ("state", state));
            isChanged = true;
        }
        return isChanged;
    }

    public void ClearCache() => known = null;

    Dictionary<T, string> Read()
    {
        using var command = file.Command($"SELECT state FROM {table} ORDER BY id");
        using var rows = command.ExecuteReader();
        var all = new Dictionary<T, string>();
        while (rows.Read()) all.Add(JsonSerializer.Deserialize<T>(rows.GetString(0))!, rows.GetString(0));
        return all;
    }
}
